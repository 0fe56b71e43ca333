#pragma once
#include "engine/picture/Mesh.h"
#include "Engine.h"
#include "title/art/TitleLayout.h"
#include "title/waves/TitlePixels.h"

#include <array>
#include <vector>

namespace Marrowvane {

// What is seen of the title's sea. Its bands lie over each other and over the sky, but most of their fruit is opaque: only what
// shows is painted. The sea is cut into strips of a few rows, and those into stretches, in pixels of the title.
class TitleSeaView {
public:
    struct Stretch { float from, to; };
    using Line = std::vector<Stretch>;  // from left to right, with room between them

    static constexpr int StripRows = 4, Strips = TitleLayout::ReferenceHeight / 2 / StripRows;  // no wave gets above the middle
    template <class T> using OfStrips = std::array<T, Strips>;

    // Where a band's picture shows anything, and where it hides everything behind it.
    struct Band {
        int width = 0;
        OfStrips<Line> shown, solid;
        static Band Of(const TitlePixels& tile);
    };

    // From the front to the back: everything between two edges is open at first, and each band leaves less of it.
    void Begin(float left, float right);
    // Answers where the band is seen that has drifted so far.
    const OfStrips<Line>& Add(const Band& band, float drift);
    const OfStrips<Line>& Open() const { return open; }

    // Adds those stretches to a mesh of a unit square that covers so many pixels of the title. Whole: with all of the pixels that
    // they cover in part.
    static void Fill(Mesh& mesh, const OfStrips<Line>& lines, Vec2 size, bool whole = false);

private:
    OfStrips<Line> open, seen;
    Line left;
};

} // namespace Marrowvane
