/*
 * Turns a picture into a grid of lightness, then finds in it which texels belong to lines and
 * which region each one moves with. FromTexture runs the two steps in that order, because finding
 * lines compares a texel with its neighbours and so needs the lightness complete.
 */
#include "transcend/stage/TexelScene.h"

#include "engine/core/Jobs.h"
#include "engine/device/Device.h"
#include "engine/picture/Texture.h"

#include <numeric>

namespace Marrowvane {
namespace {

constexpr float EdgeDark = 0.16f, EdgeStep = 0.16f, TreeLine = 0.25f;  // above the nodes of the tree, below their edges
constexpr int RowsAtOnce = 8;

} // namespace

float TexelScene::ScreenPx() { return float(Screen::Height()) / ScreenRows; }
// A screen of 1920 by 1080 has 3 pixels a texel and 640 columns. An upright one of 1080 by 1920
// would get about 203, so it is held at 320.
int TexelScene::ScreenColumns() { return std::max(320, RoundToInt(float(Screen::Width()) / ScreenPx())); }

// Mask and Reg take their size from L, which works because L is declared before them.
TexelScene::TexelScene(int w, int h) : W(w), H(h), L(std::size_t(w) * std::size_t(h)), Mask(L.size()), Reg(L.size()) {}

std::unique_ptr<TexelScene> TexelScene::FromTexture(const Texture* picture, int w, int h, Kind kind, int headerTexels) {
    if (!picture) return nullptr;
    auto scene = std::make_unique<TexelScene>(w, h);
    scene->Sample(*picture);
    scene->FindLines(kind, headerTexels);
    return scene;
}

// Each texel takes the one pixel at its centre.
void TexelScene::Sample(const Texture& picture) {
    std::vector<Color32> read;
    std::span<const Color32> pixels = picture.Pixels();
    // The span may point into read, which therefore has to live until the sampling is over.
    if (pixels.empty()) pixels = read = picture.ReadBack();
    const int width = picture.Width(), height = picture.Height();
    Jobs::For(H, RowsAtOnce, [&](int from, int to) {
        for (int j = from; j < to; ++j) {
            const int row = std::min(int((float(j) + 0.5f) * float(height) / float(H)), height - 1);
            // The picture's rows are stored bottom first, the scene's top first, so the row is
            // flipped.
            const Color32* source = pixels.data() + std::size_t(height - 1 - row) * std::size_t(width);
            for (int i = 0; i < W; ++i) {
                const Color32 c = source[std::min(int((float(i) + 0.5f) * float(width) / float(W)), width - 1)];
                L[std::size_t(i + j * W)] = Luminance(c) / 255;
            }
        }
    });
}

// Neighbours beyond the border are skipped, so the rim of the picture doesn't count as an edge by
// itself.
float TexelScene::StepAt(int x, int y) const {
    const auto at = std::size_t(x + y * W), row = std::size_t(W);
    const float here = L[at];
    float step = 0;
    if (x + 1 < W) step = std::max(step, std::abs(here - L[at + 1]));
    if (y + 1 < H) step = std::max(step, std::abs(here - L[at + row]));
    if (x > 0) step = std::max(step, std::abs(here - L[at - 1]));
    if (y > 0) step = std::max(step, std::abs(here - L[at - row]));
    return step;
}

int TexelScene::FieldRegion(int x, int y) const {
    // The sides are tested first and win over the top. With W = 640 the right side begins at 534
    // and the middle spans 230 to 409, while the rest falls into bands of 90 rows.
    if (x < 93) return 4;
    if (x >= W - 106) return 5;
    if (y < 46 && x >= W / 2 - 90 && x < W / 2 + 90) return 6;
    return std::min(y / 90, 3);
}

void TexelScene::FindLines(Kind kind, int header) {
    Jobs::For(H, RowsAtOnce, [&](int from, int to) {
        for (int j = from; j < to; ++j)
            for (int i = 0; i < W; ++i) {
                const auto at = std::size_t(i + j * W);
                if (kind == Kind::World) {
                    // Marks just the dark side of an edge, which keeps outlines thin: of 0.1
                    // beside 0.3, the first is a line and the second is not.
                    Mask[at] = L[at] < EdgeDark && StepAt(i, j) > EdgeStep;
                    Reg[at] = std::uint8_t(FieldRegion(i, j));
                } else {
                    Mask[at] = (j < header ? StepAt(i, j) : L[at]) > TreeLine;
                    Reg[at] = j >= header;
                }
            }
    });
    // Mask holds 0 or 1, so its sum is the count. Taken after the parallel pass, it needs no
    // shared counter.
    Lines = std::accumulate(Mask.begin(), Mask.end(), 0);
}

} // namespace Marrowvane
