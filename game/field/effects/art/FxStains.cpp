// Stains of juice on the fruit.

#include "effects/art/FxArt.h"
#include "effects/art/FxBaking.h"
#include "kit/Mulberry.h"

#include <map>
#include <optional>

namespace Marrowvane {

using namespace FxBaking;

namespace {

// A puddle with some lobes; the large one has lost drops around it.
Texture* PaintStain(int size, int variant) {
    constexpr int Widths[] = {40, 18, 7}, Heights[] = {18, 8, 3};
    const int width = Widths[size], height = Heights[size];
    // The seed depends on size and variant alone, so the same pair paints the same puddle again:
    // size 1, variant 2 seeds with 17 + 10 + 101 = 128.
    Mulberry chance(std::uint32_t(size * 17 + variant * 5 + 101));
    struct Lobe { float angle, reach; };
    std::vector<Lobe> lobes(5 + std::min(std::size_t(chance.Next() * 3), std::size_t(2)));
    for (Lobe& lobe : lobes) {
        lobe.angle = 2 * Pi * chance.Next();
        lobe.reach = 0.18f + 0.22f * chance.Next();
    }
    // Places outside the texture count as bare, so a puddle that reaches the border still gets its
    // darker rim there.
    const auto covered = [&](int column, int row) {
        if (column < 0 || row < 0 || column >= width || row >= height) return false;
        const float x = (float(column) - float(width - 1) / 2) / (float(width) / 2), y = (float(row) - float(height - 1) / 2) / (float(height) / 2);
        const float angle = std::atan2(y, x);
        float reach = 0.62f;
        for (const Lobe& lobe : lobes) {
            // Dropping negative cosines keeps a lobe from pulling in the far side, and squaring
            // narrows it: a reach of 0.4 adds 0.2 straight ahead but only 0.05 at 60 degrees.
            const float towards = std::max(0.f, std::cos(angle - lobe.angle));
            reach += 0.5f * lobe.reach * towards * towards;
        }
        if (std::hypot(x, y) <= reach) return true;
        for (const Lobe& lobe : lobes) {
            const float dx = x - 0.95f * std::cos(lobe.angle), dy = y - 0.95f * std::sin(lobe.angle);
            if (size == 0 && 16 * dx * dx + 6 * dy * dy < 0.35f) return true;
        }
        return false;
    };
    return Paint(width, height, [&](int x, int y) {
        if (!covered(x, y)) return Color32();
        return Grey(covered(x - 1, y) && covered(x + 1, y) && covered(x, y - 1) && covered(x, y + 1) ? 190 : 120);
    });
}

// Drawn stains: rows of variants, and for the large size a column for each step.
Sprite* DrawnStain(int size, int variant, int step) {
    // An empty optional means not looked up yet, a null Ref inside means looked up and absent, so
    // a sheet that does not exist is asked for only once.
    static std::optional<Ref<Texture>> art[3];
    constexpr const char* Names[] = {"fx_stain_L", "fx_stain_M", "fx_stain_S"};
    if (!art[size]) art[size] = DrawnGrey(Names[size], true);
    Texture* picture = *art[size];
    if (!picture) return nullptr;
    const int rows = size == 1 ? 6 : 4, columns = size == 0 ? 3 : 1;
    const int row = variant % rows, column = size == 0 ? step : 0;
    static std::map<int, Ref<Sprite>> kept;
    // Rows stay below 8 and columns below 4, so no two pictures share a key: size 1, row 5 gives
    // 52.
    return Kept(kept[(size * 8 + row) * 4 + column], [&] {
        const float width = float(picture->Width() / columns), height = float(picture->Height() / rows);
        return Sprite::Create(picture, {float(column) * width, float(rows - 1 - row) * height, width, height}, {0.5f, 0.5f}, FxArt::PixelsPerUnit);
    });
}

} // namespace

Sprite* FxArt::Stain(int size, int variant, int step) {
    // The clamps come first because DrawnStain indexes its arrays with these values and takes a
    // remainder of the variant.
    size = Clamp(size, 0, 2);
    step = Clamp(step, 0, 2);
    variant = std::max(0, variant);
    if (Sprite* drawn = DrawnStain(size, variant, step)) return drawn;
    // Only painted stains need this, as drawn ones have columns for the steps: a large stain is
    // painted at size 2, then 1, then 0.
    size = std::max(size, 2 - step);  // a young one is small
    static std::map<int, Ref<Sprite>> kept;
    return Kept(kept[size + 3 * variant], [&] { return Sprite::Create(PaintStain(size, variant), {0.5f, 0.5f}, PixelsPerUnit); });
}

} // namespace Marrowvane
