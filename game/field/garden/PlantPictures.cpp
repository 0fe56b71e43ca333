/*
 * Draws the garden's plants from their growth and a little state per slot that holds only their
 * motion. Update comes first in a frame: it finds new plants, notices jumps in size, runs the
 * springs, sorts the slots from back to front and chooses the fruit that glints. Draw then walks
 * that order and builds each plant from its foot upwards. Timed effects are stored as start times
 * and read through Since, so they end by themselves; only the swelling is stepped. Growth should
 * be done before Update, as Draw uses the size found there.
 */
#include "garden/PlantPictures.h"

#include "kit/UiMotion.h"
#include "engine/core/Ease.h"
#include "effects/art/GardenFruitArt.h"
#include "effects/art/GardenSprites.h"
#include "garden/GardenSheet.h"
#include "garden/SpecialFruitArt.h"
#include "progression/WeightedPick.h"
#include "run/LevelTable.h"

namespace Marrowvane {
namespace {

constexpr float Texel = UiMotion::Texel;
constexpr float SquashSeconds = 0.12f, SparkSeconds = 0.35f, PunchSeconds = 0.2f, LadderStep = 0.06f;
constexpr double GleamSeconds = 0.5;
constexpr Color32 SparkInk{140, 255, 115}, HoneyInk{255, 184, 51};
constexpr Color32 UnripeTint{205, 255, 150}, GoldenTint{255, 226, 110};  // of what still grows
constexpr int FullTexels = 12;

// 0 before it began, 1 when it is over.
float Since(double start, float seconds) { return Time::Share(Time::Real(), start, seconds); }

} // namespace

// --- What happens to them ---

void PlantPictures::Update(const Garden* now, bool visible, double ladderAt) {
    garden = now;
    // A changed resyncVersion marks plants that came with a load. They keep popAt at LongAgo and
    // so stand at full size at once.
    const bool loaded = garden && std::exchange(shownResync, garden->resyncVersion) != garden->resyncVersion;
    order.clear();
    int fresh = 0;
    for (int slot = 0; slot < Garden::MaxPlants; ++slot) {
        View& view = views[std::size_t(slot)];
        const bool shown = garden && visible && garden->GetPlant(slot).alive;
        if (shown && !view.shown) {
            view = {};
            // Each new plant starts 0.06 s after the one before: the fourth pops at ladderAt +
            // 0.18. Until then it counts as shown but isn't drawn.
            if (ladderAt >= 0) view.popAt = ladderAt + double(LadderStep) * fresh++;
            else if (!loaded) view.popAt = Time::Real();
        }
        // It grows by jerks, and each one can be seen.
        const int size = shown ? SizeStep(garden->GetPlant(slot)) : 0;
        // view.shown is still that of the last frame here, so a plant that has just appeared
        // doesn't swell for its first size.
        if (size > std::exchange(view.size, size) && view.shown) Swell(view, 1.15f, 0.88f);
        view.shown = shown;
        if (shown) order.push_back(slot);
        if (!view.popping) continue;
        const float step = UiMotion::FrameStep();
        view.wide.Step(step);
        view.high.Step(step);
        view.popping = !view.wide.Resting() || !view.high.Resting();
    }
    // Who is farther up stands behind. Ripe fruit that is worth more is never hidden.
    const auto before = [&](int a, int b) {
        const Plant &first = garden->GetPlant(a), &second = garden->GetPlant(b);
        // Compared in turn: ripe special fruit last and so in front, then the higher place first,
        // then the slot. The slot settles ties, so plants at the same height don't swap from frame
        // to frame.
        const auto key = [](const Plant& plant, int slot) { return std::tuple(plant.Ripe() && plant.kind != FruitKind::Normal, -plant.place.y, slot); };
        return key(first, a) < key(second, b);
    };
    std::sort(order.begin(), order.end(), before);
    ChooseGleam();
}

// Throws both springs off their rest at 1, and Update brings them back. Width and height about
// cancel out, as in 1.3 * 0.76 = 0.99, so the fruit seems squeezed rather than larger.
void PlantPictures::Swell(View& view, float wide, float high) {
    view.wide.Value = wide;
    view.high.Value = high;
    view.popping = true;
}
// Has to be told from outside: the last step in size is at 0.8 of the growth, so Update sees
// nothing happen at 1.
void PlantPictures::Ripened(int slot) { Swell(views[std::size_t(slot)], 1.3f, 0.76f); }
void PlantPictures::Fertilized(int slot) { views[std::size_t(slot)].squashAt = views[std::size_t(slot)].sparkAt = Time::Real(); }

void PlantPictures::CalmDown() {
    // With a start long ago, Since gives 1 and each timed effect counts as over.
    for (View& view : views) view.popAt = view.squashAt = view.punchAt = view.sparkAt = Time::LongAgo;
    gleaming = -1;
}

// One ripe fruit at a time glints, golden ones more often.
void PlantPictures::ChooseGleam() {
    const double now = Time::Real();
    if (gleaming >= 0) {
        // Shown comes before the garden is asked; without a garden it is false, and the null
        // pointer isn't touched.
        if (now - gleamAt < GleamSeconds && Shown(gleaming) && garden->IsRipe(gleaming)) return;
        gleaming = -1;
    }
    if (now < nextGleamAt) return;
    const auto weight = [&](int slot) {
        if (!garden->IsRipe(slot)) return 0;
        // One golden fruit among four other ripe ones has 4 of 8 parts and glints half of the
        // time.
        return garden->GetPlant(slot).kind == FruitKind::Golden ? 4 : 1;
    };
    // Holds if nothing is ripe, so the search is repeated after 0.3 s and not in every frame. A
    // pick replaces it below.
    nextGleamAt = now + 0.3;
    const int picked = PickByWeight(int(order.size()), [&](int i) { return weight(order[std::size_t(i)]); }, Random::Value);
    if (picked < 0) return;
    gleaming = order[std::size_t(picked)];
    gleamAt = now;
    nextGleamAt = now + GleamSeconds + double(Random::Range(0.25f, 0.9f));
}

// --- How they look ---

// Three sprouts, then three sizes of fruit.
int PlantPictures::SizeStep(const Plant& plant) {
    const float grown = plant.progress;
    // A growth of 0.15 gives int(0.5 * 3) = 1, the middle sprout; 0.6 has reached one of the two
    // marks and gives 4.
    return grown < SproutEnd ? int(grown / SproutEnd * 3) : 3 + CountReached(grown, {0.55f, 0.8f});
}
int PlantPictures::FruitTexels(const Plant& plant) {
    // Steps 3, 4 and 5 give 6, 9 and 12 texels, and sprouts count as 6. A bumper's are 7, 11 and
    // 15, rounded down.
    const int size = FullTexels * std::max(2, SizeStep(plant) - 1) / 4;
    return plant.kind == FruitKind::Bumper ? size * 5 / 4 : size;
}

Vec2 PlantPictures::FruitCentre(int slot) const {
    // Leaves out hop, squash and pop, so what the hand aims at stays still while the picture
    // moves.
    return ShelfSpace::FootOf(garden->GetPlant(slot)) + Vec2{0, ShelfSpace::FruitUp + FruitSize(slot) / 2};
}

Sprite* PlantPictures::FruitPicture(const Plant& plant) const {
    Sprite* icon = plant.kind == FruitKind::Ticket ? GardenSprites::Ticket() : plant.fruit ? plant.fruit->icon.Get() : nullptr;
    return icon ? GardenFruitArt::Small(icon, FruitTexels(plant)) : GardenSprites::Sprout(0);
}

void PlantPictures::Draw(SheetPictures& pictures, double bobAt) {
    for (const int slot : order) DrawPlant(pictures, slot, bobAt);
}

void PlantPictures::DrawPlant(SheetPictures& pictures, int slot, double bobAt) {
    const Plant& plant = garden->GetPlant(slot);
    if (!plant.alive) return;  // picked in this frame
    const View& view = views[std::size_t(slot)];
    const Vec2 foot = ShelfSpace::FootOf(plant);
    const float punch = 1 - Since(view.punchAt, PunchSeconds);
    // Overshoots a little at the end of the pop. A punch adds 15 percent that fades with the
    // square of the time left.
    const float body = std::max(0.f, Ease::OutBack(Since(view.popAt, PopSeconds))) * (1 + (UiMotion::Reduced() ? 0 : 0.15f * punch * punch));
    if (body <= 0) return;

    // Everything stands on the foot and grows from there; at rest it lies on whole texels.
    const auto put = [&](Sprite* picture, float up, Vec2 scale = {1, 1}, Color32 color = {255, 255, 255}, float side = 0) {
        if (!picture) return;
        const Vec2 pixels = picture->PixelRect().Size(), size = pixels * scale * Texel * body;
        // A picture of odd width would have its edges in the middle of texels. Seven texels reach
        // 3.5 to each side; moved by half of one they run from -3 to 4.
        const float half = Mod(int(pixels.x), 2) != 0 ? Texel / 2 : 0;
        pictures.Add(GardenSheet::Of(picture), foot + Vec2{(side + half) * body, up * body + size.y / 2}, size, color);
    };
    // Half a sine: nothing at both ends, and most after 0.06 s, when the plant is 1.22 wide and
    // 0.82 high.
    const float squash = std::sin(Pi * Since(view.squashAt, SquashSeconds));
    const Vec2 pressed{1 + 0.22f * squash, 1 - 0.18f * squash};
    put(GardenSprites::Mound(), -Texel);
    const Vec2 scale = pressed * (view.popping ? Vec2{view.wide.Value, view.high.Value} : Vec2{1, 1});
    if (plant.progress < SproutEnd) return put(GardenSprites::Sprout(view.size), 0, scale);
    put(GardenSprites::Leaves(view.size - 3), 0);

    // Ripe fruit hops now and then, each in its own time, and all of them after a bumper's wave.
    float hop = 0;
    if (plant.Ripe()) {
        // Multiples of 0.618 spread the slots well over 0 to 1: slot 1 hops every 1.97 s, slot 2
        // every 1.74 s.
        const double own = std::fmod(slot * 0.618034, 1), period = 1.6 + 0.6 * own;
        const double since = std::fmod(5 * own + Time::Real(), period), together = Time::Now() - bobAt;
        // For 0.26 s after bobAt the common beat replaces the plant's own, so all ripe fruit goes
        // up and comes down together.
        const bool up = together >= 0 && together < 0.26 ? together > 0.05 && together < 0.21 : since > 0.05 && since < 0.21;
        hop = up && !UiMotion::Off() ? Texel : 0;
    }
    Sprite* fruit = FruitPicture(plant);
    const float up = ShelfSpace::FruitUp + hop, top = up + FruitSize(slot);
    if (const GardenFruitArt::Variants* looks = GardenFruitArt::Get(fruit)) {
        // Put in before the fruit, which covers it, and one texel lower so that its edge shows
        // below.
        if (plant.Ripe()) put(plant.Revealed() ? looks->rimGold : looks->rim, up - Texel, scale);
        // Until it is revealed at 0.7 a golden fruit takes the plain looks, so the picture doesn't
        // give it away.
        const bool golden = plant.kind == FruitKind::Golden && plant.Revealed();
        if (plant.Ripe() || plant.kind == FruitKind::Ticket) put(golden ? looks->gold : looks->ripe, up, scale);
        else put(golden ? looks->goldUnripe : looks->unripe, up, scale, golden ? GoldenTint : UnripeTint);
    }

    if (plant.Ripe() && plant.kind == FruitKind::Honey) {
        // Runs from 0 to 1 every 0.8 s, shifted by slot so that drops don't fall in step. Halfway
        // the drop is 7 units down with an alpha of 191.
        const float fall = float(std::fmod(Time::Real() + 0.21 * slot, 0.8)) / 0.8f;
        put(GardenSprites::Drop(), UiMotion::Snap(up - 14 * fall), {1, 1}, HoneyInk.WithAlpha(int(255 * (1 - fall * fall))), 2 * Texel);
    }
    if (IsSpecial(plant.kind)) put(SpecialFruitArt::Badge(SpecialIndex(plant.kind)), top - 2 * Texel, {1, 1}, {255, 255, 255}, 4 * Texel);
    if (slot == gleaming) {
        constexpr int Sizes[] = {3, 3, 5, 5, 3, 3};
        const int size = Sizes[Clamp(int((Time::Real() - gleamAt) / GleamSeconds * 6), 0, 5)];
        // Larger gleams start lower: 4 texels below the top for size 3 and 5 for size 5, so the
        // glint opens around one point.
        put(GardenSprites::Gleam(size), top - (3 + float(size / 2)) * Texel, {1, 1}, {255, 255, 255}, 3 * Texel);
    }
    if (const float spark = Since(view.sparkAt, SparkSeconds); spark < 1) {
        const int size = spark < 0.3f ? 3 : spark < 0.6f ? 5 : 7;
        put(GardenSprites::Gleam(size), up + 16 - float(size) * Texel / 2, {1, 1}, SparkInk.WithAlpha(int(255 * (1 - spark))));
    }
}

} // namespace Marrowvane
