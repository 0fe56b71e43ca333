/*
 * Copies pictures into one shared texture and draws whole lists of them as a single mesh. Of
 * copies a sprite once and finds it by its id afterwards, and Page gives the texture all the
 * copies lie on. A SheetPictures collects its list between Begin and End, and End marks the mesh
 * only if the list differs from the one shown. Fill then makes a quad for each picture. Since the
 * mesh is drawn with the sheet's texture, the sprites given to Add must come from the sheet, or
 * their texture coordinates point at the wrong picture.
 */
#include "garden/GardenSheet.h"

#include "effects/art/GardenSprites.h"
#include "kit/RuntimeSheet.h"
#include "kit/UiMotion.h"

#include <unordered_map>

namespace Marrowvane {

Sprite* GardenSheet::Add(const TexelImage& picture, std::string name) {
    static RuntimeSheet sheet("GardenShelf", 512);
    std::vector<Color32> bottomFirst(picture.Px.size());
    // Turns the rows upside down: in a picture four rows high, row 0 goes to row 3.
    for (int y = 0; y < picture.H; ++y)
        for (int x = 0; x < picture.W; ++x) bottomFirst[std::size_t((picture.H - 1 - y) * picture.W + x)] = picture.At(x, y);
    return sheet.Add(bottomFirst, picture.W, picture.H, {0.5f, 0.5f}, 36, std::move(name));
}

Sprite* GardenSheet::Of(Sprite* picture) {
    static std::unordered_map<std::int64_t, Ref<Sprite>> copies;
    if (!picture) return nullptr;
    // Looking it up makes an empty entry. If the pixels can't be had it stays empty, and the next
    // call tries again.
    Ref<Sprite>& copy = copies[picture->Id()];
    if (!copy)
        if (const TexelImage* pixels = TexelImage::Of(picture)) copy = Add(*pixels, picture->name);
    return copy;
}

Texture* GardenSheet::Page() {
    Sprite* any = Of(GardenSprites::White());
    return any ? any->GetTexture() : nullptr;
}

SheetPictures* SheetPictures::Create(Node* parent, std::string name) {
    Node* node = Node::CreateRect(std::move(name), parent);
    auto* pictures = node->Add<SheetPictures>();
    pictures->takesPointers = false;
    pictures->onWholePixels = true;
    return pictures;
}

void SheetPictures::Add(Sprite* picture, Vec2 centre, Vec2 size, Color32 color, float degrees) {
    // What couldn't be seen isn't listed, so it neither costs a quad nor makes the list differ.
    if (picture && color.a > 0 && size.x > 0 && size.y > 0) next.push_back({picture->UvRect(), centre, size, color, degrees});
}
void SheetPictures::Add(Sprite* picture, Vec2 centre, Color32 color) {
    if (picture) Add(picture, centre, picture->PixelRect().Size() * UiMotion::Texel, color);
}

void SheetPictures::End() {
    if (next == shown) return;
    // After the swap next holds the old list, which Begin clears while its memory is used again.
    std::swap(next, shown);
    MarkMesh();
}

void SheetPictures::Fill(MeshBuilder& mesh) {
    mesh.Clear();
    for (const Picture& picture : shown) {
        if (picture.degrees == 0) {
            mesh.AddQuad(Rect::Around(picture.centre, picture.size), picture.color, picture.uv);
            continue;
        }
        const std::size_t first = mesh.vertices.size();
        // Built around the origin, because the turn must be about the picture's own middle; the
        // transform then carries the four new corners to their place.
        mesh.AddQuad(Rect::Around({}, picture.size), picture.color, picture.uv);
        const Affine turned = Affine::Place(picture.centre, picture.degrees, {1, 1});
        for (std::size_t i = first; i < first + 4; ++i) mesh.vertices[i].position = turned.Apply(mesh.vertices[i].position.XY());
    }
}

} // namespace Marrowvane
