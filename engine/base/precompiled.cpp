// The object that carries the precompiled header for all targets.
