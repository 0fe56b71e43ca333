#include "bonus/CrepePortalArt.h"

#include "bonus/CrepeColors.h"
#include "kit/TexelArt.h"

namespace Marrowvane {
namespace {

constexpr float HoleRadius = 15, RimWidth = 9, Band = 3;
constexpr float Shrink = 0.64f;                 // from one ring to the next
constexpr float Sink = 0.42f;                   // radii by which the end of the tunnel lies below its middle
constexpr float End = 0.07f, NearEnd = 0.12f;   // rings as small as this are light
constexpr float EdgeLine = 1.15f;               // texels
constexpr int TunnelFlavors = 10;
constexpr Color32 EdgeCream{255, 236, 226};

} // namespace

CrepePortalArt::CrepePortalArt() { canvas.Begin(Size, Size); }

void CrepePortalArt::LayRings(float depth) {
    const int passed = FloorToInt(depth);
    for (int k = 0; k < int(rings.size()); ++k) rings[std::size_t(k)] = {std::pow(Shrink, float(k - 1) + depth - float(passed)), k - 1 - passed};
}

// The last of the rings, from the outside in, that hold the point.
CrepePortalArt::Hit CrepePortalArt::RingAt(Vec2 at) const {
    const auto within = [&](float scale) { return (at - Vec2{0, (1 - scale) * Sink * hole}).SqrLength() <= hole * scale * hole * scale; };
    Hit hit;
    while (hit.ring + 1 < int(rings.size()) && within(rings[std::size_t(hit.ring + 1)].scale)) ++hit.ring;
    if (hit.ring < 0) return hit;
    const float scale = rings[std::size_t(hit.ring)].scale;
    hit.edge = hole * scale > 3 && !within(scale - EdgeLine / hole);
    return hit;
}

Color32 CrepePortalArt::TunnelColor(Vec2 at) const {
    const Hit hit = RingAt(at);
    if (hit.ring < 0) return CrepeColors::Light;
    const Ring& ring = rings[std::size_t(hit.ring)];
    if (ring.scale < End) return CrepeColors::Light;
    if (ring.scale < NearEnd) return CrepeColors::Cream;
    if (hit.edge) return EdgeCream;
    const int flavor = Mod(ring.layer, TunnelFlavors);
    const Color32 crepe = TexelArt::Mix(CrepeColors::Pale(flavor), CrepeColors::Rich(flavor), 0.85f * Clamp01((1.2f - ring.scale) / 0.8f));
    const Hit above = RingAt(at - Vec2{0, 1});  // its lip throws a shadow
    return above.ring >= 0 && (above.ring < hit.ring || above.edge) ? TexelArt::Mix(crepe, CrepeColors::Shade, 0.45f) : crepe;
}

void CrepePortalArt::Render(const State& state) {
    canvas.Begin(Size, Size);
    hole = HoleRadius * state.open;
    if (hole >= 0.5f) {
        LayRings(state.depth);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x) {
                const Vec2 at{float(x) + 0.5f - Size / 2, float(y) + 0.5f - Size / 2};
                const float distance = at.Length();
                if (distance > hole + RimWidth) continue;
                if (distance < hole) canvas.Paint(x, y, TunnelColor(at));
                else if (distance < hole + 1) canvas.Paint(x, y, CrepeColors::Plum);
                else PaintScallop(x, y, distance - (hole + 1), Repeat(std::atan2(at.x, -at.y), 2 * Pi), state);
            }
        canvas.Outline(state.hover || state.thick);
    }
    canvas.Upload();
}

// The angle runs clockwise from the top, and so do the scallops; the last one goes out first.
void CrepePortalArt::PaintScallop(int x, int y, float outward, float angle, const State& state) {
    const float turn = angle / (2 * Pi) * Scallops;
    const int scallop = std::min(FloorToInt(turn), Scallops - 1);
    const float grown = Clamp01((state.age - 0.12f - 0.025f * float(scallop)) / 0.08f);
    if (scallop >= state.scallops || grown <= 0) return;

    const float across = 2 * (turn - float(scallop)) - 1;  // −1 to 1
    const float bump = Round(std::floor(2 * std::sqrt(std::max(0.f, 1 - across * across)) + 0.5f) * grown);
    const float wave = state.hover ? Round(state.motion * 0.5f * std::sin(2 * Pi * ((hole + 3) * angle / 40 - state.seconds / 1.8f))) : 0;
    const float edge = Band * std::min(2 * grown, 1.f) + bump + wave;
    if (outward >= edge) return;

    const bool lit = across > -0.75f && across < 0.2f && outward < 2.2f;
    Color32 c = lit ? CrepeColors::Light : CrepeColors::Cream;
    if (outward < 1) c = CrepeColors::Syrups[std::size_t(Mod(state.syrup, int(CrepeColors::Syrups.size())))];
    if (outward >= 1 && std::abs(across) > 0.84f) c = TexelArt::Mix(c, CrepeColors::Shade, 0.6f);
    if (edge - outward < 1) c = CrepeColors::Shade;
    canvas.Paint(x, y, c);
}

} // namespace Marrowvane
