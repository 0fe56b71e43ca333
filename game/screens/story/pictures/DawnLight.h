#pragma once
#include "story/canvas/Cv.h"

namespace Marrowvane {

// The low sun that falls through the window into the hamster's room, and how each thing in it takes the light. In pixels of the
// frame; angles in degrees.
struct DawnLight {
    // How strongly the sun reaches a point: 0 to 1, with the shadows of the window's bars.
    class Beam {
    public:
        Beam() = default;
        Beam(double angle, double spread);
        double operator()(double x, double y) const;
    private:
        struct Way { double cosine = 1, sine = 0; };
        static Way At(double degrees);
        double BarShadow(double x, double y, double fromX, double fromY) const;
        Way middle, upper, lower;
    };

    struct Settings {
        double key, fill, bounceStrength, depth;  // sun, sky, warm light from below, and how deep the nest is
        Js::Rgb sun, sky, bounce;
    };
    struct Pose { double x, contact, height; };  // of the hamster
    enum class Material { Wall, Bedding, Fur, Metal, Seed };

    // `left` is where the source's first column stands.
    static Px ShadeSurface(const Px& source, Material material, const Settings& settings, const Pose& pose, int layer, const Beam& beam, int left = 0);
    static void DrawNestShadow(Px& to, double x, double contact, double width, double depth);
};

} // namespace Marrowvane
