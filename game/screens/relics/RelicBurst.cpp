/*
 * Paints a burst of sparks and rays texel by texel into a small square texture of its own. Show is
 * called with the relic's age, decides whether there is anything to see, and repaints when the
 * time has reached a new step. Rays and Sparks work out positions around the middle and hand them
 * through Dot or straight to Put, which writes the grid; the finished grid then goes to the
 * texture in one go.
 */
#include "relics/RelicBurst.h"

#include "engine/core/Ease.h"
#include "engine/picture/Texture.h"
#include "kit/UiMotion.h"
#include "relics/RelicFrame.h"

namespace Marrowvane {
namespace {

constexpr int Half = 44, Size = 2 * Half;
constexpr float Inner = 22;  // from the middle to where everything begins, just outside the card
constexpr double TurnSeconds = 0.12;

} // namespace

RelicBurst* RelicBurst::Create(Node* layer) {
    Node* node = Node::CreateRect("AcquireFx", layer);
    node->SetSizeDelta(Vec2{Size, Size} * UiMotion::Texel);
    auto* burst = node->Add<RelicBurst>();
    burst->texels = TexelGrid(Size, Size);
    // Each burst owns its texture, as two cards are rarely at the same age; Destroyed gives it
    // back.
    burst->texture = Texture::Create(Size, Size);
    burst->texture->name = "RelicAcquireFx";
    auto* picture = node->Add<RawImage>();
    picture->SetTexture(burst->texture);
    picture->takesPointers = false;
    return burst;
}

void RelicBurst::StandBehind(const Node& card) {
    // By way of world space, since the card and the burst may hang on different parents.
    const Vec2 middle = GetNode().Parent()->ToLocal(card.ToWorld(card.LocalRect().Centre()));
    const Vec2 from = GetNode().Parent()->LocalRect().Centre();
    GetNode().SetAnchoredPosition(UiMotion::Snap(middle - from));
}

void RelicBurst::Show(float age, RelicRarity rarity, int seed) {
    const bool stays = rarity >= RelicRarity::Legendary;
    GetNode().SetActive(age >= 0 && (stays || age < Seconds));
    if (!GetNode().ActiveSelf()) return;
    // Painted anew in every sixtieth of a second while it grows, and with every step of the turning rays.
    const int turn = stays ? FloorToInt(Time::Real() / TurnSeconds) : 0, step = age < Seconds ? FloorToInt(60 * double(age)) : 99;
    // One number for both steps. `step` is 0 to 19 while the sparks fly and 99 afterwards, so it
    // stays below 128 and can't run into `turn`.
    const std::int64_t picture = std::int64_t(turn) * 128 + step;
    if (picture == painted) return;
    painted = picture;
    texels.Clear();
    if (stays) Rays(age, rarity, turn);
    if (age < Seconds) Sparks(age, rarity, seed);
    texels.ShowOn(*texture);
}

// From the lower left corner. The stronger of two colours stays.
void RelicBurst::Put(int x, int y, Color32 color) {
    y = Size - 1 - y;
    if (texels.Inside(x, y) && texels.At(x, y).a < color.a) texels.At(x, y) = color;
}

void RelicBurst::Dot(int x, int y, Color32 color) {
    // Size is even, so the middle lies between texels 43 and 44. Reaching one down and one left
    // puts the four texels around the point.
    for (int dy : {-1, 0})
        for (int dx : {-1, 0}) Put(x + dx, y + dy, color);
}

void RelicBurst::Rays(float age, RelicRarity rarity, int turn) {
    // Full length after a quarter of a second.
    const float grown = Ease::OutCubic(Clamp01(4 * age));
    const int hue = FloorToInt(5 * Time::Real());
    for (int ray = 0; ray < 8; ++ray) {
        // A step is a 32nd of a turn, so a full round takes 3.84 s. Long and short rays alternate;
        // the longest ends 41 texels from the middle, within the 44 there are.
        const float angle = float(turn) * Pi / 16 + float(ray) * Pi / 4, length = grown * (ray % 2 ? 11 : 20);
        for (int m = 0; float(m) < length; ++m) {
            const Color32 color = rarity == RelicRarity::Mythic ? RelicFrame::Prism(hue + ray) : RelicFrame::Ramp(rarity, m < 5 ? 3 : 2);
            const float alpha = m < 5 ? 0.9f : m < 11 ? 0.6f : 0.32f, out = float(m) + Inner;
            Dot(FloorToInt(Half + std::cos(angle) * out), FloorToInt(Half + std::sin(angle) * out), color.WithAlpha(RoundToInt(alpha * 255)));
        }
    }
}

// Crosses that fly out, and shrink to dots.
void RelicBurst::Sparks(float age, RelicRarity rarity, int seed) {
    // Fast at first, then slowing: from 22 texels out to 37.75 at half time, and towards 40 at the
    // end.
    const float left = Ease::InCubic(1 - age / Seconds), out = Inner + 18 * (1 - left);
    for (int spark = 0; spark < 8; ++spark) {
        // The seed, taken as radians, turns the ring so that cards don't all burst alike.
        const float angle = float(spark) * Pi / 4 + float(seed);
        const int x = FloorToInt(Half + out * std::cos(angle)), y = FloorToInt(Half + out * std::sin(angle));
        if (age >= 0.16f) {
            Dot(x, y, RelicFrame::Ramp(rarity, age < 0.24f ? 2 : 1));
            continue;
        }
        const Color32 color = RelicFrame::Ramp(rarity, 3);
        // Arms of six by two texels, around the same point as a dot, so nothing jumps when the
        // cross turns into one.
        for (int arm = -3; arm <= 2; ++arm) {
            Put(x + arm, y, color);
            Put(x + arm, y - 1, color);
            Put(x, y + arm, color);
            Put(x - 1, y + arm, color);
        }
    }
}

} // namespace Marrowvane
