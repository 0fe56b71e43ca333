// UI/Default
// The plain picture on a canvas, tinted.
vec4 Fragment() { return texture(_MainTex, uv) * color; }
