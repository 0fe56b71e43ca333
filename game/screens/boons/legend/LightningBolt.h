#pragma once
#include "Engine.h"
#include "kit/TexelArt.h"

#include <vector>

namespace Marrowvane {

// One stroke of lightning in the texels of a layer. Its shape is made once; it grows from the sky, flickers and glows out.
class LightningBolt {
public:
    enum class Phase { None, Lead, Bright, Soft, Dim, Glow };
    struct Moment {
        Phase phase = Phase::None;
        float progress = 0;  // of the lead: how far it has come; of the glow: what is left
    };
    static constexpr float LeadSeconds = 0.035f;
    static Moment At(float age, bool big, bool calm);

    // From the sky to where it strikes.
    LightningBolt(Vec2 strike, float sky, bool big, const TexelArt::Chance& chance);
    void Draw(TexelLayer& layer, Moment now) const;

    using Cells = std::vector<TexelArt::PathCell>;
    const Cells& Core() const { return core; }
    const Cells& Halo() const { return halo; }

private:
    struct Branch {
        Cells cells;
        float fork;   // where on the way down it begins
        bool twig;    // of another branch
    };
    void Thicken(const Cells& way);
    void AddHalo();
    void Fork(const std::vector<Vec2>& way, const TexelArt::Chance& chance);

    bool big;
    Cells core, halo;
    std::vector<Branch> branches;
};

} // namespace Marrowvane
