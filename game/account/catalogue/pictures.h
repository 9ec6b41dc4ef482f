// The pictures of items, kill signs and products. The catalogue and other players' records name them without
// a folder.
#pragma once

class Sprite;

// Null for an unknown name. "{0}" in the name is replaced according to the character's sex.
std::shared_ptr<Sprite> PictureOf(const std::string& name);
