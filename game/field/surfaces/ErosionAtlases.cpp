/*
 * Draws two families of greyscale strips, holes and cracks, whose variants lie side by side as
 * square tiles, and turns such a strip into a one-channel texture. A table gives each surface
 * style one kind from either family, and those names choose the branch that does the drawing. A
 * hole is evaluated texel by texel from a formula or a polygon, while a crack is a set of strokes
 * laid into a buffer of floats that becomes bytes at the end. Each tile seeds its own generator,
 * so equal arguments give equal bytes, but only while the random numbers are drawn in the same
 * order.
 */
#include "surfaces/ErosionAtlases.h"

#include "engine/picture/Texture.h"
#include "kit/Mulberry.h"

namespace Marrowvane {
namespace {

// The first name is a kind for TearPixels, the second one for CrackPixels. A name that neither
// knows leaves its tile at 0.
constexpr ErosionAtlases::Break RawBreak{"tear", "branch", {0.05f, 0.8f}, {0.22f, 1.8f}};
struct BreakRow {
    SurfaceStyle style;
    ErosionAtlases::Break is;
};
using enum SurfaceStyle;
constexpr BreakRow Breaks[] = {
    {Raw, RawBreak},
    {Tanghulu, {"chip", "plate", {0.3f, 0.9f}, {0.3f, 1.7f}}},
    {Frozen, {"chip", "ice", {0.3f, 0.9f}, {0.3f, 1.8f}}},
    {Glass, {"chip", "web", {0.4f, 1}, {0.35f, 1.8f}}},
    {Wax, {"chip", "plate", {0.35f, 0.95f}, {0.3f, 1.6f}}},
    {Gilded, {"peel", "scratch", {0.15f, 0.8f}, {0.25f, 1.4f}}},
    {Pixel, RawBreak},
    {Stone, {"chisel", "stone", {0.1f, 0.85f}, {0.25f, 1.6f}}},
    {Food, RawBreak},
    {Crystal, {"chip", "facet", {0.35f, 1}, {0.3f, 1.7f}}},
    {Cosmic, {"soft", "light", {0.15f, 0.85f}, {0.25f, 1.7f}}},
    {Jelly, {"scoop", "crease", {0, 0.08f}, {0.2f, 1}}},
    {Nacre, {"chip", "plate", {0.2f, 0.8f}, {0.2f, 1.2f}}},
    {Soda, {"scoop", "crease", {0, 0.05f}, {0.2f, 0.8f}}},
    {Stained, {"chip", "web", {0.3f, 0.95f}, {0.3f, 1.5f}}},
    {Lava, {"chip", "branch", {0.25f, 0.9f}, {0.3f, 1.7f}}},
    {Popit, {"tear", "crease", {0, 0}, {0.2f, 0.8f}}},
    {Knit, {"tear", "ladder", {0.1f, 0.85f}, {0.35f, 0.9f}}},
    {Crepe, {"scoop", "crease", {0, 0}, {0.2f, 0.8f}}},
};
static_assert(Enum::InOrder(Breaks, &BreakRow::style), "a surface without its row, or in another's place");

// The signed way from one angle to another, in radians.
double Turn(double from, double to) { return std::atan2(std::sin(to - from), std::cos(to - from)); }

// Rounds to the nearest step, so 0.5 becomes 127.5 and then 128. The clamp comes first because a
// value outside a byte's range must not reach the cast.
std::uint8_t ToByte(double coverage) { return std::uint8_t(RoundHalfAway(Clamp01(coverage) * 255)); }

// The kit's generator, to the last bit.
class Chance {
public:
    explicit Chance(std::uint32_t seed) : words(seed) {}
    // Dividing by 2^32 maps a 32-bit word to 0 or more but below 1. Below relies on that: 0.999 *
    // 3 is cut to 2, so count itself is not reached.
    double operator()() { return words.NextWord() / 4294967296.0; }
    int Below(int count) { return int((*this)() * count); }
private:
    Mulberry words;
};

// Only PolygonAround fills in the angle, for ValueTowards to read. Strokes use x and y alone.
struct Point { double x, y, angle = 0; };

} // namespace

// The style is the index itself, which works because the assertion above keeps the rows in the
// order of the enum. A number outside it gets the raw break.
const ErosionAtlases::Break& ErosionAtlases::Of(int style) { return style >= 0 && style < SurfaceStyleCount ? Breaks[style].is : RawBreak; }

// --- Torn holes ---

namespace {

struct Shape {
    std::vector<Point> points;
    double value;
    // Either empty or as long as points, since ValueTowards uses a corner's index here.
    std::vector<double> facets;  // a factor for the wedge behind each corner

    // Counts the edges crossed on the way to the right; an odd number means inside. In a square
    // from 0 to 1, the point (0.5, 0.5) crosses only the edge at x = 1. The comparison of the two
    // heights also rules out level edges, which would divide by zero.
    bool Contains(double x, double y) const {
        bool inside = false;
        for (std::size_t i = 0, j = points.size() - 1; i < points.size(); j = i++) {
            const Point &a = points[i], &b = points[j];
            if ((y < b.y) != (y < a.y) && x < a.x + (y - a.y) * (b.x - a.x) / (b.y - a.y)) inside = !inside;
        }
        return inside;
    }
    // Finds the last corner passed before this angle. With corners at 0, 1.5, 3 and 4.5 and an
    // angle of 2, the turns are 2, 0.5, -1 and -2.5, so the second corner's factor counts. Angles
    // are seen from the tile's centre, so this suits a polygon that lies around it.
    double ValueTowards(double angle) const {
        if (facets.empty()) return value;
        std::size_t nearest = 0;
        double least = 100;
        for (std::size_t i = 0; i < points.size(); ++i) {
            const double turn = Turn(points[i].angle, angle);
            if (turn >= 0 && turn < least) {
                least = turn;
                nearest = i;
            }
        }
        return value * facets[nearest];
    }
};

// Spaces the corners evenly from a random start, then shifts each by up to half the jitter. The
// jitter has to stay below the spacing or the outline could cross itself: the chisel's 0.7 is less
// than 2 * pi / 6 = 1.05 for six corners.
std::vector<Point> PolygonAround(Chance& chance, int corners, double nearest, double farthest, double jitter, double cx, double cy) {
    std::vector<Point> points;
    const double start = chance();
    for (int i = 0; i < corners; ++i) {
        // Two draws get two named values because C++ leaves the order of evaluation within most
        // expressions open, and swapped draws would give another shape. The same holds wherever
        // draws are named below.
        const double a = chance(), b = chance();
        const double angle = start * 2 * M_PI + i * 2 * M_PI / corners + (a - 0.5) * jitter;
        const double radius = nearest + (farthest - nearest) * b;
        points.push_back({cx + std::cos(angle) * radius, cy + std::sin(angle) * radius, angle});
    }
    return points;
}

// A body of five to seven corners, and one or two small splinters centred 0.74 from the middle.
// Where they overlap the body shows, as Coverage takes the greater value.
std::vector<Shape> ChipShapes(Chance& chance) {
    const int corners = chance.Below(3) + 5;
    std::vector<Shape> shapes{{PolygonAround(chance, corners, 0.58, 0.8, 0.45, 0, 0), 1, {}}};
    const int splinters = chance() < 0.6 ? 2 : 1;
    for (int i = 0; i < splinters; ++i) {
        const double angle = chance() * 2 * M_PI;
        shapes.push_back({PolygonAround(chance, 4, 0.12, 0.2, 0.6, std::cos(angle) * 0.74, std::sin(angle) * 0.74), 0.9, {}});
    }
    return shapes;
}

// One polygon of four to six corners, whose wedges each get a factor from 0.7 to 1, so that it
// looks cut in planes. The factors are drawn after the whole outline.
std::vector<Shape> ChiselShapes(Chance& chance) {
    const int corners = chance.Below(3) + 4;
    Shape shape{PolygonAround(chance, corners, 0.5, 0.84, 0.7, 0, 0), 1, {}};
    for (int i = 0; i < corners; ++i) shape.facets.push_back(chance() * 0.3 + 0.7);
    return {std::move(shape)};
}

// The outlines of the hand-made tear: how strongly it waves at each frequency, and four sets of phases.
constexpr double TearFrequencies[4] = {3, 5, 8, 13}, TearAmplitudes[4] = {0.5, 0.35, 0.05, 0};
// One row per variant, taken modulo four, so a fifth tear repeats the outline of the first.
constexpr double TearPhases[4][4] = {{0.7, 2.1, 4.4, 1.3}, {3.9, 0.4, 2.8, 5.1}, {1.6, 4.7, 0.9, 3.3}, {5.2, 3.0, 5.8, 0.2}};

struct Hole {
    std::string_view kind;
    int variant;
    std::vector<Shape> shapes;
    double phases[4], notches[2];

    // Takes x and y from -1 to 1 around the tile's centre. The first four kinds compare the
    // distance with an edge that depends on the angle; the others look into their polygons, which
    // have no soft rim.
    double Coverage(double x, double y) const {
        const double angle = std::atan2(y, x), far = std::sqrt(x * x + y * y);
        if (kind == "tear") {
            double wave = 0;
            // The frequencies are whole numbers so that the outline closes where atan2 jumps from
            // pi to -pi. The waves in the other kinds keep to this too.
            for (int i = 0; i < 4; ++i) wave += TearAmplitudes[i] * std::sin(angle * TearFrequencies[i] + TearPhases[variant % 4][i]);
            const double edge = 0.72 + 0.154 * wave;
            return 1 - SmoothBetween(0, 1, Clamp01((far - (edge - 0.07)) / 0.07));
        }
        if (kind == "scoop") {
            const double edge = 0.7 + 0.05 * std::sin(2 * angle + phases[0]) + 0.035 * std::sin(3 * angle + phases[1]);
            return 1 - SmoothBetween(edge - 0.05, edge, far);
        }
        if (kind == "peel") {
            double edge = 0.64 + 0.1 * std::sin(5 * angle + phases[0]) + 0.06 * std::sin(9 * angle + phases[1]) + 0.045 * std::sin(17 * angle + phases[2]);
            // Each notch pushes the edge out by 0.2 in its own direction, and by only 0.2 / e =
            // 0.07 at 0.09 radians beside it. Turn takes the short way round, so a notch near pi
            // is whole on both sides.
            for (double notch : notches) edge += 0.2 * std::exp(-std::pow(Turn(notch, angle) / 0.09, 2));
            return 1 - SmoothBetween(edge - 0.04, edge, far);
        }
        if (kind == "soft") {
            const double edge = 0.78 + 0.05 * std::sin(3 * angle + phases[0]);
            return 1 - SmoothBetween(0.35 * edge, edge, far);
        }
        double most = 0;
        for (const Shape& shape : shapes)
            if (shape.Contains(x, y)) most = std::max(most, shape.ValueTowards(angle));
        return most;
    }
};

} // namespace

std::vector<std::uint8_t> ErosionAtlases::TearPixels(std::string_view kind, int size, int variants) {
    std::vector<std::uint8_t> pixels(std::size_t(size) * std::size_t(size) * std::size_t(variants));
    // With size 64 the centre is 31.5, so columns 0 and 63 land exactly on -1 and 1. The size must
    // be at least 2, as the centre is also the divisor.
    const double centre = (size - 1) / 2.0;
    for (int variant = 0; variant < variants; ++variant) {
        // Only the length of the name enters the seed: variant 2 of a four-letter kind gets 4 *
        // 1013 + 2 * 29 + 77 = 4187. A new name of another length therefore changes the shapes.
        Chance chance(std::uint32_t(kind.size()) * 1013 + std::uint32_t(variant) * 29 + 77);
        Hole hole{kind, variant, {}, {}, {}};
        if (kind == "chip") hole.shapes = ChipShapes(chance);
        if (kind == "chisel") hole.shapes = ChiselShapes(chance);
        for (double& phase : hole.phases) phase = chance() * 6.28;
        for (double& notch : hole.notches) notch = chance() * 6.28;
        for (int row = 0; row < size; ++row)
            for (int column = 0; column < size; ++column)
                pixels[std::size_t(row * size * variants + variant * size + column)] =
                    ToByte(hole.Coverage((column - centre) / centre, (row - centre) / centre));
    }
    return pixels;
}

// --- Cracks ---

namespace {

// How a crack wanders.
struct Wander {
    std::string_view kind;
    double wiggle, bigTurn, bigAmount;            // turns: the usual one; chance and size of a big one
    // Thickness is in texels and runs evenly from start to end. The fade grows with the square of
    // the way: 0.6 leaves 1 - 0.6 * 0.25 = 0.85 of the strength at half the length.
    double thickStart, thickEnd, fade;
    // The chance of a side branch at each step, its least angle and what may be added to it in
    // radians, and its length as a share of its parent's.
    double branch, branchAngle, branchSpread, branchLength;
};
constexpr Wander Wanders[] = {
    {"branch", 0.35, 0.15, 1.4, 1.25, 0.6, 0.75, 0.05, 0.6, 0.7, 0.45},
    {"web", 0.07, 0.03, 0.35, 1.15, 0.55, 0.55, 0, 0.6, 0.5, 0.3},
    {"plate", 0.14, 0.05, 0.6, 1.2, 0.7, 0.5, 0.03, 0.8, 0.5, 0.35},
    {"ice", 0.03, 0.06, 1.1, 1.0, 0.5, 0.6, 0.09, 0.5, 0.5, 0.22},
    {"stone", 0.45, 0.2, 1.2, 2.0, 1.0, 0.6, 0.07, 0.5, 0.6, 0.4},
    {"light", 0.2, 0.1, 1.0, 1.4, 0.8, 0.7, 0.06, 0.6, 0.6, 0.45},
};

// One tile of the strip, and the strokes in it.
class CrackTile {
public:
    // Coordinates are those of the whole strip: with size 64 and four variants, variant 2 has
    // width 256, left 128 and its centre at (159.5, 31.5).
    CrackTile(std::vector<float>& values, std::string_view kind, int size, int variants, int variant)
        : values(values), size(size), width(size * variants), left(variant * size), centre{left + (size - 1) / 2.0, (size - 1) / 2.0},
          chance(std::uint32_t(variant) * 17 + std::uint32_t(kind.size()) * 131 + 1000) {
        for (const Wander& each : Wanders)
            if (each.kind == kind) wander = &each;
    }

    void Draw(std::string_view kind) {
        if (kind == "branch" || kind == "stone" || kind == "light") Branches(kind);
        else if (kind == "web") Web();
        else if (kind == "plate") Plate();
        else if (kind == "ice") Ice();
        else if (kind == "facet") Facets();
        else if (kind == "scratch") Scratches();
        else if (kind == "ladder") Stroke({centre.x, centre.y + 0.04 * size}, {centre.x, centre.y - (chance() * 0.18 + 0.26) * size}, 0.9, 0.09 * size);
        else if (kind == "crease") Creases();
    }

private:
    std::vector<float>& values;
    // left must stay declared before centre, which is computed from it; members are initialised in
    // the order of declaration.
    int size, width, left;
    Point centre;
    Chance chance;
    // Read only by Crack. Kinds without a row in Wanders keep the first one, but they draw plain
    // strokes and do not use it.
    const Wander* wander = &Wanders[0];

    static Point Away(Point from, double angle, double by) { return {from.x + std::cos(angle) * by, from.y + std::sin(angle) * by}; }

    // Strokes never add up, and none leaves its tile.
    void Stroke(Point from, Point to, double value, double thickness) {
        // The box is cut to this tile because the neighbouring variants share the buffer, and a
        // long crack would otherwise run into the next one.
        const int x0 = std::max(left, FloorToInt(std::min(from.x, to.x) - thickness)),
            x1 = std::min(left + size - 1, CeilToInt(std::max(from.x, to.x) + thickness));
        const int y0 = std::max(0, FloorToInt(std::min(from.y, to.y) - thickness)), y1 = std::min(size - 1, CeilToInt(std::max(from.y, to.y) + thickness));
        // This is the squared length. Its lower limit avoids a division by zero when both ends
        // coincide, which then draws a dot.
        const double dx = to.x - from.x, dy = to.y - from.y, length = std::max(0.0001, dx * dx + dy * dy);
        for (int y = y0; y <= y1; ++y)
            for (int x = x0; x <= x1; ++x) {
                // The nearest place on the stroke, held between its ends, which makes the ends
                // round.
                const double t = Clamp01(((x - from.x) * dx + (y - from.y) * dy) / length);
                const double far = std::hypot(x - (from.x + t * dx), y - (from.y + t * dy));
                // A stroke of thickness 1 is full up to 0.375 from its line, (1 - 0.375) * 1.6 =
                // 1, and gone at a distance of 1.
                const double coverage = (thickness * 0.5 + 0.5 - far) * 1.6;
                if (coverage <= 0) continue;
                float& texel = values[std::size_t(y * width + x)];
                texel = std::max(texel, float(std::min(coverage, 1.0) * value));
            }
    }

    // Walks on in steps of two texels, with side branches.
    void Crack(Point at, double angle, double length, double strength, int branchesLeft) {
        if (length <= 0) return;
        // A length of 19.2 takes ten steps and ends at 20, so a crack may overshoot by less than
        // one step.
        for (double walked = 0; walked < length;) {
            const double kind = chance(), turn = chance();
            angle += (turn - 0.5) * (kind < wander->bigTurn ? wander->bigAmount : wander->wiggle);
            const Point next = Away(at, angle, 2);
            const double f = walked / length;
            Stroke(at, next, strength * (1 - wander->fade * f * f), wander->thickStart + (wander->thickEnd - wander->thickStart) * f);
            walked += 2;
            // The order of these conditions matters: a number is drawn only when a branch is still
            // allowed and 0.3 of the way is done. Moving the draw forward would change the rest of
            // the tile.
            if (branchesLeft >= 1 && walked > 0.3 * length && chance() < wander->branch) {
                const double side = chance(), spread = chance();
                const double off = wander->branchAngle + spread * wander->branchSpread;
                // The branch uses up numbers from the same generator before its parent walks on.
                // The falling branchesLeft ends the recursion.
                Crack(next, angle + (side < 0.5 ? -off : off), wander->branchLength * length, strength * (1 - wander->fade * f * f) * 0.8, branchesLeft - 1);
            }
            at = next;
        }
    }

    void Branches(std::string_view kind) {
        // The "light" kind has a fixed count and draws no number for it.
        const int count = kind == "light" ? 3 : chance() < 0.4 ? 3 : 2;
        const double start = chance();
        for (int i = 0; i < count; ++i) {
            const double a = chance(), b = chance();
            Crack(centre, start * 2 * M_PI + i * 2 * M_PI / count + (a - 0.5) * 1.4, (kind == "stone" ? b * 0.14 + 0.28 : b * 0.18 + 0.3) * size, 1, 1);
        }
    }

    // Returns the angles at which the spokes set out, for the rings to hang on. The cracks wander
    // afterwards, so a ring meets them only roughly.
    std::vector<double> Spokes(int count, double jitter, double spread, double length, int branches) {
        std::vector<double> angles;
        const double start = chance();
        for (int i = 0; i < count; ++i) {
            angles.push_back(start * 2 * M_PI + i * 2 * M_PI / count + (chance() - 0.5) * jitter);
            Crack(centre, angles.back(), (chance() * spread + length) * size, 1, branches);
        }
        return angles;
    }

    void Web() {
        const int count = chance.Below(3) + 5;
        const std::vector<double> angles = Spokes(count, 0.55, 0.13, 0.34, 0);
        const double ring = (chance() * 0.04 + 0.12) * size;
        for (int i = 0; i < count; ++i) {
            // About one gap in four gets a thread, and the two numbers for its ends are drawn only
            // then.
            if (chance() < 0.75) continue;
            const double a = chance(), b = chance();
            const Point from = Away(centre, angles[std::size_t(i)], ring * (a * 0.2 + 0.9)),
                to = Away(centre, angles[std::size_t((i + 1) % count)], ring * (b * 0.2 + 0.9));
            // Pulls the middle of the thread 7% towards the centre, so that it sags inwards.
            const Point middle{centre.x + 0.93 * (from.x + to.x - 2 * centre.x) / 2, centre.y + 0.93 * (from.y + to.y - 2 * centre.y) / 2};
            Stroke(from, middle, 0.75, 0.8);
            Stroke(middle, to, 0.75, 0.8);
        }
    }

    void Plate() {
        const int count = chance() < 0.5 ? 4 : 3;
        const std::vector<double> angles = Spokes(count, 0.7, 0.1, 0.36, 1);
        const double ring = (chance() * 0.05 + 0.18) * size;
        for (int i = 0; i < count; ++i) {
            const double a = angles[std::size_t(i)], b = angles[std::size_t((i + 1) % count)];
            // The last pair joins the last spoke to the first, whose angle is smaller, so a full
            // turn is added. For 4.71 and 0 the middle is then 5.5; without it, it would be 2.36,
            // on the opposite side.
            const Point middle = Away(centre, (a + b + (b < a ? 2 * M_PI : 0)) / 2, 1.12 * ring);
            Stroke(Away(centre, a, ring), middle, 0.85, 0.95);
            Stroke(middle, Away(centre, b, ring), 0.85, 0.95);
        }
    }

    // Two to four long cracks that hardly bend, whose side branches may branch once more.
    void Ice() {
        const int count = chance.Below(3) + 2;
        const double start = chance();
        for (int i = 0; i < count; ++i) {
            const double a = chance(), b = chance();
            Crack(centre, start * 2 * M_PI + i * 2 * M_PI / count + (a - 0.5), (b * 0.09 + 0.4) * size, 1, 2);
        }
    }

    // Directions differ from start by multiples of 60 degrees, which gives the look of a crystal.
    // Three chains of two or three strokes fade outwards by 0.18 a stroke, around a hexagon that
    // lacks two opposite edges: a gap of 4 leaves out 4 and 1.
    void Facets() {
        const double start = chance() * M_PI / 3;
        for (int chain = 0; chain < 3; ++chain) {
            const double a = chance(), b = chance();
            double angle = start + std::floor(a * 6) * M_PI / 3;
            Point at = centre;
            for (int i = 0, count = int(b * 2) + 2; i < count; ++i) {
                const Point next = Away(at, angle, (chance() * 0.11 + 0.1) * size);
                Stroke(at, next, 1 - 0.18 * i, 1);
                angle += chance() < 0.5 ? -M_PI / 3 : M_PI / 3;
                at = next;
            }
        }
        const double a = chance();
        const int gap = chance.Below(6);
        const double ring = (a * 0.03 + 0.1) * size;
        for (int edge = 0; edge < 6; ++edge)
            if (edge != gap && edge != (gap + 3) % 6)
                Stroke(Away(centre, start + edge * M_PI / 3, ring), Away(centre, start + (edge + 1) * M_PI / 3, ring), 0.8, 0.9);
    }

    void Scratches() {
        for (int i = 0, count = chance.Below(3) + 2; i < count; ++i) {
            const double a = chance(), b = chance(), c = chance();
            // Half a turn covers every direction of a line. off moves it sideways, by up to 0.08
            // of the tile.
            const double x = std::cos(a * M_PI), y = std::sin(a * M_PI), off = (b - 0.5) * size * 0.16, half = (c * 0.16 + 0.12) * size;
            const Point middle{centre.x - off * y, centre.y + off * x};
            Stroke({middle.x - half * x, middle.y - half * y}, {middle.x + half * x, middle.y + half * y}, 0.9, 0.9);
        }
    }

    void Creases() {
        for (int i = 0, count = chance() < 0.5 ? 2 : 1; i < count; ++i) {
            const double a = chance(), b = chance(), c = chance(), d = chance(), e = chance();
            const double radius = (a * 0.14 + 0.16) * size, start = b * 2 * M_PI, sweep = c * 0.7 + 0.6;
            const Point middle{centre.x + (d - 0.5) * size * 0.2, centre.y + (e - 0.5) * size * 0.2};
            Point at = Away(middle, start, radius);
            for (int step = 1; step <= 12; ++step) {
                const Point next = Away(middle, start + sweep * step / 12, radius);
                // Strongest in the middle of the arc: 0.75 at step 6, 0.375 at step 12.
                Stroke(at, next, (1 - std::abs(step / 12.0 - 0.5)) * 0.75, 1.1);
                at = next;
            }
        }
    }
};

} // namespace

// The tiles write into one buffer by reference, so it has its full size before the first is drawn.
// Overlaps are settled in floats, and rounding happens once.
std::vector<std::uint8_t> ErosionAtlases::CrackPixels(std::string_view kind, int size, int variants) {
    std::vector<float> values(std::size_t(size) * std::size_t(size) * std::size_t(variants));
    for (int variant = 0; variant < variants; ++variant) CrackTile(values, kind, size, variants, variant).Draw(kind);
    std::vector<std::uint8_t> pixels(values.size());
    for (std::size_t i = 0; i < values.size(); ++i) pixels[i] = ToByte(values[i]);
    return pixels;
}

// width * height must equal the number of pixels, since the loop follows the span and not the
// texture. For a strip the width is size * variants.
Texture* ErosionAtlases::ToTexture(std::span<const std::uint8_t> pixels, int width, int height, std::string name) {
    Texture* texture = Texture::Create(width, height, TextureFormat::R8, Filter::Bilinear);
    texture->name = std::move(name);
    for (std::size_t i = 0; i < pixels.size(); ++i) texture->Pixels()[i] = {pixels[i], 0, 0, 255};
    texture->Apply(true);
    return texture;
}

} // namespace Marrowvane
