#include "transcend/void/VoidShapes.h"

#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {

Node* VoidShapes::Pinned(Node* parent, std::string name) {
    Node* node = Node::CreateRect(std::move(name), parent);
    node->SetAnchor({0, 1});
    node->SetPivot({0, 1});
    node->SetSizeDelta({0, 0});
    return node;
}

Image* VoidShapes::Fill(Node* parent, std::string name, Color32 tone) {
    Image* image = Pinned(parent, std::move(name))->Add<Image>();
    image->SetColor(tone);
    image->takesPointers = false;
    return image;
}

void VoidShapes::Place(Node& node, float x, float y, float w, float h) {
    node.SetAnchoredPosition({x, -y});
    node.SetSizeDelta({w, h});
}

void VoidShapes::PlaceTexels(Node& node, const TexelRect& r) {
    Place(node, float(Texel * r.x), float(Texel * r.y), float(Texel * r.width), float(Texel * r.height));
}

RawImage* VoidShapes::Picture(Node* parent, std::string name, Texture* texture) {
    auto* image = Pinned(parent, std::move(name))->Add<RawImage>();
    image->SetTexture(texture);
    image->takesPointers = false;
    return image;
}

Texture* VoidShapes::DustGlyph() {
    std::vector<Color32> texels;
    for (std::string_view row : VoidGlyphs::Dust)
        for (char texel : row) texels.push_back(texel == '#' ? Color32(255, 255, 255) : Color32());
    Texture* glyph = Texture::Create(int(VoidGlyphs::Dust[0].size()), int(VoidGlyphs::Dust.size()));
    glyph->UploadTopFirst(texels);
    return glyph;
}

Texture* VoidShapes::MakeVeil() {
    constexpr Color32 clear;
    Texture* veil = Texture::Create(2, 2);
    veil->wrap = TextureWrap::Repeat;
    veil->UploadBottomFirst(std::array{TT::Ink, clear, clear, TT::Ink});
    return veil;
}

// The pattern keeps to the screen's texels wherever its part lies.
void VoidShapes::PlaceVeil(RawImage& image, const TexelRect& r, int screenH) {
    const bool on = r.width > 0 && r.height > 0;
    Show(image.GetNode(), on);
    if (!on) return;
    PlaceTexels(image.GetNode(), r);
    image.SetWindow({float(r.x) / 2, float(screenH - r.Bottom()) / 2, float(r.width) / 2, float(r.height) / 2});
}

void VoidShapes::Write(Label& label, std::string_view text, Color32 tone, Vec2 texel, bool on) {
    Show(label.GetNode(), on);
    label.SetText(text);
    label.SetColor(tone);
    label.GetNode().SetAnchoredPosition(OnCanvas(texel));
}

void VoidEdges::Make(Node* parent, const std::string& name, Color32 tone) {
    constexpr std::array names{"Top", "Bottom", "Left", "Right"};
    for (std::size_t i = 0; i < sides.size(); ++i) sides[i] = VoidShapes::Fill(parent, name + names[i], tone);
}

void VoidEdges::Place(float x, float y, float w, float h, float thickness) {
    VoidShapes::Place(sides[0]->GetNode(), x, y, w, thickness);
    VoidShapes::Place(sides[1]->GetNode(), x, y + h - thickness, w, thickness);
    VoidShapes::Place(sides[2]->GetNode(), x, y, thickness, h);
    VoidShapes::Place(sides[3]->GetNode(), x + w - thickness, y, thickness, h);
}

void VoidEdges::PlaceTexels(const TexelRect& r, int thickness) {
    constexpr int Texel = VoidShapes::Texel;
    Place(float(Texel * r.x), float(Texel * r.y), float(Texel * r.width), float(Texel * r.height), float(Texel * thickness));
}

void VoidFrame::MakeBack(Node* parent) {
    shadow.Make(parent, "Shadow", TT::Deep);
    back = VoidShapes::Fill(parent, "Back", TT::Ink);
}

void VoidFrame::Place(float x, float y, float w, float h) {
    constexpr float Shadow = 6;
    shadow.Place(x + Shadow, y + Shadow, w, h);
    VoidShapes::Place(back->GetNode(), x, y, w, h);
    rim.Place(x, y, w, h);
}

} // namespace Marrowvane
