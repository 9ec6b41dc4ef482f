// What several scenes have.
#pragma once

class Camera;
class kv_GameManager;

Camera& AddMainCamera();
kv_GameManager& AddMatchParts();  // all that each scene of a match has once, beside its level
