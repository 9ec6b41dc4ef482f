// Compiles the precompiled header, which all targets share.
