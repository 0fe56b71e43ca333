// Marrowvane/SpriteCopy, Materials/SpriteCopy
// Replaces what is there, also where the picture is transparent.
//! blend 1 0
vec4 Fragment() { return texture(_MainTex, uv); }
