/*
 * Paints a ragged dark opening, texel by texel, into a texture laid over a plate. Attach() creates
 * it closed and listens to the sink's punches; SetOpen() shows or hides it. While it is open,
 * Update() repaints at a fixed pace: FitPicture() sorts every texel into outside, rim, shadow or
 * inside whenever the size changes, and Paint() colours them by that sorting. Drifting motes fill
 * the inside, and each accepted punch leaves a ripple that later paintings draw until it has aged
 * out.
 */
#include "hud/GoldVoidHole.h"

#include "engine/canvas/Layout.h"
#include "kit/UiMotion.h"
#include "pickups/PickupSink.h"

namespace Marrowvane {

namespace {

constexpr float Bleed = 2 * UiMotion::Texel;
constexpr double RepaintSeconds = 1 / 20.0, RippleSeconds = 0.45, RippleGap = 0.12;
constexpr int NearGrid = 9, FarGrid = 6, DeepestRim = 5;
constexpr float NearSpeed = 2.2f, FarSpeed = 0.9f;  // texels a second

} // namespace

GoldVoidHole* GoldVoidHole::Attach(Node* plate, Node* sink) {
    Node* node = Node::CreateRect("GoldVoidHole", plate);
    node->SetActive(false);
    node->Stretch(-Bleed, -Bleed, -Bleed, -Bleed);
    // Keeps a layout on the plate from giving the hole a cell of its own; it follows the plate's
    // edges instead.
    node->Add<LayoutElement>()->ignore = true;
    node->Add<RawImage>()->takesPointers = false;
    auto* hole = node->Add<GoldVoidHole>();
    hole->sink = sink;
    if (auto* arrivals = sink->Get<PickupSink>()) arrivals->Punched.Add(hole, &GoldVoidHole::AddRipple);
    return hole;
}

void GoldVoidHole::SetOpen(bool open) {
    if (open == GetNode().ActiveSelf()) return;
    GetNode().SetActive(open);
    // Makes the next Update() paint at once, not after the rest of an old interval.
    repaintAt = 0;
}

void GoldVoidHole::Update() {
    const double now = Time::Real();
    // Time is gathered every frame, though painting happens 20 times a second. With motion off the
    // motes stand still, but ripples go on.
    if (!UiMotion::Off()) drift += Time::RealDelta();
    if (now < repaintAt) return;
    repaintAt = now + RepaintSeconds;
    // Must come before Paint(), which reads the picture and the parts made here.
    FitPicture();
    Paint(now);
}

// --- Its shape ---

void GoldVoidHole::FitPicture() {
    const Vec2 size = GetNode().Size() / UiMotion::Texel;
    // At least 8 texels each way, so the limits 2 and size - 3 in AddRipple() stay in order.
    const int w = std::max(8, RoundToInt(size.x)), h = std::max(8, RoundToInt(size.y));
    if (picture && picture->W == w && picture->H == h) return;
    picture = std::make_unique<TexelBuffer>(w, h, "GoldVoidHole");
    Get<RawImage>()->SetTexture(picture->Tex());

    const std::vector<int> top = Edge(w, 0), bottom = Edge(w, 1), left = Edge(h, 2), right = Edge(h, 3);
    parts.resize(std::size_t(w * h));
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            const std::size_t column = std::size_t(x), row = std::size_t(h - 1 - y);
            const int below = y - top[column], fromLeft = x - left[row];
            // The smallest distance past the four rims decides. Where the top rim reaches in by 2
            // and the other sides are far, rows 0 and 1 are outside, row 2 is rim, 3 and 4 are
            // shadow, and the inside starts at 5. Shadow falls only from the top and the left.
            const int inside = std::min({below, h - 1 - y - bottom[column], fromLeft, w - 1 - x - right[row]});
            if (inside < 0) At(x, y) = Part::Outside;
            else if (inside == 0) At(x, y) = Part::Rim;
            else At(x, y) = below < 3 || fromLeft == 1 ? Part::Shadow : Part::Inside;
        }
}

// How far the rim reaches in, texel by texel: rough, deeper at the corners, with a notch here and there.
std::vector<int> GoldVoidHole::Edge(int length, int side) const {
    std::vector<int> depths;
    for (int i = 0; i < length; ++i) {
        const float at = float(side) * 13.7f + float(i) / 7;
        const int from = FloorToInt(at);
        // Blends between two hashed values that lie 7 texels apart, which gives slow waves instead
        // of single spikes. On side 0, texel 10 lies at 1.43 and so between values 1 and 2. Corner
        // and notch then add one texel each.
        const float rough = SmoothStep(TT::H2(from, side * 31 + 5), TT::H2(from + 1, side * 31 + 5), at - float(from)) * 2.6f + 0.4f;
        const bool corner = std::min(i, length - 1 - i) < 4, notch = TT::H2(i, side * 17 + 9) > 0.82f;
        depths.push_back(Clamp(RoundToInt(rough) + corner + notch, 0, DeepestRim));
    }
    return depths;
}

// --- Its picture ---

void GoldVoidHole::Paint(double now) {
    for (int y = 0; y < picture->H; ++y)
        for (int x = 0; x < picture->W; ++x) {
            const int height = picture->H - 1 - y;  // above the lowest row
            switch (At(x, y)) {
                case Part::Outside: picture->Plot(x, y, Color32()); break;
                case Part::Rim: picture->Plot(x, y, TT::Deep); break;
                case Part::Shadow: picture->Plot(x, y, (x + height) % 2 ? TT::Ink : TT::Deep); break;
                case Part::Inside: picture->Plot(x, y, Mote(x, height)); break;
            }
        }
    // Ripples come after the whole ground, or it would paint them over.
    for (const Ripple& ripple : ripples)
        if (const double age = (now - ripple.born) / RippleSeconds; ripple.born > 0 && age < 1) PaintRipple(ripple, float(age));
    picture->Upload();
}

// Two grids of them drift to the left, the nearer one faster.
Color32 GoldVoidHole::Mote(int x, int height) const {
    // Whole texels only, so motes step and never blur. After one second the near grid has moved by
    // 2, and a mote from column 9 stands at 7. Its shade is hashed from its grid cell, so it keeps
    // it on the way.
    const int nearX = FloorToInt(NearSpeed * drift) + x, farX = FloorToInt(FarSpeed * drift) + x;
    if (nearX % NearGrid == 0 && (height + 1) % NearGrid == 0) return TT::H2(nearX / NearGrid, (height + 1) / NearGrid) > 0.55f ? TT::Mid : TT::Deep;
    return farX % FarGrid == 0 && height % FarGrid == FarGrid / 2 ? TT::Deep : TT::Ink;
}

// A square ring that grows in three steps.
void GoldVoidHole::PaintRipple(const Ripple& ripple, float age) {
    // The factor just below 3 keeps the radius at 3 or less right up to the end: ages 0.2, 0.5 and
    // 0.8 give 1, 2 and 3.
    const int r = int(age * 2.99f) + 1;
    const auto put = [&](int x, int y) {
        // The bounds must be tested before At() looks up the part. Rim and shadow stay uncovered,
        // so a ring seems to lie within the hole.
        if (x >= 0 && y >= 0 && x < picture->W && y < picture->H && At(x, y) == Part::Inside) picture->Plot(x, y, age < 0.5f ? TT::Mid : TT::Deep);
    };
    for (int k = -r; k <= r; ++k) {
        put(ripple.x + k, ripple.y - r);
        put(ripple.x + k, ripple.y + r);
        put(ripple.x - r, ripple.y + k);
        put(ripple.x + r, ripple.y + k);
    }
}

void GoldVoidHole::AddRipple() {
    const double now = Time::Real();
    // Needs a picture, as its size places the ripple; punches before the first painting leave
    // none. Those that follow too soon are dropped, so a stream of coins doesn't fill the hole
    // with rings.
    if (!GetNode().Active() || !picture || !sink || now - lastRipple < RippleGap) return;
    const Rect counter = sink->LocalRect(), hole = GetNode().LocalRect();
    // The ring starts near the left end of the number, at half its height. The detour through
    // world space is needed because the two nodes have different local spaces.
    const Vec2 at = GetNode().ToLocal(sink->ToWorld({counter.Left() + 6, counter.Centre().y}));
    const int x = RoundToInt((at.x - hole.Left()) / UiMotion::Texel), height = RoundToInt((at.y - hole.Bottom()) / UiMotion::Texel);
    // Picture rows count from the top, heights from the bottom: in 36 rows, height 10 is row 25.
    // The slots are used in turn, so a new ripple replaces the oldest.
    ripples[nextRipple] = {Clamp(x, 2, picture->W - 3), picture->H - 1 - Clamp(height, 2, picture->H - 3), now};
    nextRipple = (nextRipple + 1) % ripples.size();
    lastRipple = now;
}

} // namespace Marrowvane
