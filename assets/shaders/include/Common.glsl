// Stands before every shader: what all of them are given. The README tells how to write one.
precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DArray;

uniform float _Time;       // the game's clock in seconds
uniform vec4 _TargetSize;  // of what is drawn into, in pixels, and 1 / that
uniform sampler2D _MainTex;

#ifdef VERTEX
#define VARYING out
#else
#define VARYING in
#endif

VARYING vec2 uv;           // the place in _MainTex
VARYING vec4 color;        // of the vertex or the sprite, unrounded
VARYING vec2 spriteUv;     // 0 to 1 within the sprite's own picture
VARYING vec2 world;        // the place in the world; on a canvas in pixels
flat VARYING vec4 uvRect;  // where the sprite's picture lies in _MainTex: left, bottom, right, top

#ifdef VERTEX

uniform vec4 _ViewAxes, _ViewPlace;

#ifdef TRIANGLES
uniform vec4 _ModelAxes, _ModelPlace;
layout(location = 0) in vec3 vertexPlace;
layout(location = 1) in vec4 vertexColor;
layout(location = 2) in vec2 vertexUv;
#else
layout(location = 0) in vec2 quadOrigin;
layout(location = 1) in vec4 quadAxes;
layout(location = 2) in vec4 quadColor;
layout(location = 3) in vec4 quadUv;
#endif

#ifdef PARTICLES
layout(location = 4) in vec4 centreAndAge;
layout(location = 5) in vec4 sizeAndPerLife;
layout(location = 6) in vec4 velocityOf;
layout(location = 7) in vec4 random;  // four numbers that stay with the particle
#define centre centreAndAge.xyz
#define age centreAndAge.w            // 0 to 1
#define size sizeAndPerLife.xy
#define perLife sizeAndPerLife.z      // 1 / seconds
#define velocity velocityOf.xyz
#endif

vec2 corner;  // 0 or 1 each way
#ifdef OWN_VERTEX
void Vertex();  // may move `world` and change the other outputs
#endif

void main() {
#ifdef TRIANGLES
    corner = vec2(gl_VertexID & 1, (gl_VertexID >> 1) & 1);
    world = _ModelAxes.xy * vertexPlace.x + _ModelAxes.zw * vertexPlace.y + _ModelPlace.xy;
    color = vertexColor;
    uv = spriteUv = vertexUv;
    uvRect = vec4(0, 0, 1, 1);
#else
    corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    world = quadOrigin + quadAxes.xy * corner.x + quadAxes.zw * corner.y;
    color = quadColor;
    spriteUv = corner;
    uv = quadUv.xy + quadUv.zw * corner;
    uvRect = vec4(quadUv.xy, quadUv.xy + quadUv.zw);
#endif
#ifdef OWN_VERTEX
    Vertex();
#endif
    gl_Position = vec4(_ViewAxes.xy * world.x + _ViewAxes.zw * world.y + _ViewPlace.xy, 0, 1);
}

#else

layout(location = 0) out vec4 result;
vec4 Fragment();

// A texel of the sprite's own picture, by a place in _MainTex; beyond its edge there is nothing.
vec4 Texel(vec2 at) {
    vec2 inside = step(uvRect.xy, at) * step(at, uvRect.zw);
    return texture(_MainTex, at) * inside.x * inside.y;
}
// One texel of _MainTex, for steps to the neighbours.
vec2 TexelSize() { return 1.0 / vec2(textureSize(_MainTex, 0)); }

// The pixel's place in what is drawn into, 0 to 1.
vec2 ScreenUv() { return gl_FragCoord.xy * _TargetSize.zw; }

void main() {
    result = Fragment();
#ifdef MASK
    if (result.a < 0.002) discard;
#endif
}

#endif
