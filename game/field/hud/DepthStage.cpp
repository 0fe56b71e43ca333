/*
 * Draws the layers as flat quads with copies of the field's material and has a camera of its own
 * render them into a texture for the drawer's image. The first Draw that finds a source material
 * builds the stage; each later one adapts the texture's size, redraws the shaft's mask if needed
 * and lays out the bands. Bands and materials are kept from frame to frame, materials by fruit and
 * surface. Rest stops the camera until the next Draw.
 */
#include "hud/DepthStage.h"

#include "hud/DepthTable.h"
#include "kit/SurfaceShader.h"
#include "run/LevelTable.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {

namespace {

constexpr int Layer = 30, MaskPixels = 2;  // of the shaft's mask, a texel
// The picture uses only the first 36 * 2 = 72 columns.
constexpr int MaskWidth = 128;  // with room to spare: a power of two like that of the field, or drivers make programs of its own for it
constexpr float WorldTexel = 1 / 36.f;
constexpr Rect Column{-400, 0, DepthStage::Width * WorldTexel, DepthStage::Height * WorldTexel};  // in the world, where nobody looks

} // namespace

void DepthStage::Build() {
    stage = Node::Create("DepthDrawerStage");
    camera = Node::Create("DepthDrawerCamera", stage)->Add<Camera>();
    camera->GetNode().SetPosition(Vec3(Column.Centre(), -10));
    camera->halfHeight = Column.height / 2;
    camera->background = Color::Clear();
    // The camera sees this layer alone, so AddBand must put each new band on it.
    camera->layers = 1u << Layer;
    camera->order = -3;  // before the main one

    // All bands share this unit quad and get their size by scaling.
    quad = Mesh::Create();
    quad->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    quad->bounds = {0, 0, 1, 1};  // so that no other camera draws it
    quad->Changed();
    shaft = Texture::Create(MaskWidth, Height * MaskPixels, TextureFormat::Rgba8, Filter::Bilinear);
    shaft->name = "DepthDrawerShaft";
}

void DepthStage::Resize(RawImage& image, int pixels) {
    // A new target is needed only when the pixels per texel change. Camera and image must then
    // both be given the new one, or the image would keep showing the old picture.
    if (picture && pixels == texelPixels) return;
    texelPixels = pixels;
    picture = Texture::CreateTarget(Width * pixels, Height * pixels, SurfaceRenderer::PictureFormat());
    if (!picture) picture = Texture::CreateTarget(Width * pixels, Height * pixels);
    camera->target = picture.Get();
    image.SetTexture(picture);
}

void DepthStage::Draw(RawImage& image, const DepthTable& table, const DepthRows& rows, int revealed, float dugRow, int pixels) {
    const SurfaceRenderer* surface = SurfaceRenderer::Instance;
    // Without a source material there is nothing to copy, so the image is hidden before anything
    // is built.
    const bool can = surface && surface->SourceMaterial();
    if (image.EnabledSelf() != can) image.SetEnabled(can);
    if (!can) return;
    if (!stage) Build();
    Resize(image, pixels);
    camera->SetEnabled(true);
    DigShaft(dugRow);

    used = 0;
    for (int g = 0; g <= revealed; ++g) {
        const DepthTable::Group& group = table.groups[std::size_t(g)];
        // A narrow group is one band with its last level's fruit; a wide one gets a band for each
        // level.
        if (!rows.Wide(table, g)) AddBand(group.lastFruit, group.surface, rows.Top(g), rows.Bottom(g));
        else
            for (int level = group.first; level <= group.last; ++level)
                AddBand(table.levels[std::size_t(level)]->fruit, group.surface, rows.levels[std::size_t(level)], rows.levels[std::size_t(level) + 1]);
    }
    // Bands left from a frame that needed more are switched off but kept for reuse.
    for (std::size_t i = used; i < bands.size(); ++i) bands[i]->SetEnabled(false);
}

void DepthStage::Rest() {
    if (camera) camera->SetEnabled(false);
}

void DepthStage::AddBand(const FruitDef* fruit, const SurfaceDef* surface, float top, float bottom) {
    // Neighbours round the same border to the same pixel, so they meet without gap or overlap: at
    // 3 pixels a texel, row 10.4 becomes pixel 31 for both. A band that rounds to no height is
    // skipped.
    const int first = RoundToInt(top * float(texelPixels)), end = RoundToInt(bottom * float(texelPixels));
    if (!fruit || first >= end || !SurfaceRenderer::Instance->CanPreview(surface)) return;
    if (used == bands.size()) {
        Node* node = Node::Create("Band", stage);
        node->layer = Layer;
        bands.emplace_back(node->Add<MeshRenderer>());
        bands.back()->mesh = quad.Get();
    }
    MeshRenderer& band = *bands[used++];
    // The lookup makes an empty entry for a new pair, which is filled just below; bands of the
    // same look share one material.
    Owned<Material>& material = materials[{fruit, surface}];
    if (!material) {
        material = SurfaceRenderer::Instance->SourceMaterial()->Copy();
        Configure(material, fruit, surface);
    }
    band.SetMaterial(material);
    band.SetEnabled(true);
    const float unit = WorldTexel / float(texelPixels), height = float(end - first) * unit;
    // Rows count downwards but the world's y goes up, and the quad's origin is its lower left
    // corner, hence the height is subtracted too.
    band.GetNode().SetPosition(Vec3(Column.x, Column.Top() - float(first) * unit - height));
    band.GetNode().SetLocalScale({Column.width, height});
}

void DepthStage::Configure(Material* material, const FruitDef* fruit, const SurfaceDef* surface) const {
    SurfaceRenderer::Instance->ConfigurePreview(material, fruit, surface, Column);
    material->SetTexture(SurfaceShader::ErosionMaskTex, shaft);
    // The rectangle is stretched by 128 / 72, so that the 72 used columns cover exactly the column
    // of earth.
    material->SetVector(SurfaceShader::MaskRect, {Column.x, Column.y, Column.width * MaskWidth / (Width * MaskPixels), Column.height});
    material->SetVector(SurfaceShader::MaskTexel, {1.f / float(shaft->Width()), 1.f / float(shaft->Height()), 0, 0});
}

// Materials are configured only when made, so a change of tier has to go through all the kept
// ones.
void DepthStage::TierChanged() {
    if (!SurfaceRenderer::Instance) return;
    for (auto& [look, material] : materials) Configure(material, look.first, look.second);
}

// To the field's shader the shaft is a place where the skin was torn.
void DepthStage::DigShaft(float dugRow) {
    // Only whole rows can be open, so the mask changes only when the rounded row does: 10.2 and
    // 10.9 both open rows 4 to 10. This spares most frames the rewrite and upload.
    const int row = CeilToInt(dugRow);
    if (row == shaftRow) return;
    shaftRow = row;
    for (int y = 0; y < shaft->Height(); ++y)
        for (int x = 0; x < shaft->Width(); ++x) {
            // The texture's first row is the bottom one, so depth is counted back from the top: y
            // 239 is depth 0.
            const int column = x / MaskPixels, depth = Height - 1 - y / MaskPixels;
            const bool open = column >= ShaftLeft && column < ShaftRight && depth >= 4 && float(depth) < dugRow;
            shaft->Pixels()[std::size_t(y * shaft->Width() + x)] = open ? Color32(255, 0, 0) : Color32();
        }
    shaft->Apply();
}

} // namespace Marrowvane
