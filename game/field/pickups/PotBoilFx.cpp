/*
 * Keeps what goes on in the boiling pot, while the painting turns it into pictures. The
 * constructor reads from the art where jam, base and lamps are, and lays the layers around it.
 * After that Splash, Bump, Gulp and PopJar add short-lived things, and Tick adds idle ones,
 * removes the expired and repaints. Each thing stores only its start and its time of birth; where
 * it is now follows from its age, so nothing has to be moved from frame to frame.
 */
#include "pickups/PotBoilFx.h"

#include "kit/UiMotion.h"

namespace Marrowvane {

namespace {

// Compared exactly, without tolerance: a texel one shade off counts as neither jam nor lamp, so
// changed art needs changed keys.
constexpr Color32 JamKey{218, 102, 102}, DarkJamKey{199, 72, 72}, LightKey{168, 208, 109}, DarkLightKey{137, 180, 76};
constexpr int Side = 3, RightSide = 4, Above = 28, Below = 3;  // how far the layers reach beyond the pot
constexpr double RepaintSeconds = 1 / 30.0;
constexpr int BaseRows = 6;  // what lies so near to the lowest row is the pot's base

// The sprite's own texel, row 0 on top; transparent where its texture can't be read.
Color32 TexelOf(const Sprite& sprite, int x, int y) {
    const Texture* texture = sprite.GetTexture();
    const Rect& area = sprite.PixelRect();
    if (!texture || !texture->Readable()) return {};
    // Texture rows count upwards and y counts downwards. If the area's top is at 40, y = 0 reads
    // row 39.
    return texture->Pixel(int(area.x) + x, int(area.Top()) - 1 - y);
}

template <class List, class Life> void DropOld(List& list, double now, Life life) {
    // Something born in the future has a negative age and stays, which Gulp relies on for its
    // delayed bubbles.
    std::erase_if(list, [&](const auto& one) { return now - one.born >= life(one); });
}

int OneWayOrTheOther() { return Random::Value() < 0.5f ? -1 : 1; }

} // namespace

// --- Building ---

PotBoilFx::PotBoilFx(Node* pot, Node* stove, Node* spoon) : pot(pot) {
    if (auto* picture = pot->Get<Image>(); picture && picture->GetSprite()) ReadPot(*picture);
    // Needs the width from ReadPot, and BuildLayers in turn needs the texel, so this order must
    // stay.
    texel = pot->Size().x / float(width);
    frontColumns = FrontColumns(bottomRow);
    behindColumns = BehindColumns(bottomRow);
    BuildLayers(stove, spoon);
    // Comes after BuildLayers, because the lamps are placed by the size and offset of the layer
    // behind.
    if (auto* picture = stove ? stove->Get<Image>() : nullptr; picture && picture->GetSprite()) ReadStove(*picture);
    const double now = Time::Real();
    nextBubble = now + 1;
    nextSteam = now + 2;
    nextBig = now + 6;
}

void PotBoilFx::ReadPot(const Image& picture) {
    const Sprite& sprite = *picture.GetSprite();
    width = std::max(1, RoundToInt(sprite.PixelRect().width));
    height = std::max(1, RoundToInt(sprite.PixelRect().height));
    jam.assign(std::size_t(width * height), 0);
    bottomRow.assign(std::size_t(width), 0);
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) {
            const Color32 c = TexelOf(sprite, x, y);
            if (c.a < 128) continue;
            // Rows are visited downwards, so the last one written is the column's lowest solid
            // texel. A column with none keeps 0.
            bottomRow[std::size_t(x)] = y;
            const char kind = c == JamKey ? 1 : c == DarkJamKey ? 2 : 0;
            jam[std::size_t(y * width + x)] = kind;
            if (kind) jamCells.push_back({x, y});
        }
    // Without jam in the picture the bounds keep their defaults, and AddBubble finds no cell to
    // use.
    if (jamCells.empty()) return;
    const auto [left, right] = std::ranges::minmax(jamCells, {}, &Cell::x);
    const auto [upper, lower] = std::ranges::minmax(jamCells, {}, &Cell::y);
    jamLeft = left.x;
    jamRight = right.x;
    jamTop = upper.y;
    jamBottom = lower.y;
}

void PotBoilFx::BuildLayers(Node* stove, Node* spoon) {
    // A pot of 36 × 30 texels gets layers of 43 × 61. Their corner lies 3 texels to the left of
    // the pot's and 28 above it.
    const Vec2 size{float(width + Side + RightSide), float(height + Above + Below)}, corner = Vec2{-Side, Above} * texel;
    const auto place = [&](PotLayer& layer, Vec2 anchor, Vec2 at) {
        layer.left = -Side;
        layer.top = -Above;
        Node& node = layer.image->GetNode();
        node.SetAnchor(anchor);
        node.SetPivot({0, 1});
        node.SetSizeDelta(size * texel);
        node.SetAnchoredPosition(at + corner);
    };
    over.Build("PotBoil", pot, int(size.x), int(size.y));
    place(over, {0, 1}, {});
    top.Build("PotBoilTop", pot->Parent(), int(size.x), int(size.y));
    const Rect area = pot->LocalRect();
    // This layer hangs beside the pot and not inside it, so it has to take over the pot's anchor
    // and add the corner itself.
    place(top, pot->AnchorMin(), pot->AnchoredPosition() + Vec2{area.Left(), area.Top()});
    // One place after the spoon among the siblings, so that drops, steam and jars are drawn in
    // front of it.
    if (spoon) top.image->GetNode().SetSiblingIndex(spoon->SiblingIndex() + 1);
    if (!stove) return;
    behind.Build("PotBoilBack", stove, RoundToInt(stove->Size().x / texel), RoundToInt(stove->Size().y / texel));
    behind.image->GetNode().Stretch();
    const Vec2 from = stove->AnchoredPosition() + Vec2{stove->LocalRect().Left(), stove->LocalRect().Top()};
    const Vec2 to = pot->AnchoredPosition() + Vec2{area.Left(), area.Top()};
    // Offset of the stove's corner in the pot's texels; y is turned round because the canvas
    // counts upwards. With a texel of 3, a stove corner 30 units to the left and 60 above gives
    // −10 and −20. Subtracting the positions needs pot and stove to share parent and anchor.
    behind.left = RoundToInt((from.x - to.x) / texel);
    behind.top = RoundToInt((to.y - from.y) / texel);
}

// Its little lamps, which light up when jam arrives.
void PotBoilFx::ReadStove(const Image& picture) {
    const Sprite& sprite = *picture.GetSprite();
    // Lamps are found in the sprite and painted on the layer, so a texel must mean the same in
    // both; with other sizes they are left out.
    if (behind.texels.W != RoundToInt(sprite.PixelRect().width) || behind.texels.H != RoundToInt(sprite.PixelRect().height)) return;
    for (int y = 26; y < std::min(behind.texels.H, 30); ++y)
        for (int x = 3; x < std::min(behind.texels.W, 17); ++x)
            if (const Color32 c = TexelOf(sprite, x, y); c == LightKey || c == DarkLightKey) stoveLights.push_back({x + behind.left, y + behind.top});
}

std::vector<int> PotBoilFx::FrontColumns(std::span<const int> bottomRow) {
    std::vector<int> columns;
    const int width = int(bottomRow.size()), base = bottomRow.empty() ? 0 : std::ranges::max(bottomRow);
    // Every fifth column from 2 on, if the pot reaches down to its base there. A flat bottom 12
    // wide gives 2 and 7.
    for (int c = 2; c + 2 < width - 1; c += 5)
        if (bottomRow[std::size_t(c + 1)] >= base - BaseRows) columns.push_back(c);
    return columns;
}

std::array<int, 2> PotBoilFx::BehindColumns(std::span<const int> bottomRow) {
    if (bottomRow.empty()) return {};
    const int width = int(bottomRow.size()), base = std::ranges::max(bottomRow);
    // Neither search can run off the end, since the column with the lowest row always stops it.
    int first = 0, last = width - 1;
    while (bottomRow[std::size_t(first)] < base - BaseRows) ++first;
    while (bottomRow[std::size_t(last)] < base - BaseRows) --last;
    // One column in from each end of the base: rows 0, 20, 26, 26, 20, 0 have their base from
    // column 1 to 4, which gives 2 and 3.
    return {std::min(first + 1, width - 1), std::max(last - 1, 0)};
}

Vec2 PotBoilFx::MouthWorld(float dxTexels) const {
    const Rect area = pot->LocalRect();
    return pot->ToWorld(Vec2{area.Left() + texel * (MouthX() + dxTexels), area.Top() - texel * float(jamTop + 5)});
}

// Stretches the reference columns 3 to 33 over this pot's jam: with jam from 5 to 25, reference 18
// becomes 15.
int PotBoilFx::JamColumn(int reference) const { return RoundToInt(float(jamLeft) + float(reference - 3) / 30 * float(jamRight - jamLeft)); }

// --- What happens in it ---

void PotBoilFx::Splash(float at, Color32 swirl) {
    const double now = Time::Real();
    const int x = Clamp(RoundToInt(at), jamLeft + 1, jamRight - 1);
    swirls.push_back({Clamp(x, jamLeft + 2, jamRight - 2), jamTop + Random::Range(3, 8), Random::Range(3, 6), Random::Range(0, 99), now, swirl});
    // The oldest swirl makes way, so at most eight remain.
    if (swirls.size() > 8) swirls.erase(swirls.begin());
    // Shards that fall in within 45 ms share one splash, but each still adds its swirl, lights the
    // lamps and feeds the fire.
    if (now - splashAt > 0.045) {
        splashAt = flashAt = riseAt = now;
        for (int i = Random::Range(2, 4); i > 0 && drops.size() <= 15; --i)
            drops.push_back({float(x + Random::Range(-1, 2)), float(jamTop + 3), Random::Range(-7.f, 7.f), Random::Range(-26.f, -16.f),
                             now, Random::Range(0.22f, 0.32f), Random::Value() < 0.5f});
        if (ripples.size() <= 3) ripples.push_back({x, jamTop + 4, now});
    }
    lightsAt = now;
    // The later end wins, so a small boost can't cut a longer one short.
    boostUntil = std::max(boostUntil, now + 0.35);
}

void PotBoilFx::Bump() {
    const double now = Time::Real();
    lightsAt = now;
    boostUntil = std::max(boostUntil, now + 0.35);
    if (bubbles.size() <= 3) AddBubble(now, false);
}

void PotBoilFx::Gulp() {
    const double now = Time::Real();
    flashAt = riseAt = now;
    boostUntil = std::max(boostUntil, now + 0.6);
    // The bubbles are dated ahead and wait in the list until their time, so they come up one after
    // another.
    for (double delay : {0.0, 0.05, 0.1}) AddBubble(now + delay, true);
    AddSteam(true);
}

void PotBoilFx::AddBubble(double born, bool big) {
    // Picks at random until a cell lies just below the surface and clear of the sides. With jam
    // from 3 to 33 and its top at 4, that means x 6 to 30 and y 6 to 11. After twelve misses there
    // is no bubble, so odd art can't hang the loop.
    for (int tries = 0; tries < 12 && !jamCells.empty(); ++tries) {
        const Cell at = jamCells[std::size_t(Random::Range(0, int(jamCells.size())))];
        if (at.x < jamLeft + 3 || at.x > jamRight - 3 || at.y < jamTop + 2 || at.y > jamTop + 7) continue;
        bubbles.push_back({at.x, at.y, born, big});
        return;
    }
}

void PotBoilFx::AddSteam(bool puff) {
    // At most four at a time, puffs included, so a gulp may go without its puff.
    if (steams.size() <= 3) steams.push_back({Random::Range(JamColumn(8), JamColumn(21)), jamTop - 1, OneWayOrTheOther(), Time::Real(), puff});
}

void PotBoilFx::Clear() {
    bubbles.clear();
    drops.clear();
    ripples.clear();
    steams.clear();
    swirls.clear();
    jars.clear();
    jarQueue = 0;
    boostUntil = 0;
    flashAt = riseAt = splashAt = lightsAt = Time::LongAgo;
}

void PotBoilFx::Tick() {
    const double now = Time::Real();
    Spawn(now);
    // Runs right before the painting with the same time, so the painters meet nothing older than
    // its life.
    Expire(now);
    if (now < nextPaint) return;
    nextPaint = now + RepaintSeconds;
    Paint(now);
}

void PotBoilFx::Spawn(double now) {
    // Reduced motion stops only what rises by itself; queued jars still jump.
    if (!UiMotion::Reduced()) {
        if (now >= nextBubble) {
            if (std::ranges::count(bubbles, false, &Bubble::big) <= 1) AddBubble(now, false);
            nextBubble = now + double(Random::Range(1.5f, 3.f));
        }
        if (now >= nextBig) {
            AddBubble(now, true);
            nextBig = now + double(Random::Range(6.f, 10.f));
        }
        if (now >= nextSteam) {
            AddSteam(false);
            nextSteam = now + double(Random::Range(2.f, 4.f));
        }
    }
    if (jarQueue < 1 || now < nextJar) return;
    --jarQueue;
    // Queued jars leave at least 0.06 s apart, so a batch comes out as a stream.
    nextJar = now + 0.06;
    const float span = float(jamRight - jamLeft), x = float(jamLeft) + span * Random::Range(1 / 3.f, 0.6f);
    jars.push_back({x, float(OneWayOrTheOther()) * Random::Range(14.f, 30.f), Random::Range(-85.f, -70.f), now});
}

void PotBoilFx::Expire(double now) {
    // Lives must fit the stages in the painting: a big bubble has 6 of 0.16 s, a small one 5 of
    // 0.14 s, a ripple 3 of 0.05 s, plain steam 6 of 0.3 s. Change both together.
    DropOld(bubbles, now, [](const Bubble& b) { return b.big ? 0.96 : 0.7; });
    DropOld(drops, now, [](const Drop& d) { return double(d.life); });
    DropOld(ripples, now, [](const Ripple&) { return 0.15; });
    DropOld(steams, now, [](const Steam& s) { return s.puff ? 1.0 : 1.8; });
    DropOld(swirls, now, [](const Swirl&) { return 1.6; });
    DropOld(jars, now, [](const Jar&) { return 0.55; });
}

} // namespace Marrowvane
