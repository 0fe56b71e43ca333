// All cutlery comes: to three beats of a drum the card throws it into the air, and where it hangs the real pieces take over and
// drop onto the field. At the end a jolt runs through all that stands there.

#include "boons/legend/LegendScene.h"

#include "engine/picture/Camera.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "run/CutleryTable.h"

#include <array>

namespace Marrowvane {
namespace {

// The number of beats, of waves and of entries in the waves array; Beats holds the second at which
// each wave's drum sounds.
constexpr int Waves = 3;
constexpr float Beats[Waves] = {0.12f, 0.42f, 0.72f};
// UsualDrop serves when no piece is active to ask for its drop time. JoltDelay is that drop plus
// 0.36 s of rest, and JoltSpeed is in world units per second.
constexpr float UsualDrop = 0.42f, JoltDelay = 0.42f + 0.36f, JoltSpeed = 38.888889f, Patience = 6;

class LegionScene final : public LegendScene {
public:
    explicit LegionScene(const Cue& cue) : LegendScene(cue) {}
    float Length() const override { return 2.4f; }
    bool TakeLegion(const LegendBoonFx::Tiers& newTiers, int newCount, const LegendBoonFx::SpawnBatch& newSpawn) override {
        tiers = newTiers;
        count = newCount;
        spawn = newSpawn;
        return true;
    }
    void Begin() override;
    bool Step(float dt) override;
    // Without spawn, Hand still marks its wave but puts no pieces on the field.
    void Abort() override { spawn = nullptr; }

private:
    // A picture in the air, one of each tier in each wave.
    struct Flyer {
        const CutleryDef* def;
        TexelImage image;
        int wave;
        float launch;
        Vec2 p, v;
        float spin, turn = 0;
    };
    struct Wave {
        bool handed = false;
        std::optional<float> landAt;
    };
    // The remainder goes to the first waves: a count of 10 gives 4, 3 and 3.
    int CountOf(int wave) const { return count / Waves + (wave < count % Waves); }  // of each tier
    void Fly(int wave, float dt);
    void Hand(int wave);
    bool SkyFrom(int wave, const CutleryDef& def, int place, Vec2& from, float& degrees);
    void JoltAll();

    LegendBoonFx::Tiers tiers;
    int count = 0;
    LegendBoonFx::SpawnBatch spawn;
    std::vector<Flyer> flyers;
    std::array<Wave, Waves> waves;
    int beats = 0;
    float lastHanded = 0;
    bool jolted = false;
};

void LegionScene::Begin() {
    stage.Sound("legion", "call");
    stage.Sound("legion", "shower");
    const Rect from = stage.ToOverlay(card);
    for (int wave = 0; wave < Waves; ++wave)
        for (std::size_t i = 0; i < tiers.size(); ++i) {
            const TexelImage* image = TexelImage::Of(tiers[i]->sprite);
            if (!image) continue;
            Flyer flyer{tiers[i], image->WithOutline({255, 255, 255, 204}), wave, Beats[wave] + 0.022f * float(i)};
            flyer.p = {from.Centre().x + Between(-16.7f, 16.7f), from.y + 8};
            // Upwards is negative. Under the pull of 866.7 in Fly a picture begins to fall 463 /
            // 866.7 = 0.53 to 503 / 866.7 = 0.58 s after its launch, and that ends its wave's
            // flight.
            flyer.v = {Between(-153, 153), Between(-503, -463)};
            flyer.spin = Between(-12, 12);
            flyers.push_back(std::move(flyer));
        }
}

bool LegionScene::Step(float dt) {
    // At most one beat is taken per step, so after a long frame the missed ones follow in the next
    // steps instead of sounding together.
    if (beats < Waves && elapsed >= Beats[beats]) {
        stage.Sound("legion", "drum", 0, beats);
        stage.Shake(++beats == Waves ? 0.35f : 0.2f);
    }
    for (int wave = 0; wave < beats; ++wave)
        if (!waves[std::size_t(wave)].handed) Fly(wave, dt);
    for (Wave& wave : waves) {
        if (!wave.landAt || elapsed < *wave.landAt) continue;
        wave.landAt.reset();
        stage.Sound("legion", "land", Between(-2, 2));
        if (&wave == &waves.back()) stage.Shake(0.12f);
    }
    if (!jolted && waves.back().handed && elapsed >= lastHanded + JoltDelay) JoltAll();

    for (const Flyer& flyer : flyers)
        if (elapsed >= flyer.launch && !waves[std::size_t(flyer.wave)].handed)
            flyer.image.Draw(stage.Overlay(), flyer.p.x, flyer.p.y, float(flyer.image.W) / 2, float(flyer.image.H) / 2, {.rot = flyer.turn});
    // A last wave that isn't handed over, for instance because no picture could be made, would
    // hold back the jolt for good; Patience ends the scene then.
    return elapsed <= Length() || (!jolted && elapsed < Patience);
}

// As soon as the first one begins to fall, the field takes the wave over.
void LegionScene::Fly(int wave, float dt) {
    bool falls = false;
    for (Flyer& flyer : flyers) {
        if (flyer.wave != wave || elapsed < flyer.launch) continue;
        flyer.v.y += 866.7f * dt;
        flyer.p += flyer.v * dt;
        flyer.turn += flyer.spin * dt;
        falls |= flyer.v.y > 0;
    }
    // Only after the loop, so that SkyFrom reads positions which have all been moved for this
    // frame.
    if (falls) Hand(wave);
}

void LegionScene::Hand(int wave) {
    waves[std::size_t(wave)].handed = true;
    CutlerySpawner* spawner = CutlerySpawner::Instance;
    if (const int each = CountOf(wave); spawner && spawn && each > 0) {
        // The callback holds a pointer to this scene, so it must not stay in the spawner. The
        // destructor takes it out however the block is left, and spawn has to ask for its starting
        // points before it returns.
        struct Lend {  // the way from the sky, for this batch alone
            CutlerySpawner& spawner;
            ~Lend() { spawner.SkyFrom = nullptr; }
        } lend{*spawner};
        spawner->SkyFrom = [this, wave, place = 0](const CutleryDef& def, Vec2& from, float& degrees) mutable {
            return SkyFrom(wave, def, place++, from, degrees);
        };
        spawn(tiers, each);
    }
    const auto& pieces = CutleryInstance::Active;
    waves[std::size_t(wave)].landAt = elapsed + (pieces.empty() ? UsualDrop : pieces.front()->DropSeconds());
    lastHanded = elapsed;
}

// Each piece comes from where its picture was; further ones from beside it.
bool LegionScene::SkyFrom(int wave, const CutleryDef& def, int place, Vec2& from, float& degrees) {
    const auto flyer = std::ranges::find_if(flyers, [&](const Flyer& f) { return f.wave == wave && f.def == &def; });
    if (flyer == flyers.end() || !Camera::Main()) return false;
    from = stage.OverlayToWorld(flyer->p);
    // The place counts through the whole batch, across tiers: only the first call gets the exact
    // spot, later ones are scattered around their own tier's picture.
    if (place > 0) from += {Between(-0.25f, 0.25f), Between(-0.15f, 0.15f)};
    degrees = -flyer->turn * RadToDeg;
    return true;
}

Routine JoltLater(Ref<CutleryInstance> piece, float delay) {
    // The routine runs on LegendBoonFx and can outlast the scene, so it takes all it needs by
    // value and looks at the piece again after the wait.
    if (delay > 0) co_await RealSeconds(delay);
    if (piece) piece->Jolt(0.6f);
}

// From left to right.
void LegionScene::JoltAll() {
    jolted = true;
    stage.Sound("legion", "end");
    stage.Shake(0.22f);
    const float left = stage.VisibleField().Left();
    // The delay grows with the distance from the left edge: 10 units in, a piece jolts after 10 /
    // 38.9 = 0.26 s. Pieces still falling are left out.
    for (CutleryInstance* piece : CutleryInstance::Active)
        if (piece->IsGrounded()) LegendBoonFx::Instance->StartRoutine(JoltLater(piece, (piece->GetNode().Position().x - left) / JoltSpeed));
}

} // namespace

std::unique_ptr<LegendScene> LegendScene::Legion(const Cue& cue) { return std::make_unique<LegionScene>(cue); }

} // namespace Marrowvane
