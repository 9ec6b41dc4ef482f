// The pictures of items, kill signs and products. The catalogue and other players' records name them without
// a folder.
#pragma once

class Sprite;

// None for an unknown name. "{0}" in it stands for the character's sex.
std::shared_ptr<Sprite> PictureOf(const std::string& name);
