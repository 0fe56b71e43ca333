/*
 * Draws the cover over the play field into one texel buffer, shown, and uploads it to the texture
 * of a sprite that fills the view. The constructor finds the columns of the field and paints the
 * dotted void once. Shell, Void and Push then each rebuild shown from stored pictures and
 * thresholds, so nothing of the last frame stays and they need no set order among themselves.
 * HomewardSeedArt paints the seed itself.
 */
#include "story/homeward/HomewardField.h"

#include "engine/core/Jobs.h"
#include "engine/picture/Renderer.h"
#include "kit/TT.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

constexpr int GridTexels = 24;  // between the dotted lines of the void
constexpr float HoleTexels = 16;  // its radius at a scale of 1
constexpr int Flakes = 26;

Vec2 CentreOf(int column, int row) { return Vec2{float(column) + 0.5f, float(row) + 0.5f} * HomewardSeedArt::TexelUnits; }

// So much of the way to another colour. What is left over is cut off.
Color32 Towards(Color32 from, Color32 to, float share) {
    const auto channel = [&](std::uint8_t a, std::uint8_t b) { return int(float(a) + share * float(int(b) - int(a))); };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b), channel(from.a, to.a)};
}

} // namespace

// The picture has at least 8 texels each way, and the columns reach one texel beyond the field,
// cut to the picture. PlaceOf reads view and emptyVoid takes the size of shown, so those two must
// stay declared first.
HomewardField::HomewardField(Rect view, Rect field, Vec2 seedWorld, int order)
    : view(view), width(std::max(8, CeilToInt(double(view.width * TexelsPerUnit)))), height(std::max(8, CeilToInt(double(view.height * TexelsPerUnit)))),
      firstColumn(Clamp(FloorToInt(double((field.Left() - view.x) * TexelsPerUnit)) - 1, 0, width - 1)),
      lastColumn(Clamp(CeilToInt(double((field.Right() - view.x) * TexelsPerUnit)) + 1, 0, width - 1)),
      aspect(field.width / std::max(view.height, 0.01f)), seedWorld(seedWorld), seedPlace(PlaceOf(seedWorld)),
      shown(std::size_t(width) * std::size_t(height)), emptyVoid(shown.size()) {
    MakeVoid();
    texture = Texture::Create(width, height);
    texture->name = "HomewardField";
    sprite = Sprite::Create(texture, {0, 1}, TexelsPerUnit);
    root = Node::Create("HomewardField");
    root->SetPosition(Vec2{view.x, view.Top()});
    auto* renderer = root->Add<SpriteRenderer>();
    renderer->SetSprite(sprite);
    renderer->SetOrder(order);
}

HomewardField::~HomewardField() {
    if (root) Destroy(root.Get());
}

template <class Work> void HomewardField::ForEachTexel(const Work& work) const {
    // Bands of rows may run side by side, so work must write to nothing but its own index.
    Jobs::For(height, 16, [&](int from, int to) {
        for (int row = from; row < to; ++row)
            for (int column = 0; column < width; ++column) work(column, row, std::size_t(row) * std::size_t(width) + std::size_t(column));
    });
}

// A dotted grid; the seed lies in the middle of one of its cells.
void HomewardField::MakeVoid() {
    const int seedColumn = FloorToInt(double(seedPlace.x) / 3), seedRow = FloorToInt(double(seedPlace.y) / 3);
    ForEachTexel([&](int column, int row, std::size_t at) {
        // With the seed in column 100, lines stand at 88 and 112. The even sum of column and row
        // turns a line into dots.
        const bool line = Mod(column - seedColumn - GridTexels / 2, GridTexels) == 0 || Mod(row - seedRow - GridTexels / 2, GridTexels) == 0;
        emptyVoid[at] = line && (column + row) % 2 == 0 ? TT::Deep : TT::Ink;
    });
}

HomewardSeedArt::View HomewardField::ViewOf(const Seed& seed) const {
    return {.centre = seed.at, .zoom = seed.zoom, .tilt = seed.tilt, .grain = seed.grain, .firstColumn = firstColumn, .lastColumn = lastColumn};
}

// --- The skin of the seed ---

void HomewardField::MakeShell() {
    shell.assign(shown.size(), TT::Ink);
    HomewardSeedArt::Render(shell, width, height, ViewOf({seedPlace, HomewardSeedArt::ShellZoom, 0, 1}));
    shellThresholds.resize(shown.size());
    ForEachTexel([&](int column, int row, std::size_t at) {
        // A fine grain from BayAt and patches about 18 texels wide from the noise: the skin comes
        // in blotches with ragged edges.
        shellThresholds[at] = 0.55f * TT::BayAt(column, row) + 0.45f * HomewardSeedArt::Noise2(float(column) / 18, float(row) / 18);
    });
}

void HomewardField::Shell(float progress) {
    if (shell.empty()) MakeShell();
    ForEachTexel([&](int, int, std::size_t at) { shown[at] = progress >= 1 || progress > shellThresholds[at] ? shell[at] : Color32(); });
    texture->UploadTopFirst(shown);
}

// --- The void ---

void HomewardField::Void(const Seed& seed, float ash) {
    shown = emptyVoid;
    // The seed comes before the ash, since Ash finds free texels by comparing them with the empty
    // void.
    if (seed.zoom > 0.01f) HomewardSeedArt::Render(shown, width, height, ViewOf(seed));
    if (ash > 0) Ash(ash);
    texture->UploadTopFirst(shown);
}

// Flakes rise, and begin again below. Each is one or two texels high, and the seed hides those behind it.
void HomewardField::Ash(float amount) {
    const float clock = float(Time::Real() - madeAt);
    const float strength = amount > 0.66f ? 1 : amount > 0.33f ? 0.6f : 0.3f, high = 3 * float(height);
    const auto paint = [&](int column, int row) { At(shown, column, row) = Towards(At(emptyVoid, column, row), TT::Mid, strength); };
    for (int i = 0; i < Flakes; ++i) {
        // Hashes of the flake's number fix its start, speed and size, so the clock alone moves it
        // and no state is kept. It sways by two texels to either side.
        const float start = 3 * float(firstColumn) + 3 * float(lastColumn - firstColumn) * TT::H2(i, 1);
        const int column = int((start + 6 * std::sin(0.25f * clock + start)) / 3);
        // Row 0 is at the top, so subtracting makes it rise, by 7 to 23 thirds of a texel a
        // second; Repeat brings it back in at the bottom.
        const int row = int(Repeat(high * TT::H2(i, 2) - (7 + 16 * TT::H2(i, 3)) * clock, high) / 3);
        if (column < 0 || column >= width || row < 0 || row >= height || At(shown, column, row) != At(emptyVoid, column, row)) continue;
        paint(column, row);
        if (TT::H2(i, 4) > 0.75f && row + 1 < height) paint(column, row + 1);
    }
}

// --- The hole ---

void HomewardField::MakeDistances() {
    distances.resize(shown.size());
    ForEachTexel([&](int column, int row, std::size_t at) {
        // With an aspect of 2, 20 columns aside count as a distance of 10, so a plain comparison
        // with a radius gives an ellipse.
        const Vec2 d = (CentreOf(column, row) - seedPlace) / HomewardSeedArt::TexelUnits;
        distances[at] = Vec2{d.x / aspect, d.y}.Length();
    });
}

// A hole opens from the seed. Behind the panels, which let a little through there, the void goes evenly.
void HomewardField::Push(float scale, float progress) {
    if (distances.empty()) MakeDistances();
    const float radius = std::max(scale, 0.01f) * HoleTexels;
    const Rect between = PlayfieldBounds::VisibleFieldFrac;
    const int left = FloorToInt(double(between.Left()) * width), right = CeilToInt(double(between.Right()) * width);
    ForEachTexel([&](int column, int row, std::size_t at) {
        // Columns outside the visible field count as reached from the start, so there progress
        // alone decides.
        const bool reached = distances[at] < radius || column < left || column >= right;
        shown[at] = reached && progress > TT::BayAt(column, row) ? Color32() : emptyVoid[at];
    });
    texture->UploadTopFirst(shown);
}

Vec4 HomewardField::HoleOf(float scale) const {
    // Must match the radius in Push: at a scale of 1, 16 texels are 16 / 36 = 0.44 units.
    return {seedWorld.x, seedWorld.y, std::max(scale, 0.01f) * HoleTexels / TexelsPerUnit, aspect};
}

void HomewardField::SmallSeed(float zoom, float tilt, Owned<Texture>& into) {
    constexpr float middle = SmallSeedSize * HomewardSeedArt::TexelUnits / 2;
    std::vector<Color32> texels(std::size_t(SmallSeedSize) * SmallSeedSize);
    // The half length is 33 times the zoom and the middle lies at 72, so an upright seed fits up
    // to a zoom of about 2.1; Render cuts off what goes beyond.
    HomewardSeedArt::Render(texels, SmallSeedSize, SmallSeedSize, {.centre = {middle, middle}, .zoom = zoom, .tilt = tilt});
    if (!into) {
        into = Texture::Create(SmallSeedSize, SmallSeedSize);
        into->name = "HomewardSeed";
    }
    into->UploadTopFirst(texels);
}

} // namespace Marrowvane
