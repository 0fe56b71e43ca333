/*
 * Finds the interface by comparing the finished frame with the rendered world, then notes which
 * piece owns each pixel. FindUi fills ui, EraseCompanion mends ui and cover, NumberPieces writes
 * ids from both ui and cutlery, and FillHoles uses ids to paint over the numbered pieces in ui.
 * Tighten and Unclaimed change no pixels and turn the result into boxes. The steps share these
 * buffers, so a change to what one writes reaches those after it.
 */
#include "ascension/ceremony/AscendLayers.h"

#include "engine/core/Jobs.h"

#include <unordered_map>

namespace Marrowvane {

namespace {

constexpr int RowsATime = 16, LeastDifference = 24;  // summed over red, green and blue: less is the world itself

// Rows are handed to Jobs in bunches, so work may write to nothing but its own row, or its own
// block of rows in NumberPieces.
template <class Work> void ForRows(int height, const Work& work) {
    Jobs::For(height, RowsATime, [&](int from, int to) { for (int y = from; y < to; ++y) work(y); });
}

bool In(AscendLayers::Boxes boxes, int x, int y) {
    for (const PixelBox& box : boxes)
        if (box.Contains(x, y)) return true;
    return false;
}

int Difference(Color32 a, Color32 b) { return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b); }

// The upper colour is already multiplied by its alpha, so only the lower one is weighted: 100 at
// alpha 128 over 200 gives 100 + 200 * 127 / 255 = 199.
Color32 Over(Color32 darkened, Color32 below) {
    const auto channel = [&](int above, int under) { return std::min(255, above + under * (255 - darkened.a) / 255); };
    return {channel(darkened.r, below.r), channel(darkened.g, below.g), channel(darkened.b, below.b)};
}

// Counts colours. Of equally frequent ones the first one counts more.
class Tally {
public:
    void Add(Color32 color) {
        // A new colour gets the index that its entry is about to take in counts; for a known one
        // try_emplace leaves the old index alone.
        const auto [found, isNew] = places.try_emplace(color.Packed(), counts.size());
        if (isNew) counts.push_back({color, 0});
        ++counts[found->second].count;
    }
    Color32 Most(int moreThan = 0) const {
        const auto most = std::ranges::max_element(counts, {}, &Entry::count);
        return most != counts.end() && most->count > moreThan ? most->color.WithAlpha(255) : Color32();
    }

private:
    struct Entry { Color32 color; int count; };
    std::unordered_map<std::uint32_t, std::size_t> places;
    std::vector<Entry> counts;
};

} // namespace

void AscendLayers::FindUi(Boxes shells) {
    ForRows(height, [&](int y) {
        const Color32 *seen = &cover[At(0, y)], *world = &field[InWorld(0, y / coarse)], *piece = &cutlery[InWorld(0, y / coarse)];
        Color32* found = &ui[At(0, y)];
        const int size = coarse;
        // One pixel of the world is compared with coarse pixels of the screen, so the width must
        // be a multiple of coarse. A difference of 8 in each channel makes 24 and counts as
        // interface. Where cutlery is half transparent, neither comparison would fit, and the
        // pixel counts as world.
        for (int x = 0; x < width; ++world, ++piece)
            for (const int end = x + size; x < end; ++x) {
                // Where cutlery lies below the interface, the frame shows neither of the two pictures of the world.
                const bool over = Difference(seen[x], *world) >= LeastDifference
                    && (piece->a == 0 || (piece->a == 255 && Difference(seen[x], *piece) >= LeastDifference));
                found[x] = over ? seen[x].WithAlpha(255) : Color32();
            }
        // Panels are taken whole, or pixels that happen to look like the world behind them would
        // become holes.
        for (const PixelBox& shell : shells)
            for (const std::size_t at : RowOf(shell, y)) ui[at] = cover[at].WithAlpha(255);
    });
}

// The hamster and its pot are drawn anew by the ceremony. Behind them the panel goes on as it does beside them.
void AscendLayers::EraseCompanion(Boxes drawn, Boxes shells) {
    if (drawn.empty()) return;
    ForRows(height, [&](int y) {
        if (std::ranges::none_of(drawn, [&](const PixelBox& box) { return y >= box.y && y < box.Bottom(); })) return;
        thread_local std::vector<char> gone;
        gone.assign(std::size_t(width), 0);
        for (const PixelBox& box : drawn) {
            const PixelBox row = box.Intersect({0, y, width, 1});
            for (int x = row.x; x < row.Right(); ++x) gone[std::size_t(x)] = 1;
        }
        // The last kept pixel to the left. If 40 to 59 are gone within a shell, they take the
        // colour of 39. In a gap that starts at the screen's edge it is still clear, and the world
        // shows.
        Color32 beside;
        for (int x = 0; x < width; ++x) {
            const std::size_t at = At(x, y);
            if (!gone[std::size_t(x)]) {
                beside = ui[at];
                continue;
            }
            ui[at] = In(shells, x, y) ? beside : Color32();
            const std::size_t below = InWorld(x / coarse, y / coarse);
            cover[at] = ui[at].a ? ui[at] : Over(cutlery[below], field[below]);
        }
    });
}

// Where pieces of cutlery overlap, the pixel belongs to the one whose middle is nearer.
void AscendLayers::NumberPieces(Boxes pieces, Boxes uiPieces) {
    struct Number { float distance; Color32 id; };
    ForRows(height / coarse, [&](int row) {
        std::vector<Number> nearest(std::size_t(width / coarse), {std::numeric_limits<float>::max(), {0, 0, 0}});
        const Color32* drawn = &cutlery[InWorld(0, row)];
        const int size = coarse, top = row * size;
        for (std::size_t n = 0; n < pieces.size(); ++n) {
            const PixelBox& piece = pieces[n];
            const PixelBox within = piece.Intersect({0, top, width, size});
            const float dy = float(top) - (float(piece.y) + float(piece.height) / 2), middle = float(piece.x) + float(piece.width) / 2;
            // Red is the low byte and green the high one: piece 300 becomes 44 and 1, and Tighten
            // reads 44 + 256 * 1.
            const Color32 id(int((n + 1) & 255), int((n + 1) >> 8), 0);
            for (int column = within.x / size; column * size < within.Right(); ++column) {
                if (drawn[column].a == 0) continue;
                const float dx = float(column * size) - middle, distance = dx * dx + dy * dy;
                // At equal distance the earlier piece keeps the pixel.
                if (Number& found = nearest[std::size_t(column)]; distance < found.distance) found = {distance, id};
            }
        }
        for (int y = top; y < top + size; ++y) {
            Color32* at = &ids[At(0, y)];
            const Color32* over = &ui[At(0, y)];
            for (const Number& found : nearest)
                for (const Color32* end = at + size; at < end;) *at++ = found.id.WithAlpha((over++)->a);
            for (std::size_t n = 0; n < uiPieces.size(); ++n)
                for (const std::size_t pixel : RowOf(uiPieces[n], y))
                    if (ui[pixel].a != 0) ids[pixel].b = std::uint8_t(n + 1);
        }
    });
}

void AscendLayers::FillHoles(Boxes uiPieces) {
    std::vector<Color32> fills;
    // All colours are sampled before the first hole is filled, or a piece's ring could pick up the
    // filling of its neighbour.
    for (const PixelBox& piece : uiPieces) fills.push_back(Around(piece));
    ForRows(height, [&](int y) {
        for (std::size_t n = 0; n < uiPieces.size(); ++n)
            for (const std::size_t at : RowOf(uiPieces[n], y))
                if (ids[at].b == n + 1) ui[at] = fills[n];
    });
}

void AscendLayers::Tighten(std::span<PixelBox> pieces, std::span<PixelBox> uiPieces) const {
    struct Edges { int left, top, right, bottom; };
    // Cutlery lies under its own number, the interface behind it: with 3 pieces of cutlery,
    // interface piece 2 is at 5. Entry 0 stays unused. The edges start inside out, so that the
    // first run sets them and an untouched entry yields an empty box.
    std::vector<Edges> edges(pieces.size() + uiPieces.size() + 1, {width, height, 0, 0});
    const auto include = [&](std::size_t piece, int from, int to, int y) {
        Edges& around = edges[piece];
        around = {std::min(around.left, from), std::min(around.top, y), std::max(around.right, to), std::max(around.bottom, y + 1)};
    };
    for (int y = 0; y < height; ++y)
        for (int from = 0, to; from < width; from = to) {
            const Color32 id = ids[At(from, y)];
            for (to = from + 1; to < width && ids[At(to, y)] == id;) ++to;
            if (const int piece = id.r + 256 * id.g) include(std::size_t(piece), from, to, y);
            // Not an else: cutlery below the interface has both numbers in one pixel and widens
            // both boxes.
            if (id.b) include(pieces.size() + id.b, from, to, y);
        }
    const auto boxOf = [&](const Edges& around) {
        return around.right > around.left ? PixelBox{around.left, around.top, around.right - around.left, around.bottom - around.top} : PixelBox{};
    };
    for (std::size_t n = 0; n < pieces.size(); ++n) pieces[n] = boxOf(edges[n + 1]);
    for (std::size_t n = 0; n < uiPieces.size(); ++n) uiPieces[n] = boxOf(edges[pieces.size() + n + 1]);
}

// One box for each field of a coarse grid, so that they stay small.
std::vector<PixelBox> AscendLayers::Unclaimed(Boxes shells) const {
    constexpr int columns = 8, rows = 6;
    std::vector<PixelBox> found;
    for (int i = 0; i < columns * rows; ++i) {
        // Multiplying before dividing leaves no gap between the fields: 1366 pixels split at 170
        // and 341, into widths of 170 and 171.
        const int x0 = width * (i % columns) / columns, x1 = width * (i % columns + 1) / columns;
        const int y0 = height * (i / columns) / rows, y1 = height * (i / columns + 1) / rows;
        int left = x1, top = y1, right = x0, bottom = y0;
        for (int y = y0; y < y1; ++y)
            for (int x = x0; x < x1; ++x) {
                if (ui[At(x, y)].a == 0 || ids[At(x, y)].b != 0 || In(shells, x, y)) continue;
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
        if (right > left) found.push_back({left, top, right - left, bottom - top});
    }
    return found;
}

// The colour of a ring around the piece; clear where no colour rules.
Color32 AscendLayers::Around(const PixelBox& piece) const {
    constexpr int gap = 3, leastCount = 3;
    Tally tally;
    const auto sample = [&](int x, int y) {
        if (Screen().Contains(x, y) && ui[At(x, y)].a != 0) tally.Add(ui[At(x, y)]);
    };
    // The ring lies 3 pixels outside and is sampled at every second pixel. A piece of 20 by 10 at
    // (100, 50) has it from 97 to 122 and from 47 to 62, at most 36 samples. A colour needs at
    // least 4 of them to rule.
    const int left = piece.x - gap, top = piece.y - gap, right = piece.Right() + gap - 1, bottom = piece.Bottom() + gap - 1;
    for (int x = left; x <= right; x += 2) {
        sample(x, top);
        sample(x, bottom);
    }
    for (int y = piece.y; y < piece.Bottom(); y += 2) {
        sample(left, y);
        sample(right, y);
    }
    return tally.Most(leastCount);
}

} // namespace Marrowvane
