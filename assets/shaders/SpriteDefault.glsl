// Sprites/Default, Materials/EffectUnlitTransparent
// The plain picture, tinted.
vec4 Fragment() { return texture(_MainTex, uv) * color; }
