// The best cutlery: a giant one rises from the card, hangs over the field and slams down. The ground breaks, and its like on
// the field light up one after the other.

#include "boons/legend/LegendScene.h"

#include "engine/core/Ease.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "effects/DebrisColors.h"
#include "progression/BoonSystem.h"
#include "run/CutleryTable.h"
#include "run/UpgradeSystem.h"

#include <array>

namespace Marrowvane {
namespace {

// Seconds on the scene's clock, in rising order. PoseAt divides by several of the gaps between
// them, so neighbours must not be equal.
constexpr float Rise = 0.1f, Risen = 0.85f, Drop = 0.97f, Slam = 1.05f, Squashed = 1.35f, Gone = 1.75f;
// The twelfth note is due at 1.19 + 11 * 0.06 = 1.85, the same as Length. Step plays notes before
// it reports the end, so the frame that passes Length can still sound it.
constexpr float FirstNote = 1.19f, NoteGap = 0.06f;
constexpr float Grows[] = {0.2f, 0.45f, 0.7f};
constexpr int Notes[] = {0, 2, 7, 9, 12, 14, 19, 21, 24, 26, 31, 33};  // semitones
constexpr float Flat = 0.36f;  // the ground's height to its width
constexpr Color32 White{255, 255, 255}, Dusk{196, 188, 214}, Crack = TexelArt::Rgb(0x2a2016), CrackLight = TexelArt::Rgb(0xefe2b8);

class GiantScene final : public LegendScene {
public:
    explicit GiantScene(const Cue& cue) : LegendScene(cue) {}
    float Length() const override { return 1.85f; }
    void Begin() override;
    bool Step(float dt) override;

private:
    struct Pose {
        Vec2 at;
        float scale, squash, foot, alpha;
    };
    struct Note {
        Ref<CutleryInstance> piece;
        // Below 0 until the note has sounded, then the time of that frame.
        float at = -1;
    };
    struct Lobe { Vec2 at; float radius; };
    struct Puff {
        Vec2 p, v;
        std::array<Lobe, 3> lobes;
        float life, grown = 0, age = 0;
    };
    struct Chip {
        Vec2 p, v;
        float floor, life;
        Color32 color;
        int size;
        float age = 0;
        bool rests = false;
    };

    static const CutleryDef* BestUnlocked();
    static Color32 Ground(int shade);
    Pose PoseAt(float t) const;
    void PlaySounds();
    void HitGround();
    void Move(float dt);
    void PlayNotes();
    void DrawCracks();
    void DrawChips();
    void DrawDust();
    void DrawRings();
    void DrawGiant();
    void DrawRays(Vec2 centre, float radius, float turn, float strength);

    const TexelImage* image = nullptr;
    float half = 22;          // of its height
    Vec2 from, top, impact;   // in the overlay's texels
    Vec2 impactWorld;
    std::vector<Note> notes;

    int grown = 0;
    bool risen = false, slamHeard = false, slammed = false;
    std::vector<Puff> dust;
    std::vector<std::vector<TexelArt::PathCell>> cracks;
    std::vector<Chip> chips;
    std::array<Color32, 3> dustColors;  // light to dark
};

// The table is read from its end, so the last unlocked tier wins. Without an UpgradeSystem the
// last tier counts as unlocked. With no spawner, table or unlocked tier the result is null, and
// Begin goes on without picture or notes.
const CutleryDef* GiantScene::BestUnlocked() {
    const CutleryTable* table = CutlerySpawner::Instance ? CutlerySpawner::Instance->Table() : nullptr;
    if (!table) return nullptr;
    for (auto def = table->tiers.rbegin(); def != table->tiers.rend(); ++def)
        if (!UpgradeSystem::Instance || UpgradeSystem::Instance->IsUnlocked(&*def)) return &*def;
    return nullptr;
}

// If the colors can't be read, every shade gives the same green. The shade is used as an index
// without a check; the calls here pass 2 to 6.
Color32 GiantScene::Ground(int shade) {
    DebrisColors colors;
    return colors.Read() ? Color32(colors.rindShades[std::size_t(shade)]) : Color32(122, 154, 58);
}

void GiantScene::Begin() {
    const CutleryDef* tier = BoonSystem::TopTierDef ? BoonSystem::TopTierDef : BestUnlocked();
    if (tier) image = TexelImage::Of(tier->sprite);
    if (image) half = float(image->H) / 2;

    const Camera* camera = Camera::Main();
    // The screen's y grows upwards, so the impact lies about 28% above the bottom edge, and across
    // it is in the middle of the visible field.
    const Vec2 screen{camera ? camera->WorldToScreen({stage.VisibleField().Centre().x, 0}).x : float(Screen::Width()) / 2,
                      0.2833334f * float(Screen::Height())};
    impact = stage.Overlay().ScreenToTexel(screen);
    impactWorld = camera ? camera->ScreenToWorld(screen) : Vec2{};
    const Rect picked = stage.ToOverlay(card);
    from = {picked.Centre().x, picked.y + 13.3f};
    // At its full scale of 3 the foot is 3 * half below the centre. From this height it hangs 10
    // texels above the impact, and the fall of 10 in PoseAt brings it down to impact.y.
    top = {impact.x, impact.y - 10 - 3 * half};

    for (CutleryInstance* piece : CutleryInstance::Active)
        if (tier && piece->def == tier) notes.push_back({piece});
    // Nearest first, so the notes run outwards from the impact. The cut must come after the
    // sorting to keep the nearest, and it also keeps the index into Notes in range.
    std::ranges::stable_sort(notes, {}, [&](const Note& note) { return (note.piece->GetNode().Position().XY() - impactWorld).SqrLength(); });
    notes.resize(std::min(notes.size(), std::size(Notes)));
}

GiantScene::Pose GiantScene::PoseAt(float t) const {
    const float way = Ease::OutCubic(Clamp01(Clamp01((t - Rise) / (Risen - Rise))));
    Pose pose{Lerp(from, top, way), 0.8f + 2.2f * way, 1, 0, t <= Squashed ? 1 : std::max(0.f, (Gone - t) / (Gone - Squashed))};
    if (t > Risen && t < Drop) pose.at.y += 1.33f * std::sin(9 * (t - Risen));
    const float fall = Clamp01((t - Drop) / (Slam - Drop)), rest = Clamp01((t - Slam) / (Squashed - Slam));
    // The fall speeds up: 2.5 texels at 1.01 s, 10 at the slam. Then rest takes it back, 5 at 1.2
    // s and 0 at Squashed, where the fade begins.
    pose.at.y += 10 * fall * fall * (1 - rest);
    // At 1.2 s this is 1 - 0.14 * 0.5 * 1 = 0.93. DrawGiant widens it by 1 / 0.93, so its area
    // stays the same.
    pose.squash = 1 - 0.14f * (1 - rest) * std::sin(Pi * rest);
    pose.foot = pose.at.y + half * pose.scale;
    return pose;
}

bool GiantScene::Step(float dt) {
    PlaySounds();
    // This fills the dust, cracks and chips. Move follows, so they take their first step in the
    // same frame.
    if (At(slammed, Slam)) HitGround();
    Move(dt);
    PlayNotes();

    // Full at 0.6 s; the clamp holds it at 1 from then until the slam, and it is gone at 1.4 s.
    const float dusk = elapsed < Risen ? Clamp01(2 * (elapsed - Rise)) : Clamp01(1 - (elapsed - Slam) / 0.35f);
    if (dusk > 0) stage.Darken(TexelArt::Mix(White, Dusk, dusk));
    if (slammed) {
        DrawCracks();
        DrawChips();
    }
    for (const Note& note : notes) {
        // The body's light falls with the square, from 0.85 to about 0.21 at half time, while the
        // halo stays full for that half and then falls evenly.
        const float k = (elapsed - note.at) / 0.36f;
        if (note.at < 0 || k > 1) continue;
        stage.LightUp(note.piece, LegendStage::Glow::Body, 0.85f * (1 - k) * (1 - k));
        stage.LightUp(note.piece, LegendStage::Glow::Halo, k < 0.5f ? 1 : 2 - 2 * k);
    }
    if (slammed) DrawRings();
    DrawDust();
    if (elapsed <= Gone && image) DrawGiant();
    return elapsed <= Length();
}

void GiantScene::PlaySounds() {
    if (At(risen, Rise)) stage.Sound("giant", "riser");
    // One step a frame: if a long frame passes several of the times, the other sounds follow in
    // the next frames. The variant is the count before it goes up: 0, 1, 2.
    if (grown < int(std::size(Grows)) && elapsed >= Grows[grown]) stage.Sound("giant", "grow", 0, grown++);
    // Started before the slam by the sound's lead, so it has a flag apart from the one for the
    // impact.
    if (At(slamHeard, Slam - stage.Lead("giant", "slam"))) stage.Sound("giant", "slam");
}

void GiantScene::PlayNotes() {
    for (std::size_t i = 0; i < notes.size(); ++i)
        if (notes[i].at < 0 && elapsed >= FirstNote + NoteGap * float(i)) {
            // The real time, not the time it was due, so the glow starts at full strength even
            // after a long frame.
            notes[i].at = elapsed;
            stage.Sound("giant", "ping", float(Notes[i]));
        }
}

// --- The impact ---

void GiantScene::HitGround() {
    stage.Shake(0.85f);
    const Vec2 at = stage.Field().WorldToTexel(impactWorld);
    const Color32 earth = Ground(5);
    dustColors = {TexelArt::Mix(earth, {250, 247, 236}, 0.8f), TexelArt::Mix(earth, {236, 231, 214}, 0.62f), TexelArt::Mix(earth, {196, 192, 170}, 0.45f)};

    constexpr int puffs = 14, rays = 7, bits = 12;
    const auto around = [](float angle, float radius) { return Vec2{std::cos(angle) * radius, std::sin(angle) * radius * Flat}; };
    for (int i = 0; i < puffs; ++i) {
        const float angle = 2 * Pi * float(i) / puffs + Between(-0.12f, 0.12f), speed = Between(280, 420) / 3;
        const auto lobe = [&](float side) { return Lobe{{side * Between(2, 3.5f), Between(-0.5f, 1)}, Between(2.2f, 3.2f)}; };
        dust.push_back({.p = at + around(angle, 8), .v = around(angle, speed),
                        .lobes = {Lobe{{}, Between(3.6f, 5)}, lobe(1), lobe(-1)}, .life = Between(0.6f, 0.85f)});
    }
    for (int i = 0; i < rays; ++i) {
        const float angle = 2 * Pi * float(i) / rays + Between(-0.25f, 0.25f), length = Between(55, 120) / 3;
        cracks.push_back(TexelArt::Raster(TexelArt::BoltPath(at, at + around(angle, length), 0.12f, 2, Chance())));
    }
    for (int i = 0; i < bits; ++i) {
        Chip chip{.p = at + Vec2{Between(-10, 10), Between(-2.7f, 2.7f)}, .v = {Between(40, 140), -Between(150, 300)}};
        if (Coin()) chip.v.x = -chip.v.x;
        chip.floor = chip.p.y + Between(-6.7f, 13.3f);
        chip.life = Between(0.55f, 0.8f);
        // Cut to a whole number this adds 0 to 4, which gives shades 2 to 6; the min holds the
        // index at 6 should the chance reach its upper end.
        chip.color = Ground(std::min(6, 2 + int(Between(0, 5))));
        chip.size = Between(0, 1) < 0.35f ? 2 : 1;
        chips.push_back(chip);
    }
}

void GiantScene::Move(float dt) {
    for (Puff& puff : dust) {
        // A power of dt makes the drag independent of the frame rate: 5% of the speed is left
        // after a second, whether in one step or in sixty.
        puff.v = puff.v * std::pow(0.05f, dt);
        puff.p += puff.v * dt - Vec2{0, 5.3f * dt};
        puff.grown += 2.2f * dt;
        puff.age += dt;
    }
    for (Chip& chip : chips) {
        chip.age += dt;
        if (chip.rests) continue;
        chip.v.y += 933 * dt;
        chip.p += chip.v * dt;
        // The floor can lie up to 6.7 texels above the start. Without the test for downward speed
        // such a chip would come to rest at once, on its way up.
        if (chip.v.y > 0 && chip.p.y >= chip.floor) {
            chip.p.y = chip.floor;
            chip.rests = true;
        }
    }
}

// They run out from the impact and fade in loose texels.
void GiantScene::DrawCracks() {
    const float since = elapsed - Slam, reach = Clamp01(since / 0.08f), left = since < 0.4f ? 1 : 1 - (since - 0.4f) / 0.45f;
    if (left <= 0) return;
    for (const auto& crack : cracks) {
        const auto isCrack = [&](int x, int y) {
            return std::ranges::any_of(crack, [&](const TexelArt::PathCell& cell) { return cell.x == x && cell.y == y; });
        };
        for (const TexelArt::PathCell& cell : crack) {
            if (cell.f > reach || TexelArt::BayerAt(cell.x, cell.y) >= left) continue;
            stage.Field().Put(cell.x, cell.y, Crack);
            // The light edge goes to the lower right. It is left out where the same crack has a
            // cell, or it would paint over the dark line.
            if (!isCrack(cell.x + 1, cell.y + 1)) stage.Field().Put(cell.x + 1, cell.y + 1, CrackLight);
        }
    }
}

void GiantScene::DrawChips() {
    for (const Chip& chip : chips) {
        const int x = FloorToInt(chip.p.x), y = FloorToInt(chip.p.y);
        if (chip.age > chip.life || (chip.rests && TexelArt::BayerAt(x, y) > 1 - chip.age / chip.life)) continue;
        stage.Field().FillRect(x, y, chip.size, chip.size, chip.color);
    }
}

void GiantScene::DrawDust() {
    for (const Puff& puff : dust) {
        const float age = puff.age / puff.life, cover = age < 0.55f ? 1 : 1 - (age - 0.55f) / 0.45f;
        if (age >= 1) continue;
        for (const Lobe& lobe : puff.lobes) {
            const int cx = FloorToInt(puff.p.x) + RoundToInt((1 + 0.3f * puff.grown) * lobe.at.x), cy = FloorToInt(puff.p.y) + RoundToInt(lobe.at.y);
            const float r = puff.grown + lobe.radius;
            const int reach = CeilToInt(r);
            for (int dy = -reach; dy <= reach; ++dy)
                for (int dx = -reach; dx <= reach; ++dx) {
                    if (1.3f * float(dy * dy) + float(dx * dx) > r * r || TexelArt::BayerAt(cx + dx, cy + dy) >= cover) continue;
                    // Light above, dark below, as y grows downwards. With r = 4, rows up to -2 are
                    // light, -1 to 1 middle and from 2 on dark.
                    stage.Field().Put(cx + dx, cy + dy, dustColors[float(dy) < -0.25f * r ? 0 : float(dy) > 0.3f * r ? 2 : 1]);
                }
        }
    }
}

void GiantScene::DrawRings() {
    const auto ring = [&](float start, float seconds, float radius, float growth, float bend, float crest, Color32 color) {
        const float since = elapsed - start, u = since / seconds;
        if (u < 0 || u > 1) return LegendStage::Ring{};
        return LegendStage::Ring{radius + growth * Ease::OutCubic(Clamp01(u)), 30 + 40 * u, bend * std::pow(1 - u, 1.3f), crest * std::pow(1 - u, 1.2f),
                                 0.9f * std::max(0.f, 1 - since / 0.12f), 6, color};
    };
    const auto first = ring(Slam, 0.62f, 30, 570, 18, 0.42f, TexelArt::Rgb(0xfff6dc)),
        second = ring(Slam + 0.1f, 0.7f, 20, 420, 9, 0.22f, TexelArt::Rgb(0xffeab0));
    // Both rings go into one call, because Ripple writes both places of a single material and a
    // second call would overwrite the first. A ring outside its time is passed along with the
    // other.
    if (first.steps > 0 || second.steps > 0) stage.Ripple(impactWorld, first, second);
}

// --- The giant itself ---

void GiantScene::DrawGiant() {
    const Pose pose = PoseAt(elapsed);
    const bool calm = stage.Calm();
    DrawRays(pose.at, 18 * pose.scale + 30, 0.35f * elapsed, pose.alpha * std::min(1.f, 4 * elapsed) * (calm ? 0.6f : 1));
    const float glow = (0.75f + 0.25f * std::sin(5 * elapsed)) * pose.alpha * Clamp01((elapsed - 0.2f) / 0.4f);
    const Color32 rim = White.WithAlpha(RoundToInt(std::min(glow, 1.f) * 255));
    TexelImage::Look look{.k = pose.scale, .sx = 1 / pose.squash, .sy = pose.squash, .alpha = pose.alpha};
    // The look keeps a pointer to this local color, which has to live until Draw below.
    if (glow > 0.02f) look.rim = &rim;
    if (slammed && elapsed < Slam + 0.06f && !calm) look.tint = [](Color32& c) { return c = White.WithAlpha(c.a), true; };
    // Anchored at the bottom centre, so the squash presses it down onto its foot and doesn't lift
    // it off the ground.
    image->Draw(stage.Overlay(), pose.at.x, pose.foot, float(image->W) / 2, float(image->H), look);
}

// Twelve rays that turn behind it.
void GiantScene::DrawRays(Vec2 centre, float radius, float turn, float strength) {
    if (strength <= 0) return;
    const int r = std::max(4, CeilToInt(radius)), cx = FloorToInt(centre.x), cy = FloorToInt(centre.y);
    for (int y = -r; y < r; ++y)
        for (int x = -r; x < r; ++x) {
            // Measured at the middle of the texel. This keeps the disc even about its centre and
            // never asks atan2 for the angle of (0, 0).
            const float px = float(x) + 0.5f, py = float(y) + 0.5f, far = std::sqrt(px * px + py * py) / float(r);
            // Twelve sectors of 30 degrees, each lit over 36% of its width, or 10.8 degrees.
            if (far > 1 || Repeat(12 * (std::atan2(py, px) + turn) / (2 * Pi), 1.f) > 0.36f) continue;
            stage.Overlay().Put(cx + x, cy + y, White, strength * (far < 0.42f ? 0.16f : far < 0.72f ? 0.1f : 0.05f));
        }
}

} // namespace

std::unique_ptr<LegendScene> LegendScene::Giant(const Cue& cue) { return std::make_unique<GiantScene>(cue); }

} // namespace Marrowvane
