// Marrowvane/SpriteHomeward
// The plain picture of something that stands on the field.
#include "Homeward.glsl"

vec4 Fragment() { return texture(_MainTex, uv) * color * vec4(1, 1, 1, HomewardAlpha()); }
