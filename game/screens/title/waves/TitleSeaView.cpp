/*
 * Works out which parts of each band can still be seen and turns them into quads. Band::Of scans a
 * tile once; then Begin opens the whole view, and each Add, called from the front band to the
 * back, answers what shows through the open stretches and takes the band's solid ones out of them.
 * What stays open after the last band is for whatever lies behind. Add answers with a shared
 * buffer that the next Add overwrites.
 */
#include "title/waves/TitleSeaView.h"

namespace Marrowvane {
namespace {

using Line = TitleSeaView::Line;

constexpr float Hair = 0.01f;  // by which neighbours overlap, so that rounding never opens a gap between them

// Where a column is so, with gaps up to a length closed and shorter stretches left out.
template <class Is> Line Find(int width, int closed, int shortest, const Is& is) {
    Line found;
    for (int from = 0, to; from < width; from = to) {
        for (to = from + 1; to < width && is(to) == is(from);) ++to;
        if (!is(from)) continue;
        // With closed = 12, runs 0 to 10 and 20 to 30 become one from 0 to 30. This comes before
        // the short ones are dropped, so joined runs count with their full length.
        if (!found.empty() && float(from) - found.back().to <= float(closed)) found.back().to = float(to);
        else found.push_back({float(from), float(to)});
    }
    std::erase_if(found, [&](const TitleSeaView::Stretch& one) { return one.to - one.from < float(shortest); });
    return found;
}

// Calls for each stretch of a band that repeats sideways, from left to right.
template <class Act> void Repeat(const Line& line, int width, float drift, float left, float right, const Act& act) {
    const float period = float(width);
    // Starts with the copy that holds the left edge, whatever the drift: width 100, drift 30 and
    // left -50 give -70.
    for (float start = drift + std::floor((left - drift) / period) * period; start < right; start += period)
        for (const auto& [from, to] : line)
            if (start + to > left && start + from < right) act(start + from, start + to);
}

} // namespace

TitleSeaView::Band TitleSeaView::Band::Of(const TitlePixels& tile) {
    // Gaps may be closed only in what is shown, where it merely paints some clear pixels. A gap
    // closed in what is solid would hide fruit behind it, so there short stretches are left out
    // instead.
    constexpr int closed = 12, shortest = 6;  // more stretches cost more than they save
    Band band{.width = tile.W};
    for (int strip = 0; strip < Strips; ++strip) {
        // Strips are counted up from the tile's last row, so the last strip ends there. The tile
        // needs at least Strips * StripRows rows.
        const int top = tile.H - (Strips - strip) * StripRows;
        std::vector<char> any(std::size_t(tile.W), 0), all(std::size_t(tile.W), 1);
        for (int row = top; row < top + StripRows; ++row)
            for (int column = 0; column < tile.W; ++column) {
                any[std::size_t(column)] |= tile.At(column, row).a > 0;
                all[std::size_t(column)] &= tile.At(column, row).a == 255;
            }
        band.shown[std::size_t(strip)] = Find(tile.W, closed, 0, [&](int column) { return any[std::size_t(column)] != 0; });
        band.solid[std::size_t(strip)] = Find(tile.W, 0, shortest, [&](int column) { return all[std::size_t(column)] != 0; });
    }
    return band;
}

void TitleSeaView::Begin(float from, float to) {
    for (Line& line : open) line.assign(1, {from, to});
}

const TitleSeaView::OfStrips<Line>& TitleSeaView::Add(const Band& band, float drift) {
    for (std::size_t strip = 0; strip < Strips; ++strip) {
        Line &before = open[strip], &shows = seen[strip];
        shows.clear();
        if (before.empty()) continue;
        const float first = before.front().from, last = before.back().to;
        auto at = before.begin();
        Repeat(band.shown[strip], band.width, drift, first, last, [&](float from, float to) {
            while (at != before.end() && at->to <= from) ++at;
            // Looks ahead with its own iterator, because a long open stretch can also meet the
            // next shown one.
            for (auto one = at; one != before.end() && one->from < to; ++one) shows.push_back({std::max(from - Hair, one->from), std::min(to + Hair, one->to)});
        });
        left.clear();
        at = before.begin();
        Repeat(band.solid[strip], band.width, drift, first, last, [&](float from, float to) {
            from += Hair;
            to -= Hair;
            // Open 0 to 100 with solid 30 to 50 leaves 0 to 30.01 and 49.99 to 100. The right part
            // stays at the iterator, as the next solid stretch may cut it again.
            for (; at != before.end() && at->from < to; ++at) {
                if (at->from < from) left.push_back({at->from, std::min(at->to, from)});
                if (at->to <= to) continue;
                at->from = std::max(at->from, to);
                break;
            }
        });
        left.insert(left.end(), at, before.end());
        before.swap(left);
    }
    return seen;
}

void TitleSeaView::Fill(Mesh& mesh, const OfStrips<Line>& lines, Vec2 size, bool whole) {
    constexpr float middle = TitleLayout::ReferenceWidth / 2;
    for (std::size_t strip = 0; strip < Strips; ++strip)
        for (auto [from, to] : lines[strip]) {
            if (whole) {
                from = std::floor(from);
                to = std::ceil(to);
            }
            const float bottom = -float((int(strip) + 1) * StripRows) - Hair, top = Hair - float(int(strip) * StripRows);
            // The square's centre is the middle of the picture, so adding a half turns a position
            // into its texture coordinate.
            const Rect place = Rect::FromEdges((from - middle) / size.x, bottom / size.y, (to - middle) / size.x, top / size.y);
            mesh.AddQuad(place, {place.x + 0.5f, place.y + 0.5f, place.width, place.height}, {255, 255, 255});
        }
}

} // namespace Marrowvane
