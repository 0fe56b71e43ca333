#pragma once
// Points, rectangles and colours.

#include "engine/core/Maths.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

namespace Engine {

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vec2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { x += o.x; y += o.y; return *this; }
    constexpr Vec2& operator-=(Vec2 o) { x -= o.x; y -= o.y; return *this; }
    constexpr Vec2& operator*=(float s) { x *= s; y *= s; return *this; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float SqrLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SqrLength()); }
    // The same direction with length 1; none stays none.
    Vec2 Normalized() const { float l = Length(); return l > 1e-5f ? *this / l : Vec2{}; }
};
constexpr Vec2 operator*(float s, Vec2 v) { return v * s; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
// A bent way, which leaves towards `bend` and arrives from there; and one with a bend at each end.
constexpr Vec2 Bezier(Vec2 a, Vec2 bend, Vec2 b, float t) { return Lerp(Lerp(a, bend, t), Lerp(bend, b, t), t); }
constexpr Vec2 Bezier(Vec2 a, Vec2 first, Vec2 second, Vec2 b, float t) { return Lerp(Bezier(a, first, second, t), Bezier(first, second, b, t), t); }

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}

    constexpr Vec2 XY() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vec3& operator+=(Vec3 o) { x += o.x; y += o.y; z += o.z; return *this; }
    constexpr bool operator==(const Vec3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vec4&) const = default;
};

// A rectangle by its lower left corner and its size. y grows upwards.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
    static constexpr Rect FromEdges(float left, float bottom, float right, float top) { return {left, bottom, right - left, top - bottom}; }
    static constexpr Rect Around(Vec2 centre, Vec2 size) { return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y}; }

    constexpr float Left() const { return x; }
    constexpr float Right() const { return x + width; }
    constexpr float Bottom() const { return y; }
    constexpr float Top() const { return y + height; }
    constexpr Vec2 Min() const { return {x, y}; }
    constexpr Vec2 Max() const { return {x + width, y + height}; }
    constexpr Vec2 Size() const { return {width, height}; }
    constexpr Vec2 Centre() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool Overlaps(const Rect& o) const { return o.Right() > x && o.x < Right() && o.Top() > y && o.y < Top(); }
    constexpr Rect Grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
    constexpr Rect With(const Rect& o) const {  // the smallest one around both
        return FromEdges(std::min(x, o.x), std::min(y, o.y), std::max(Right(), o.Right()), std::max(Top(), o.Top()));
    }
    constexpr bool operator==(const Rect&) const = default;
};

// A colour as it is authored, each channel 0 to 1, straight alpha.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    // "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a plain colour name; false leaves `out` as it was.
    static bool Parse(const char* text, Color& out);
    static Color FromHsv(float hue, float saturation, float value);
    void ToHsv(float& hue, float& saturation, float& value) const;
};
constexpr Color Lerp(Color a, Color b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

// A colour in 32 bits: red in bits 0 to 7, then green, blue, alpha.
struct Color32 {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color32() = default;
    constexpr Color32(int r, int g, int b, int a = 255) : r(std::uint8_t(r)), g(std::uint8_t(g)), b(std::uint8_t(b)), a(std::uint8_t(a)) {}
    Color32(Color c);
    constexpr operator Color() const { return {r / 255.f, g / 255.f, b / 255.f, a / 255.f}; }
    constexpr std::uint32_t Packed() const { return r | g << 8 | b << 16 | std::uint32_t(a) << 24; }
    constexpr Color32 WithAlpha(int alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color32&) const = default;
};

// How light a colour looks, on the scale of its channels.
constexpr float Luminance(Color c) { return 0.2126f * c.r + 0.7152f * c.g + 0.0722f * c.b; }
constexpr float Luminance(Color32 c) { return 0.2126f * float(c.r) + 0.7152f * float(c.g) + 0.0722f * float(c.b); }
static_assert(sizeof(Color32) == 4);

// A place in the plane: x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Vec2 Apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    constexpr Vec2 ApplyVector(Vec2 v) const { return {a * v.x + c * v.y, b * v.x + d * v.y}; }
    // First `inner`, then this.
    constexpr Affine operator*(const Affine& inner) const {
        return {a * inner.a + c * inner.b, b * inner.a + d * inner.b, a * inner.c + c * inner.d, b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    constexpr float Determinant() const { return a * d - b * c; }
    // Of a place without extent: the identity's answer at its origin.
    Affine Inverse() const;
    static Affine Place(Vec2 position, float degrees, Vec2 scale) {
        if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
        const SineCosine turn(degrees * DegToRad);
        return {turn.cosine * scale.x, turn.sine * scale.x, -turn.sine * scale.y, turn.cosine * scale.y, position.x, position.y};
    }
    constexpr bool operator==(const Affine&) const = default;
};

} // namespace Engine
