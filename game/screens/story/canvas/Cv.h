#pragma once
#include "Engine.h"
#include "story/canvas/Js.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Marrowvane {

// A picture in memory: four bytes a pixel, the top row first, straight alpha. A new one is clear.
struct Px {
    int W = 0, H = 0;
    std::vector<std::uint8_t> D;

    Px() = default;
    Px(int w, int h) : W(w), H(h), D(std::size_t(w) * std::size_t(h) * 4) {}

    std::size_t At(int x, int y) const { return (std::size_t(y) * std::size_t(W) + std::size_t(x)) * 4; }
    std::uint8_t A(int x, int y) const { return D[At(x, y) + 3]; }
    void Clear() { std::fill(D.begin(), D.end(), std::uint8_t(0)); }
    void CopyFrom(const Px& other) { std::copy_n(other.D.begin(), D.size(), D.begin()); }
    Px Crop(int x, int y, int w, int h) const;  // clear beyond the edges
};

enum class Blend { Over, Screen, DestinationOut };

// Draws into such pictures. Every stored channel is rounded alike, so a picture is the same to the last byte everywhere.
struct Cv {
    using Rgb = Js::Rgb;

    // One colour (0 to 255, fractions allowed) with an opacity into the pixel at a byte.
    static void Put(std::uint8_t* pixel, double r, double g, double b, double opacity, Blend mode = Blend::Over);
    static void Fill(Px& to, int x, int y, int w, int h, Rgb color, double alpha = 1, Blend mode = Blend::Over);  // negative sizes go back

    // A block without scaling.
    static void Blit(Px& to, const Px& from, int sx, int sy, int w, int h, int dx, int dy, double alpha = 1, Blend mode = Blend::Over);
    // A rectangle into a rectangle, nearest neighbours. Negative sizes of the destination mirror it.
    struct Area { double x, y, w, h; };
    static void Draw(Px& to, const Px& from, Area source, Area destination, double alpha = 1, Blend mode = Blend::Over);
    static void Draw(Px& to, const Px& from, Area destination, double alpha = 1, Blend mode = Blend::Over) {
        Draw(to, from, {0, 0, double(from.W), double(from.H)}, destination, alpha, mode);
    }
    static void Draw(Px& to, const Px& from, double dx, double dy, double alpha = 1, Blend mode = Blend::Over) {
        Draw(to, from, {dx, dy, double(from.W), double(from.H)}, alpha, mode);
    }
    // The picture fills `local`, whose origin stands at a point and is turned by an angle, clockwise. Smooth edges.
    static void DrawRotated(Px& to, const Px& from, double tx, double ty, double angle, Area local, double alpha = 1);
    // A moment between the pictures of a round, which are as large: `at` counts them. The sky's are opaque, and may be shifted up
    // by a part of a row.
    static void DrawMoment(Px& to, std::span<const Px> round, double at);
    static void DrawSky(Px& to, std::span<const Px> round, double at, double srcY);

    static Px Silhouette(const Px& from, Rgb color);
    static void PremulRoundTrip(Px& picture);  // what is lost on a detour through premultiplied colours
    static Px CropOpaque(const Px& from, int& left, int& top);
    static Px CropOpaque(const Px& from) { int left, top; return CropOpaque(from, left, top); }
    static Px Scale(const Px& from, int k);

    // A curved stroke, measured once and painted often.
    class StrokeMask {
    public:
        struct Point { double x, y; };
        StrokeMask(int w, int h, Point start, Point control1, Point control2, Point end, double width);
        void Apply(Px& to, Rgb color, double alpha) const;
        std::size_t Size() const { return covered.size(); }
    private:
        struct Covered { std::uint32_t at; std::uint8_t hits; };  // of 16 points in the pixel
        std::vector<Covered> covered;
    };
};

} // namespace Marrowvane
