/*
 * Reduces sprites to four tones by brightness and plots them in the void's colours. Get loads and
 * reduces a picture when its name is first asked for, and Draw sends each stored tone through a
 * Map, so one stored picture serves every look.
 */
#include "transcend/void/TranscendBoardArt.h"

#include "engine/core/Assets.h"
#include "engine/picture/Sprite.h"

#include <map>
#include <string>

namespace Marrowvane {
namespace {

using Art = TranscendBoardArt::Art;

// Mid grey 128 has a light of about 0.502, which reaches 0.22 and 0.5 but not 0.75: tone 2.
std::int8_t ToneOf(Color32 c) {
    constexpr int Opaque = 100;
    if (c.a < Opaque) return -1;
    const float light = (0.299f * float(c.r) + 0.587f * float(c.g) + 0.114f * float(c.b)) / 255;
    return std::int8_t(CountReached(light, {0.22f, 0.5f, 0.75f}));
}

} // namespace

Art TranscendBoardArt::Reduce(const Sprite& picture) {
    const Texture* texture = picture.GetTexture();
    const Rect& r = picture.PixelRect();
    const int x = RoundToInt(r.x), y = RoundToInt(r.y), w = RoundToInt(r.width), h = RoundToInt(r.height);
    if (!texture || !texture->Readable() || w < 1 || h < 1 || x < 0 || y < 0 || x + w > texture->Width() || y + h > texture->Height()) return {};
    Art art{w, h, {}};
    art.Tones.reserve(std::size_t(w) * std::size_t(h));
    // The last row goes first, because texture rows count from the bottom and Tones from the top.
    for (int row = h - 1; row >= 0; --row)
        for (int column = 0; column < w; ++column) art.Tones.push_back(ToneOf(texture->Pixel(x + column, y + row)));
    return art;
}

const Art* TranscendBoardArt::Get(std::string_view name) {
    static std::map<std::string, Art, std::less<>> arts;
    if (name.empty()) return nullptr;
    auto found = arts.find(name);
    if (found == arts.end()) {
        const Sprite* picture = Assets::Load<Sprite>("Art/Tree/" + std::string(name));
        if (!picture) Log::Warning("[TranscendBoardArt] '{}' 그림을 못 찾았다 — 그림 없이 그린다", name);
        // A missing picture is stored as an empty Art, so it is searched for and warned about
        // once. Map entries don't move, so pointers given out stay good.
        found = arts.emplace(std::string(name), picture ? Reduce(*picture) : Art()).first;
    }
    return found->second.W > 0 ? &found->second : nullptr;
}

void TranscendBoardArt::Draw(TexelBuffer& to, const Art* art, int x, int y, const Map& map) {
    if (!art) return;
    for (int i = 0; i < int(art->Tones.size()); ++i) {
        const int tone = art->Tones[std::size_t(i)];
        if (tone >= 0) to.Plot(x + i % art->W, y + i / art->W, TT::Tone[map[std::size_t(tone)]]);
    }
}

} // namespace Marrowvane
