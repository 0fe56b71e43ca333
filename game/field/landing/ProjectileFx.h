#pragma once

#include "engine/picture/Particles.h"
#include "Engine.h"
#include "landing/LandingResolver.h"
#include "progression/EffectTarget.h"

#include <array>
#include <vector>

namespace Marrowvane {

class CutleryInstance;
class SkillTreeSystem;
struct CutleryDef;

// Shards that fly from a lucky landing in all directions. Each strikes the nearest pieces on its way, and from there more
// shards may fly. The fruit is hurt below whoever was struck: those share what all the shards together are worth, since there
// are soon more shards than pieces.
class ProjectileFx final : public Component {
public:
    static inline Ref<ProjectileFx> Instance;

    static constexpr float Range = 3.2f;       // how far a shard flies
    static constexpr int MaxHops = 3;          // that the shards of one landing start
    float baseRange = Range, coneDegrees = 26; // … and half the angle in which it finds something
    int maxPierce = 6;                         // pieces that one shard strikes at most
    float streakSpeed = 14, streakWidth = 1, streakEdgeWidth = 1.6f;  // widths in texels
    Color streakColor{1, 0.96f, 0.7f}, streakEdgeColor{0.6f, 0.24f, 0.1f};
    int sortingOrder = 620;

    // Of the shards of one landing, in damages of one shard.
    static double Worth(const SkillTreeSystem& tree, EffectTarget cutlery);
    void OnLanding(const CutleryDef& by, Vec2 at, double damage, bool manual);
    void ClearNow();

    void Created() override;
    void LateUpdate() override { burstsThisFrame = 0; }

private:
    static constexpr int MaxStrikes = 40, MaxPierce = 8;
    struct Near {
        Ref<CutleryInstance> piece;
        Vec2 offset;
        float distance;
    };
    // A burst may start the next one in the middle of its own work: each depth has its own lists.
    struct Level {
        std::vector<Near> around;
        std::size_t gatheredFrom = 0;  // so many pieces were on the field
        std::array<Near, MaxPierce> targets;
    };

    void Burst(const CutleryDef& by, Vec2 origin, int depth);
    void Gather(Vec2 origin, Level& level) const;
    int Aim(Vec2 origin, Vec2 way, int most, Level& level) const;
    void Strike(CutleryInstance& piece);
    void HurtFruit(double damage);
    void Streak(Vec2 origin, Vec2 way, float distance);

    std::array<Level, LandingResolver::MaxChainDepth> levels;
    int burstsThisFrame = 0;
    // Of the landing under way, over all depths.
    std::uint32_t landing = 0;  // its number, which those that are struck bear
    std::vector<Vec2> wounds;   // where they stood
    int hopsLeft = 0;

    Owned<Material> material;
    Ref<ParticleSystem> streaks;
};

} // namespace Marrowvane
