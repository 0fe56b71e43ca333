#include "ascension/ceremony/AscendLayers.h"

#include "engine/core/Jobs.h"

#include <unordered_map>

namespace Marrowvane {

namespace {

constexpr int RowsATime = 16, LeastDifference = 24;  // summed over red, green and blue: less is the world itself

template <class Work> void ForRows(int height, const Work& work) {
    Jobs::For(height, RowsATime, [&](int from, int to) { for (int y = from; y < to; ++y) work(y); });
}

bool In(AscendLayers::Boxes boxes, int x, int y) {
    for (const PixelBox& box : boxes)
        if (box.Contains(x, y)) return true;
    return false;
}

int Difference(Color32 a, Color32 b) { return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b); }

Color32 Over(Color32 darkened, Color32 below) {
    const auto channel = [&](int above, int under) { return std::min(255, above + under * (255 - darkened.a) / 255); };
    return {channel(darkened.r, below.r), channel(darkened.g, below.g), channel(darkened.b, below.b)};
}

// Counts colours. Of equally frequent ones the first one counts more.
class Tally {
public:
    void Add(Color32 color) {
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
    const auto differs = [&](std::size_t at, Color32 from) { return Difference(cover[at], from) >= LeastDifference; };
    // Where cutlery lies below the interface, the frame shows neither of the two pictures of the world.
    const auto overWorld = [&](std::size_t at) {
        return differs(at, field[at]) && (cutlery[at].a == 0 || (cutlery[at].a == 255 && differs(at, cutlery[at])));
    };
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const std::size_t at = At(x, y);
            const bool over = In(shells, x, y) || overWorld(at);
            ui[at] = over ? cover[at].WithAlpha(255) : Color32();
        }
    });
}

// The hamster and its pot are drawn anew by the ceremony. Behind them the panel goes on as it does beside them.
void AscendLayers::EraseCompanion(Boxes drawn, Boxes shells) {
    if (drawn.empty()) return;
    ForRows(height, [&](int y) {
        thread_local std::vector<char> gone;
        gone.assign(std::size_t(width), 0);
        for (const PixelBox& box : drawn) {
            const PixelBox row = box.Intersect({0, y, width, 1});
            for (int x = row.x; x < row.Right(); ++x) gone[std::size_t(x)] = 1;
        }
        Color32 beside;
        for (int x = 0; x < width; ++x) {
            const std::size_t at = At(x, y);
            if (!gone[std::size_t(x)]) {
                beside = ui[at];
                continue;
            }
            ui[at] = In(shells, x, y) ? beside : Color32();
            cover[at] = ui[at].a ? ui[at] : Over(cutlery[at], field[at]);
        }
    });
}

// Where pieces of cutlery overlap, the pixel belongs to the one whose middle is nearer.
void AscendLayers::NumberPieces(Boxes pieces, Boxes uiPieces) {
    ForRows(height, [&](int y) {
        thread_local std::vector<float> nearest;
        nearest.assign(std::size_t(width), std::numeric_limits<float>::max());
        std::fill_n(&ids[At(0, y)], width, Color32(0, 0, 0));
        for (std::size_t n = 0; n < pieces.size(); ++n) {
            const PixelBox& piece = pieces[n];
            const PixelBox row = piece.Intersect({0, y, width, 1});
            const float dy = float(y) - (float(piece.y) + float(piece.height) / 2), middle = float(piece.x) + float(piece.width) / 2;
            for (int x = row.x; x < row.Right(); ++x) {
                const std::size_t at = At(x, y);
                const float dx = float(x) - middle, distance = dx * dx + dy * dy;
                if (cutlery[at].a == 0 || distance >= nearest[std::size_t(x)]) continue;
                nearest[std::size_t(x)] = distance;
                ids[at].r = std::uint8_t((n + 1) & 255);
                ids[at].g = std::uint8_t((n + 1) >> 8);
            }
        }
        for (std::size_t n = 0; n < uiPieces.size(); ++n) {
            const PixelBox row = uiPieces[n].Intersect({0, y, width, 1});
            for (int x = row.x; x < row.Right(); ++x)
                if (const std::size_t at = At(x, y); ui[at].a != 0) ids[at].b = std::uint8_t(n + 1);
        }
    });
}

void AscendLayers::FillHoles(Boxes uiPieces) {
    std::vector<Color32> fills;
    for (const PixelBox& piece : uiPieces) fills.push_back(Around(piece));
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const std::size_t at = At(x, y), id = ids[at].b;
            shell[at] = id >= 1 && id <= uiPieces.size() && uiPieces[id - 1].Contains(x, y) ? fills[id - 1] : ui[at];
        }
    });
}

void AscendLayers::Tighten(std::span<PixelBox> pieces, std::span<PixelBox> uiPieces) const {
    struct Edges { int left, top, right, bottom; };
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
