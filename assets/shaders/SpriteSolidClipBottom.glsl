// Marrowvane/SpriteSolidClipBottom
// The same, as a flat shape in the colour of the sprite.
uniform float _ClipY;  // = 0

vec4 Fragment() { return spriteUv.y < _ClipY ? vec4(0) : vec4(color.rgb, color.a * texture(_MainTex, uv).a); }
