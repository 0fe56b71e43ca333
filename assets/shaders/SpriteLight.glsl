// Marrowvane/SpriteLight, Materials/UIAdditive
// Adds the picture to what is there, as light does.
//! blend 5 1
vec4 Fragment() { return texture(_MainTex, uv) * color; }
