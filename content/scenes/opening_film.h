// The film before the training: fighters practise in the arena that the player is about to enter.
#pragma once

class Camera;
class PlayVideoClip;

PlayVideoClip& AddOpeningFilm(Camera& camera);  // moves this camera while it plays
