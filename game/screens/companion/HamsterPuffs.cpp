/*
 * Plays short dust clouds from a fixed ring of images. Kick claims the next slot and notes time,
 * place and direction; Step works out picture and position from the puff's age alone, so a puff
 * stays behind while the hamster runs on. If Build finds no usable size it makes no images, and
 * the other methods then have nothing to show.
 */
#include "companion/HamsterPuffs.h"

#include "kit/UiMotion.h"

#include <string_view>

namespace Marrowvane {

namespace {

constexpr double PictureSeconds = 0.12;
constexpr Color32 Light{255, 248, 236}, Shade{205, 190, 172};

using Rows = std::vector<std::string_view>;
// Rows within one picture must be equally long, because Draw takes the width from the first.
const Rows Pictures[] = {
    {" ll ", "llll", "lsss", " ss "},
    {" l  l ", "l    s", " s  s "},
    {"l    s"},
};

Texture* Draw(const Rows& rows) {
    const int width = int(rows[0].size());
    std::vector<Color32> pixels;
    for (std::string_view row : rows)
        for (char c : row) pixels.push_back(c == 'l' ? Light : c == 's' ? Shade : Color32{0, 0, 0, 0});
    Texture* texture = Texture::Create(width, int(rows.size()));
    texture->name = "DiVirPuff";
    texture->UploadTopFirst(pixels);
    return texture;
}

} // namespace

void HamsterPuffs::Build(const HamsterFrame& hamster, int order, float pixelsPerUnit) {
    frame = hamster;
    // Step divides by the texel size, so without a positive one no puffs are made.
    if (frame.Texel() <= 0) return;
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        pictures[i].texture = Draw(Pictures[i]);
        // The pivot at the bottom centre keeps pictures of 4, 3 and 1 rows standing on the same
        // ground.
        pictures[i].sprite = Sprite::Create(pictures[i].texture, {0.5f, 0}, pixelsPerUnit);
    }
    for (Puff& puff : puffs) {
        puff.image = frame.NewImage("DiVirPuff", pictures[0].sprite, Color::White(), {0.5f, 0});
        puff.image->GetNode().SetSiblingIndex(order);
        puff.image->GetNode().SetActive(false);
    }
}

void HamsterPuffs::Kick(Vec2 runDirection) {
    if (!puffs[0].image || UiMotion::Reduced()) return;
    constexpr Vec2 leftSole{39, 45}, rightSole{26, 45};
    leftFoot = !leftFoot;
    Puff& puff = puffs[next];
    // The ring goes round, so when all slots are busy the oldest puff is taken over.
    next = (next + 1) % puffs.size();
    puff.alive = true;
    puff.born = Time::Real();
    puff.back = -runDirection;
    // Starts four pixels behind the sole, given a runDirection of length 1: running along {1, 0},
    // that is four to the left.
    puff.at = frame.ToArt(leftFoot ? leftSole : rightSole) + puff.back * 4 * frame.Texel();
}

// With each picture a pixel back and one up.
void HamsterPuffs::Step() {
    for (Puff& puff : puffs) {
        if (!puff.image || !puff.alive) continue;
        const int picture = FloorToInt((Time::Real() - puff.born) / PictureSeconds);
        // After three pictures, 0.36 s, the puff ends, and its image is switched off in this same
        // pass.
        puff.alive = picture < int(pictures.size());
        Node& node = puff.image->GetNode();
        node.SetActive(puff.alive);
        if (!puff.alive) continue;
        Sprite* sprite = pictures[std::size_t(picture)].sprite;
        puff.image->SetSprite(sprite);
        node.SetSizeDelta(sprite->PixelRect().Size() * frame.Texel());
        const Vec2 pixel = puff.at / frame.Texel() + (puff.back + Vec2{0, 1}) * float(picture);
        // Rounded after the shift, so that slanting runs also keep the dust on whole pixels.
        node.SetAnchoredPosition(Vec2{Round(pixel.x), Round(pixel.y)} * frame.Texel());
    }
}

void HamsterPuffs::Clear() {
    for (Puff& puff : puffs) {
        puff.alive = false;
        if (puff.image) puff.image->GetNode().SetActive(false);
    }
}

void HamsterPuffs::SetMaterial(Material* material) {
    for (Puff& puff : puffs)
        if (puff.image) puff.image->SetMaterial(material);
}

} // namespace Marrowvane
