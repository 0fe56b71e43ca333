/*
 * Paints small sprites from letter drawings and a distance formula, and hands them out by kind. A
 * drawing pairs rows of text with a palette that gives its letters their colours; Paint turns it
 * into an image, PaintBubble computes the bubbles, and both go through GardenSheet::Add. The first
 * request makes all the pictures and keeps them in one static array, which the public functions
 * reach by numbers from the Picture enum. That enum and the Drawings table must therefore keep the
 * same order.
 */
#include "garden/SpecialFruitArt.h"

#include "effects/art/HoneyArt.h"
#include "garden/GardenSheet.h"

#include <array>

namespace Marrowvane {
namespace {

constexpr Color32 White{255, 255, 255}, FrostIce{214, 240, 255}, FrostMid{150, 204, 246}, FrostBadge{176, 226, 255};
constexpr Color32 FizzInk{20, 86, 84}, FizzRim{110, 226, 208}, FizzFill{180, 250, 236, 70}, BadgeInk{24, 16, 12};

// Which colour a letter stands for.
struct Ink {
    char letter;
    Color32 color;
};
using Inks = std::vector<Ink>;
// Objects at this level are set up from top to bottom, so the palettes have to stay above
// Drawings, whose entries only refer to them. A character without an ink, such as the dot, paints
// nothing.
const Inks Gold{{'o', {92, 52, 8}}, {'y', {255, 200, 60}}, {'h', {255, 250, 200}}, {'d', {210, 140, 30}}};
const Inks Sugar{{'w', {255, 246, 240}}, {'h', White}, {'p', {255, 212, 226}}, {'q', {234, 156, 188}}};
const Inks Frost{{'w', White}, {'b', FrostIce}, {'m', FrostMid}};
const Inks Flake{{'w', White}, {'b', FrostMid}};
const Inks PaleFlake{{'w', White}, {'b', FrostBadge}};
const Inks Fizz{{'r', FizzRim}, {'h', White}, {'b', {222, 255, 246}}};
const Inks Honey{{'o', HoneyArt::Ink}, {'d', HoneyArt::Deep}, {'m', HoneyArt::Mid}, {'l', HoneyArt::Light}, {'w', HoneyArt::Shine}};
const Inks Bumper{{'y', {255, 214, 84}}, {'g', {130, 200, 70}}};

struct Drawing {
    const char* name;
    std::vector<std::string_view> rows;
    const Inks& inks;
    Color32 outline{0, 0, 0, 0};
};
using Rows = std::vector<std::string_view>;
const Rows SugarLump{"..www..", ".wwhww.", "pwwwwwq", "ppwwwqq", "pppwqqq", ".ppwqq.", "..pwq.."};
// Drawn with two palettes: b is FrostIce in Frost but the darker FrostMid in Flake, so Ice0 and
// ChipIce differ in colour only.
const Rows Star{"..w..", ".wbw.", "wbwbw", ".wbw.", "..w.."};

// Each group starts where the one before it ends: ice 1 to 3, pop 4, lumps 5 to 7, crystals 8 and
// 9, badges 10 to 14, chips 15 and 16, bubbles 17 to 19. A picture added to a group must move the
// start of the next one.
enum Picture {
    CoinPic, IcePic, PopPic = IcePic + 3, LumpPic, CrystalPic = LumpPic + 3, BadgePic = CrystalPic + 2, ChipPic = BadgePic + 5,
    BubblePic = ChipPic + 2, PictureCount = BubblePic + 3
};

const Drawing Drawings[] = {
    {"Coin", {".ooo.", "oyhyo", "oyyyo", "oydyo", ".ooo."}, Gold},
    {"Ice0", Star, Frost},
    {"Ice1", {"b...b", ".b.b.", "..w..", ".b.b.", "b...b"}, Flake},
    {"Ice2", {"b...b", ".....", "..b..", ".....", "b...b"}, Flake},
    {"BubblePop", {"r...r", ".....", ".....", ".....", "r...r"}, Fizz},
    {"LumpSugar", SugarLump, Sugar, {96, 44, 72}},
    {"LumpFrost", {"...w...", "..wbw..", ".wbbmw.", "wbbwbmw", ".wbbmw.", "..wmw..", "...w..."}, Frost, {24, 52, 104}},
    {"LumpFizz", {".rr.rr.", "rhbrhbr", "rbbrbbr", ".rrrrr.", "rhbbbrr", "rbbbbr.", ".rrrr.."}, Fizz, FizzInk},
    {"CrySugar", {"hw", "pq"}, Sugar},
    {"CryFrost", {".w.", "wbm", ".m."}, Frost},
    {"BadgeSugar", SugarLump, Sugar, BadgeInk},
    {"BadgeFrost", {"b..b..b", ".b.b.b.", "..bbb..", "bbbwbbb", "..bbb..", ".b.b.b.", "b..b..b"}, PaleFlake, BadgeInk},
    {"BadgeHoney", {"...o...", "..olo..", ".owlmo.", ".olmmo.", "olmmmdo", "ommmddo", ".ooooo."}, Honey, BadgeInk},
    {"BadgeFizzy", {"..rrr..", ".r...r.", "r.h...r", "r.....r", "r.....r", ".r...r.", "..rrr.."}, Fizz, BadgeInk},
    {"BadgeBumper", {".y.y.y.", ".yyyyy.", "..yyy..", "...g...", "..ggg..", ".g.g.g.", "...g..."}, Bumper, BadgeInk},
    {"ChipIce", Star, Flake},
    {"ChipBubble", {".rr.", "rh.r", "r..r", ".rr."}, Fizz},
};

TexelImage Paint(const Drawing& drawing) {
    // The first row sets the width, and the others are read without a check, so none may be
    // shorter.
    TexelImage picture(int(drawing.rows[0].size()), int(drawing.rows.size()));
    for (int y = 0; y < picture.H; ++y)
        for (int x = 0; x < picture.W; ++x)
            for (const Ink& ink : drawing.inks)
                if (ink.letter == drawing.rows[std::size_t(y)][std::size_t(x)]) picture.At(x, y) = ink.color;
    return drawing.outline.a > 0 ? picture.WithOutline(drawing.outline) : picture;
}

// A thin rim, a highlight up to the left; the largest one has an outline too.
TexelImage PaintBubble(int size) {
    const int border = size == 7 ? 1 : 0;
    const float middle = float(size - 1) / 2, radius = float(size) / 2;
    TexelImage picture(size + 2 * border, size + 2 * border);
    for (int y = 0; y < picture.H; ++y)
        for (int x = 0; x < picture.W; ++x) {
            // Distances from the centre of the bubble, with up positive although y runs down the
            // picture. For size 7 the middle is 3 and the radius 3.5, so the outline takes
            // distances above 3 to 4.25, which is why it needs the border of 1.
            const float side = float(x - border) - middle, up = middle - float(y - border), away = std::hypot(side, up);
            Color32& pixel = picture.At(x, y);
            if (border && away > radius - 0.5f && away <= radius + 0.75f) pixel = FizzInk;
            else if (away > radius - 1.1f && away <= radius - 0.1f) pixel = FizzRim;
            else if (away <= radius - 1.1f) pixel = up > 0.5f && side < -0.5f && std::abs(side - up) < 2.5f && away > radius - 2.6f ? White : FizzFill;
        }
    return picture;
}

Sprite* Get(int picture) {
    static std::array<Ref<Sprite>, PictureCount> pictures;
    // The coin stands for the whole set: while its entry is empty, everything is painted.
    if (!pictures[CoinPic]) {
        for (std::size_t i = 0; i < BubblePic; ++i) pictures[i] = GardenSheet::Add(Paint(Drawings[i]), std::string("SpecialFruit") + Drawings[i].name);
        for (int i = 0; i < 3; ++i) {
            pictures[std::size_t(BubblePic + i)] = GardenSheet::Add(PaintBubble(3 + 2 * i), "SpecialFruitBubble" + std::to_string(3 + 2 * i));
        }
    }
    return pictures[std::size_t(picture)];
}
// Badge(9) gives the last badge and Badge(-1) the first.
Sprite* Get(int first, int count, int index) { return Get(first + Clamp(index, 0, count - 1)); }

} // namespace

Sprite* SpecialFruitArt::Coin() { return Get(CoinPic); }
Sprite* SpecialFruitArt::Ice(int frame) { return Get(IcePic, 3, frame); }
Sprite* SpecialFruitArt::Bubble(int size) { return Get(BubblePic, 3, size); }
Sprite* SpecialFruitArt::BubblePop() { return Get(PopPic); }
Sprite* SpecialFruitArt::Lump(int kind) { return Get(LumpPic, 3, kind); }
Sprite* SpecialFruitArt::Crystal(bool frost) { return Get(CrystalPic + frost); }
Sprite* SpecialFruitArt::Badge(int special) { return Get(BadgePic, 5, special); }
// Kind 0 borrows the coin, so the chip pictures begin with kind 1.
Sprite* SpecialFruitArt::ChipIcon(int kind) { return kind <= 0 ? Coin() : Get(ChipPic, 2, kind - 1); }
Vec2 SpecialFruitArt::ChipIconSize(int kind) { return ChipIcon(kind)->PixelRect().Size(); }

} // namespace Marrowvane
