#include "landing/ProjectileFx.h"

#include "engine/core/Assets.h"
#include "cutlery/CutleryInstance.h"
#include "effects/DebrisBits.h"
#include "effects/art/FxArt.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "run/AscensionSystem.h"
#include "run/Contribution.h"
#include "run/CutleryTable.h"
#include "run/LevelController.h"
#include "run/RunRecord.h"
#include "surfaces/ErosionMask.h"

namespace Marrowvane {

static constexpr int MostStreaks = 200;  // more would hide what they strike

void ProjectileFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &ProjectileFx::ClearNow);
    for (Level& level : levels) level.around.reserve(128);
    wounds.reserve(MaxStrikes);

    if (const Material* look = Assets::Load<Material>("Materials/FxSdf")) material = look->Copy();
    streaks = Node::Create("Streaks", &GetNode())->Add<ParticleSystem>();
    streaks->SetOrder(sortingOrder);
    streaks->SetMaterial(material);
    streaks->capacity = MostStreaks * 2;
    streaks->custom = true;
    streaks->forceOff = !material;
}

void ProjectileFx::ClearNow() {
    streaks->Clear();
}

double ProjectileFx::Worth(const SkillTreeSystem& tree, EffectTarget cutlery) {
    const int pierced = std::max(1, tree.ProjectilePierceFor(cutlery)), depth = std::min(tree.ProjectileChainDepthFor(cutlery), LandingResolver::MaxChainDepth);
    return std::max(0, tree.ProjectileDirectionsFor(cutlery)) * (0.5 + 0.5 * pierced) * (0.5 + 0.5 * depth);
}

void ProjectileFx::OnLanding(const CutleryDef& by, Vec2 at, double damage, bool manual) {
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree || !Random::Roll(tree->ProjectileChanceFor(by.target))) return;
    ++landing;
    wounds.clear();
    hopsLeft = manual ? MaxHops : 0;
    Burst(by, at, 0);
    HurtFruit(Worth(*tree, by.target) * double(tree->ProjectileDamageShareFor(by.target)) * damage);
}

void ProjectileFx::Burst(const CutleryDef& by, Vec2 origin, int depth) {
    if (burstsThisFrame >= TimeDirector::InThisFrame(LandingResolver::MaxTriggersPerFrame)) return;
    ++burstsThisFrame;
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    if (!tree || !LevelController::Instance) return;

    const int directions = tree->ProjectileDirectionsFor(by.target), pierce = Clamp(tree->ProjectilePierceFor(by.target), 1, Clamp(maxPierce, 1, MaxPierce));
    const int deepest = std::min(tree->ProjectileChainDepthFor(by.target), LandingResolver::MaxChainDepth);
    const float turn = Random::Value() * 2 * Pi;
    Level& level = levels[std::size_t(depth)];
    Gather(origin, level);
    for (int i = 0; i < directions; ++i) {
        const float angle = turn + float(i) * 2 * Pi / float(directions);
        const Vec2 way{std::cos(angle), std::sin(angle)};
        const int found = Aim(origin, way, pierce, level);
        Streak(origin, way, found > 0 ? level.targets[std::size_t(found - 1)].distance : baseRange);
        for (int target = 0; target < found; ++target) {
            CutleryInstance* piece = level.targets[std::size_t(target)].piece;
            if (!piece || int(wounds.size()) >= MaxStrikes || piece->struckIn == landing) continue;
            const Vec2 ground = piece->GroundPoint();
            Strike(*piece);
            if (depth + 1 < deepest) Burst(by, ground, depth + 1);
        }
    }
}

void ProjectileFx::Strike(CutleryInstance& piece) {
    piece.struckIn = landing;
    wounds.push_back(piece.GroundPoint());
    if (hopsLeft > 0 && piece.ActiveAndEnabled() && piece.TryHop(HopSource::Chain)) --hopsLeft;
}

void ProjectileFx::HurtFruit(double damage) {
    LevelController* level = LevelController::Instance;
    if (!level || wounds.empty() || !(damage > 0)) return;
    Contribution::Add(Contribution::Kind::Damage, Contribution::Shards, damage);
    RunRecord::Add(RunRecord::Source::Shards, damage);
    const double each = damage / double(wounds.size());
    for (const Vec2 at : wounds) {
        if (ErosionMask::Instance && level->MaxHp() > 0) ErosionMask::Instance->Stamp(at, float(each / level->MaxHp()));
        level->TakeDamageAt(at, each);
    }
}

void ProjectileFx::Gather(Vec2 origin, Level& level) const {
    level.around.clear();
    level.gatheredFrom = CutleryInstance::Active.size();
    for (CutleryInstance* piece : CutleryInstance::Active) {
        if (!piece) continue;
        const Vec2 offset = piece->GetNode().Position().XY() - origin;
        const float squared = offset.SqrLength();
        // What stands on the very spot was struck just now.
        if (squared >= 0.0001f && squared <= baseRange * baseRange) level.around.push_back({piece, offset, std::sqrt(squared)});
    }
}

// The nearest ones in the shard's way, in their order.
int ProjectileFx::Aim(Vec2 origin, Vec2 way, int most, Level& level) const {
    if (level.gatheredFrom != CutleryInstance::Active.size()) Gather(origin, level);
    const float cone = std::cos(coneDegrees * DegToRad);
    int found = 0;
    for (const Near& near : level.around) {
        if (Dot(way, near.offset) < cone * near.distance) continue;
        if (found == most && near.distance >= level.targets[std::size_t(found - 1)].distance) continue;
        const CutleryInstance* piece = near.piece;
        if (!piece || !piece->IsGrounded() || piece->struckIn == landing) continue;
        int place = found < most ? found++ : found - 1;
        for (; place > 0 && near.distance < level.targets[std::size_t(place - 1)].distance; --place) {
            level.targets[std::size_t(place)] = level.targets[std::size_t(place - 1)];
        }
        level.targets[std::size_t(place)] = near;
    }
    return found;
}

// A bright line in a dark one, texel by texel: it can be seen on every fruit.
void ProjectileFx::Streak(Vec2 origin, Vec2 way, float distance) {
    if (distance <= 0.01f) return;
    static const float line = BitLook{.shape = BitShape::Drop, .turn = BitLook::AlongWay, .stretch = 1.5f}.Code();
    const auto draw = [&](float texels, Color color) {
        const float width = texels / FxArt::PixelsPerUnit;
        streaks->Emit({.position = {origin, line}, .velocity = way * streakSpeed, .life = distance / streakSpeed, .size = {width, width}, .color = color});
    };
    draw(streakEdgeWidth, streakEdgeColor);
    draw(streakWidth, streakColor);
}

} // namespace Marrowvane
