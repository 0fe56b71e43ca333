/*
 * Throws small chips, tinted like the fruits, from the middle wave and from the bow of the board.
 * Build tints the chip sheets for each rind and flesh and packs them into one atlas; Splash and
 * Trail then both go through Emit, which fills free places in a fixed pool. Step retires chips
 * that are too old or have sunk, and Render works out each pose afresh from the chip's birth time.
 * Fragment and display share an index, so place i of the pool is always drawn by display i.
 */
#include "title/waves/TitleFragments.h"

#include "engine/picture/Renderer.h"
#include "effects/FxBits.h"
#include "effects/art/FxArt.h"
#include "title/art/TitleLayout.h"
#include "title/waves/TitleFruitWaves.h"

#include <algorithm>

namespace Marrowvane {

// --- The chips ---

SurfaceRamps::Rgb TitleFragments::FamilyLight(const TitlePixels& skin, bool flesh) {
    constexpr int grid = 16;
    std::vector<SurfaceRamps::Rgb> samples;
    for (int row = 0; row < grid; ++row)
        for (int column = 0; column < grid; ++column) {
            // Takes the middle of each of the 16 cells: for a size of 64, cell 0 reads pixel 2 and
            // cell 15 reads pixel 62.
            const auto at = [](int cell, int size) { return std::min(size - 1, int((cell + 0.5) * size / grid)); };
            samples.push_back(Haze::Light(skin.At(at(column, skin.W), at(row, skin.H))));
        }
    const auto luminance = [](const SurfaceRamps::Rgb& c) { return 0.2126 * c.r + 0.7152 * c.g + 0.0722 * c.b; };
    std::sort(samples.begin(), samples.end(), [&](const auto& a, const auto& b) { return luminance(a) < luminance(b); });
    // Of the 256 sorted samples this is number 128, so flesh keeps at least the upper half and the
    // count can't be zero.
    const double median = luminance(samples[samples.size() / 2]);
    SurfaceRamps::Rgb mean;
    double count = 0;
    for (const auto& sample : samples) {
        if (flesh && luminance(sample) < median) continue;
        mean.r += sample.r;
        mean.g += sample.g;
        mean.b += sample.b;
        ++count;
    }
    return {mean.r / count, mean.g / count, mean.b / count};
}

void TitleFragments::Build(const std::vector<Skins>& fruits) {
    constexpr int seed = 17231, chipsOnASheet = 4;
    chance = Mulberry(std::uint32_t(TitleFruitWaves::RandomSeed + seed));
    const TitlePixels sheets[] = {TitlePixels::Read(FxArt::Chips(false).picture, false), TitlePixels::Read(FxArt::Chips(true).picture, false)};
    const auto addFamily = [&](Texture* texture, bool flesh) {
        const SurfaceRamps::Rgb light = FamilyLight(TitlePixels::Read(texture, false), flesh);
        // Four chips from each of the two sheets make the eight of a family, in this order. Emit
        // counts on it when it picks an index, so ChipsOfAFamily must change along with the
        // sheets.
        for (const TitlePixels& sheet : sheets)
            for (int i = 0; i < chipsOnASheet; ++i) {
                const int width = sheet.W / chipsOnASheet;
                TitlePixels chip = sheet.Slice(i * width, 0, width, sheet.H);
                for (Color32& c : chip.Px) {
                    // The sheet's red channel serves as the shade. It is multiplied in linear
                    // light, so a white pixel takes the family's full colour and a darker one a
                    // deeper tone.
                    const double shade = SrgbToLinear(c.r / 255.0);
                    c = Haze::Encode({light.r * shade, light.g * shade, light.b * shade}, c.a);
                }
                // Half the diagonal covers the chip at any angle; Step uses it to tell when all of
                // the chip is under water.
                const int radius = CeilToInt(chip.Diagonal() / 2) + 1;
                chips.push_back({std::move(chip), radius});
            }
    };
    for (const Skins& fruit : fruits) {
        addFamily(fruit.rind, false);
        addFamily(fruit.flesh, true);
    }
    // Only after the last family, since the cells take the size of the largest chip and the
    // sprites need the finished places.
    BuildAtlas();
    for (auto& display : displays) display = waves.MakeDisplay("Title Fruit Fragment", TitleFruitWaves::FragmentOrder, waves.ClipMaterial());
}

// All of them on one texture, each in a cell with a clear edge.
void TitleFragments::BuildAtlas() {
    constexpr int columns = 16;
    int cellWidth = 0, cellHeight = 0;
    for (const Chip& chip : chips) {
        // Two more pixels leave one clear on each side, so neighbours don't bleed into each other.
        cellWidth = std::max(cellWidth, chip.art.W + 2);
        cellHeight = std::max(cellHeight, chip.art.H + 2);
    }
    // Rounds up: 17 chips need (17 + 15) / 16 = 2 rows.
    const int rows = (int(chips.size()) + columns - 1) / columns;
    TitlePixels sheet(columns * cellWidth, rows * cellHeight);
    atlas = Texture::Create(sheet.W, sheet.H);
    atlas->name = "Title Fruit Fragment Atlas";
    for (int i = 0; i < int(chips.size()); ++i) {
        TitlePixels& art = chips[std::size_t(i)].art;
        const int left = i % columns * cellWidth + 1, top = i / columns * cellHeight + 1;
        TitleWaveTile::Stamp(sheet, art, left, top);
        // The rectangle counts its y from the other edge of the sheet: with a sheet 100 high, a
        // chip 8 high at top 1 gets 100 - 1 - 8 = 91.
        art.sourceRect = {float(left), float(sheet.H - top - art.H), float(art.W), float(art.H)};
        art.MakeSprite(atlas, "Title Fruit Fragment Art", {2 / float(art.W), 1 - 2 / float(art.H)});
    }
    sheet.ShowOn(*atlas);
}

// --- Their flight ---

void TitleFragments::Splash(double x) { Emit(x, waves.MiddleY(x), SplashCount, true); }

void TitleFragments::Emit(double x, double y, int count, bool burst) {
    const TitleWaveSettings& settings = waves.Settings();
    if (!settings.fruitFragments || !waves.MiddleVisible()) return;
    // An amount of 0.5 turns a splash of 8 into 4 before FxBits::Count has its say.
    int left = FxBits::Count(float(TitleFruitWaveMath::RoundPixel(double(settings.fragmentAmount) * count)));
    const auto draw = [&] { return chance.NextDouble(); };
    // Only free places are filled. When all are taken the rest of the chips are dropped, and none
    // in flight is cut short.
    for (Fragment& fragment : fragments) {
        if (left <= 0) return;
        if (fragment.active) continue;
        --left;
        fragment.active = true;
        fragment.born = waves.Clock();
        const int family = int(draw() * double(chips.size() / ChipsOfAFamily));
        // A burst takes chips 4 to 7 of the family, from the second sheet; the spray takes 1 to 3,
        // from the first. Family 5 with a burst draw of 0.6 gives 40 + 4 + 2 = 46.
        fragment.art = family * ChipsOfAFamily + (burst ? 4 + int(draw() * 4) : 1 + int(draw() * 3));
        TitleFruitWaveMath::Particle& motion = fragment.motion;
        motion.x = x;
        motion.y = y - 1;
        motion.vx = burst ? (draw() - 0.5) * 48 + 8 : draw() * 18 + 14;
        // Negative is upwards. Against a gravity of 90, a burst's speeds of 25 to 42 rise about
        // 3.5 to 9.8 pixels.
        motion.vy = burst ? -25 - draw() * 17 : -16 - draw() * 10;
        motion.gravity = 90;
        motion.lifetime = 2.2;
        motion.startQuarter = std::floor(draw() * 4);
        motion.spin = draw() < 0.5 ? -5 : 5;
    }
}

void TitleFragments::Step() {
    if (!waves.Settings().fruitFragments || !waves.MiddleVisible()) return Clear();
    for (Fragment& fragment : fragments) {
        if (!fragment.active) continue;
        const auto pose = TitleFruitWaveMath::FragmentPose(fragment.motion, waves.Clock() - fragment.born);
        // A lambda, so that the surface is scanned only for chips on their way down; rising ones
        // can't count as sunk.
        const auto sunk = [&] { return pose.y > TitleFruitWaveMath::SubmergedWaveY(pose.x, chips[std::size_t(fragment.art)].radius, waves.MiddleSurface()); };
        if (!pose.visible || (pose.descending && sunk())) fragment.active = false;
    }
    Trail();
}

// From the bow of the board, by the way that it has made.
void TitleFragments::Trail() {
    constexpr double every = 2.4, bow = 14;
    const TitleWaveSettings& settings = waves.Settings();
    // The mark follows the travel while the surfer is hidden, so the spray starts from there when
    // it returns.
    if (!settings.showHamster) nextTrail = waves.Travel();
    if (!settings.showHamster || waves.Travel() < nextTrail) return;
    // Goes ahead along the slope of the wave, so the spray stays at the bow when the board tilts.
    const double x = double(settings.hamsterX), angle = std::atan(waves.MiddleSlope(x)), ahead = bow * settings.hamsterScale;
    Emit(x + ahead * std::cos(angle), waves.MiddleY(x) + 2 + ahead * std::sin(angle), 2, false);
    // Counted from the present travel and not from the old mark, so a long step leaves no backlog
    // and gives one spray at most.
    nextTrail = waves.Travel() + every;
}

void TitleFragments::Clear() {
    for (Fragment& fragment : fragments) fragment.active = false;
    nextTrail = waves.Travel();
}

int TitleFragments::ActiveCount() const {
    return int(std::count_if(fragments.begin(), fragments.end(), [](const Fragment& fragment) { return fragment.active; }));
}

void TitleFragments::Render() {
    for (std::size_t i = 0; i < fragments.size(); ++i) {
        const Fragment& fragment = fragments[i];
        const bool shown = waves.Shows(fragment.active && waves.Settings().fruitFragments);
        if (displays[i]->EnabledSelf() != shown) displays[i]->SetEnabled(shown);
        if (shown)
            waves.SetPose(displays[i], chips[std::size_t(fragment.art)].art.sprite,
                          TitleFruitWaveMath::FragmentPose(fragment.motion, waves.Clock() - fragment.born));
    }
}

} // namespace Marrowvane
