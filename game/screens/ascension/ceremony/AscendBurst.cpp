/*
 * Draws a burst as a function of the time since it began: the constructor makes all the nodes at
 * once, hidden, and Draw works each place out anew from t, so a skipped frame leaves no error
 * behind. Jars and drops are nodes on the paths of thrown things, while the two rings share one
 * small texture. DrawRings must set cell, ringLeft and ringTop before it calls DrawRing, which
 * turns points of the screen into cells with them. Places count downwards from the top and are
 * negated for the nodes.
 */
#include "ascension/ceremony/AscendBurst.h"

#include "engine/core/Ease.h"
#include "effects/art/FxBaking.h"
#include "kit/Mulberry.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "pickups/PotPainting.h"

namespace Marrowvane {

namespace {

constexpr int Jars = 24, Drops = 60;
constexpr float Gravity = 2400, LargestTexel = 22;
constexpr int RingColumns = 76, RingRows = 40;
constexpr float RingSeconds = 0.32f, SecondRingLater = 0.04f, SecondRingSize = 0.8f, RingFlatness = 0.45f;
constexpr Color32 Foam{0xFF, 0xF8, 0xEC};

// The same number for the same cell, 0 to 1.
float HashCell(int x, int y) { return float((std::uint32_t(x) * 73856093u ^ std::uint32_t(y) * 19349663u) % 1000) / 1000; }

// Down is positive here, so an angle of -Pi / 2 points up: aside 0 gives {0, -speed}.
Vec2 Upwards(float speed, float aside) {
    const float angle = -Pi / 2 + aside;
    return speed * Vec2{std::cos(angle), std::sin(angle)};
}

} // namespace

AscendBurst::AscendBurst(Node* stage, Vec2 screen) : height(screen.y), scale(AscendScale(screen.y)) {
    rings = Texture::Create(RingColumns, RingRows);
    rings->name = "AscendRing";
    ringImage = Node::CreateRect("Ring", stage)->Add<RawImage>();
    ringImage->SetTexture(rings);
    ringImage->takesPointers = false;
    ringImage->GetNode().SetActive(false);
    AddBits(stage);
}

void AscendBurst::AddBits(Node* stage) {
    // A fixed seed, so that each burst throws the same bits. One Next more or less changes
    // whatever is drawn after it.
    Mulberry chance(1003);
    const int columns = int(LittleJar::Rows[0].size()), rows = int(std::size(LittleJar::Rows));
    jarTexture = FxBaking::Paint(columns, rows, [&](int x, int y) { return LittleJar::Ink(LittleJar::Rows[rows - 1 - y][std::size_t(x)]); });
    jar = Sprite::Create(jarTexture);
    for (int i = 0; i < Jars; ++i) {
        const float aside = (chance.Next() - 0.5f) * 2.1f;
        const Vec2 velocity = Upwards(1600 + chance.Next() * 1200, aside);
        const int turns = int(chance.Next() * 4);
        const float turnSeconds = 0.1f + chance.Next() * 0.1f, delay = chance.Next() * 0.06f;
        bits.push_back({&UiKit::MakeImage(stage, "Jar", jar, Color::White())->GetNode(), velocity, delay, turnSeconds, turns, 0});
    }
    for (int i = 0; i < Drops; ++i) {
        const float aside = (chance.Next() - 0.5f) * 2.2f;
        const Vec2 velocity = Upwards(1100 + chance.Next() * 1500, aside);
        const float size = float(int(chance.Next() * 3) + 2), ink = chance.Next();
        const Color color = ink < 0.25f ? AscendJam::Light : ink < 0.6f ? AscendJam::Base : AscendJam::Dark;
        const float delay = chance.Next() * 0.08f;
        bits.push_back({&UiKit::MakeImage(stage, "Drop", PixelSprites::Solid(), color)->GetNode(), velocity, delay, 0, 0, size});
    }
    for (const Bit& bit : bits) {
        bit.node->SetAnchor({0, 1});
        if (bit.turnSeconds == 0) bit.node->SetPivot({0, 1});
        bit.node->SetActive(false);
    }
}

void AscendBurst::Draw(const AscendPose& pose, float t) {
    if (t < 0) return;
    const float texel = std::min(pose.texel, Round(LargestTexel * scale));
    const Vec2 from = pose.sink - Vec2{0, 2 * pose.texel};
    DrawRings(from, texel, t);
    for (const Bit& bit : bits) {
        const float age = t - bit.delay;
        // At scale 1, a bit thrown straight up at 1600 is highest after 1600 / 2400 = 0.67 s, 533
        // pixels above its start, and passes the start again at 1.33 s.
        const Vec2 at = from + bit.velocity * (scale * age) + Vec2{0, Gravity / 2 * scale * age * age};
        // A bit above the screen stays active, since it comes down again; one this far below the
        // lower edge doesn't return.
        const bool seen = age >= 0 && at.y <= height + 200 * scale;
        bit.node->SetActive(seen);
        if (!seen) continue;
        bit.node->SetAnchoredPosition({Round(at.x), -Round(at.y)});
        if (bit.turnSeconds > 0) {
            bit.node->SetSizeDelta({6 * texel, 7 * texel});
            bit.node->SetLocalAngle(-90.f * float((bit.turns + FloorToInt(age / bit.turnSeconds)) % 4));
        } else {
            const float side = std::ceil(texel * bit.size / 2);
            bit.node->SetSizeDelta({side, side});
        }
    }
}

void AscendBurst::DrawRings(Vec2 middle, float texel, float t) {
    bool any = false;
    if (t < RingSeconds + SecondRingLater) {
        cell = Round(texel) < 3 ? 2 : Round(texel);
        // The texture lies on whole cells of the screen, and HashCell takes those same cells, so
        // the pattern of holes stays in place when the middle moves.
        ringLeft = FloorToInt(middle.x / cell) - RingColumns / 2;
        ringTop = FloorToInt(middle.y / cell) - RingRows / 2;
        std::ranges::fill(rings->Pixels(), Color32());
        any = DrawRing(middle, texel, t, 1, Foam);
        // With |= the second ring is painted even where the first has already set any; || would
        // skip it. Where the two meet, the later one covers the earlier.
        any |= DrawRing(middle, texel, t - SecondRingLater, SecondRingSize, AscendJam::Light);
    }
    ringImage->GetNode().SetActive(any);
    if (!any) return;
    rings->Apply();
    UiKit::Hang(ringImage->GetNode(), {0, 1}, {cell * float(ringLeft), -cell * float(ringTop)}, {cell * RingColumns, cell * RingRows});
}

// It runs outwards and dissolves cell by cell.
bool AscendBurst::DrawRing(Vec2 middle, float texel, float t, float wide, Color32 ink) {
    const float u = t / RingSeconds;
    if (u < 0 || u >= 1) return false;
    // The radius grows from 3 texels to 33, which fits into the 38 columns on either side when a
    // cell is a texel. Cells begin to go at u = 0.4; at 0.7, gone is 0.5 and about half of them
    // are missing.
    const float radius = (Ease::OutCubic(u) * 60 + 6) * texel * 0.5f * wide, gone = Clamp01((u - 0.4f) / 0.6f);
    bool any = false;
    const auto put = [&](Vec2 at) {
        const int x = FloorToInt(at.x / cell), y = FloorToInt(at.y / cell), column = x - ringLeft, row = y - ringTop;
        if (column < 0 || column >= RingColumns || row < 0 || row >= RingRows || HashCell(x, y) < gone) return;
        rings->Pixels()[std::size_t(RingRows - 1 - row) * RingColumns + std::size_t(column)] = ink;
        any = true;
    };
    // About two points for each cell of the circumference, so that the ring has no gaps: radius 30
    // and cell 3 give 126 + 8 = 134.
    const int points = CeilToInt(radius * 2 * Pi / cell * 2) + 8;
    for (int i = 0; i < points; ++i) {
        const float angle = 2 * Pi * float(i) / float(points), c = std::cos(angle), s = std::sin(angle);
        put(middle + Vec2{c * radius, s * radius * RingFlatness});
        if (u < 0.2f) put(middle + Vec2{c * (radius - cell), s * (radius * RingFlatness - cell)});
    }
    return any;
}

} // namespace Marrowvane
