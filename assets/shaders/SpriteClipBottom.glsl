// Marrowvane/SpriteClipBottom
// Hides what lies below a height of the sprite.
uniform float _ClipY;  // = 0

vec4 Fragment() { return spriteUv.y < _ClipY ? vec4(0) : texture(_MainTex, uv) * color; }
