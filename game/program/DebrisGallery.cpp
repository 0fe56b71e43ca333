// What every surface throws up, side by side, from light landings on the left of each field to hard ones on the right: to
// look at after every change of a recipe or a shape.

#include "Scenes.h"
#include "effects/LandingDebris.h"
#include "kit/UiKit.h"
#include "surfaces/SurfaceRamps.h"

namespace Marrowvane {
namespace {

class DebrisShow final : public Component {
public:
    static constexpr int Columns = 5, Rows = 4;
    static constexpr float Width = 3.2f, Height = 2.3f, Every = 0.9f;

    static Vec2 Middle(int style) { return {(float(style % Columns) - 2) * Width, (1.5f - float(style / Columns)) * Height}; }
    void Created() override { bits.Build(GetNode()); }
    void Update() override {
        if (Time::Real() < next) return;
        next = Time::Real() + double(Every);
        bits.pace = 0.6f;
        for (int style = 0; style < SurfaceStyleCount; ++style) {
            const Vec4 rind{0.7f, 0.05f, 0.06f, 1}, flesh{0.9f, 0.45f, 0.4f, 1};  // a strawberry, in light
            colors.Fill(SurfaceStyle(style), {0.86f, 0.24f, 0.27f}, {0.96f, 0.7f, 0.67f}, flesh,
                        SurfaceRamps::Build(rind, flesh, SurfaceStyle(style), SurfaceTier::CurrentId()));
            for (const float intensity : {0.f, 0.5f, 1.f}) {
                LandingDebris(bits, colors, Middle(style) + Vec2{(intensity - 0.5f) * 1.9f, -0.2f}, intensity).Throw();
            }
        }
    }

private:
    DebrisBits bits;
    DebrisColors colors;
    double next = 0;
};

} // namespace

void BuildDebrisScene() {
    AddMainCamera();
    Canvas* canvas = UiKit::MakeOverlayCanvas(Node::Create("Names"), 0, false);
    for (int style = 0; style < SurfaceStyleCount; ++style) {
        Label* name = UiKit::MakeLine(&canvas->GetNode(), Enum::Name(SurfaceStyle(style)), TextRole::Small, TextAnchor::MiddleCenter, UiKit::DimInk);
        const Vec2 at = DebrisShow::Middle(style) / 10;
        name->GetNode().SetAnchor({0.5f + at.x * 9 / 16, 0.5f + at.y + 0.09f});
    }
    Node::Create("Debris")->Add<DebrisShow>();
}

} // namespace Marrowvane
