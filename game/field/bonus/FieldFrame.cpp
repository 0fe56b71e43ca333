#include "bonus/FieldFrame.h"

#include "engine/core/Assets.h"
#include "engine/core/Mix.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"
#include "bonus/CrepeDimension.h"
#include "kit/FruitGrid.h"

namespace Marrowvane {

FieldFrame::FieldFrame() = default;
FieldFrame::~FieldFrame() = default;

Material* FieldFrame::Look() const { return material; }

bool FieldFrame::Build(Node& parent, const std::string& name, int order) {
    const Material* look = Assets::Load<Material>("Materials/" + name);
    if (!look) return false;
    material = look->Copy();
    material->name = name + " (Instance)";
    strips = Mesh::Create();
    view = Node::Create(name, &parent)->Add<MeshRenderer>();
    view->mesh = strips.Get();
    view->SetOrder(order);
    view->SetEnabled(false);
    return true;
}

bool FieldFrame::Show(const ShaderId& edges) {
    Vec4 field;
    Vec2 middle, size;
    if (!view) return false;
    if (!CrepeDimension::FieldTexelRect(field, middle, size)) return Hide(), false;
    material->SetVector(edges, field);
    const auto [corner, texels] = FruitGrid::Now();
    view->GetNode().SetPosition(corner + Vec2{field.x, field.y} / texels);
    view->GetNode().SetLocalScale(Vec2{1, 1} / texels);
    FitStrips({field.z - field.x, field.w - field.y});
    if (!view->EnabledSelf()) view->SetEnabled(true);
    return true;
}

void FieldFrame::FitStrips(Vec2 field) {
    if (std::exchange(fitted, field) == field) return;
    painted = 0;
    constexpr float AtTop = 36, Elsewhere = 20;  // texels into the field: drips of honey below the crepe's border reach deepest
    const float top = std::min(AtTop, field.y / 2), low = std::min(Elsewhere, field.y / 2), side = std::min(Elsewhere, field.x / 2), high = field.y - top - low;
    if (!picture || float(picture->Width()) < field.x || float(picture->Height()) < field.y) {
        constexpr int spare = 16;  // a shake moves the field's edges by a texel
        picture = Texture::CreateTarget(int(field.x) + spare, int(field.y) + spare);
        view->Values().SetTexture("_MainTex", picture);
    }
    const Vec2 size = picture->Size();
    strips->Clear();
    for (const Rect& strip : {Rect{0, field.y - top, field.x, top}, Rect{0, 0, field.x, low}, Rect{0, low, side, high}, Rect{field.x - side, low, side, high}})
        strips->AddQuad(strip, {strip.x / size.x, strip.y / size.y, strip.width / size.x, strip.height / size.y}, {255, 255, 255});
    strips->Changed();
}

void FieldFrame::Paint() {
    if (!picture || !Picture::DrawsThisFrame()) return;
    const Affine& place = view->GetNode().ToWorld();
    Mix now;  // in a pause it stays as it is
    now.Add(Picture::StateOf(*material));
    now.AddFields(place);
    if (std::exchange(painted, now.Sum()) == now.Sum()) return;
    DirectDrawing drawing(*picture);
    drawing.Projection({place.tx, place.ty, place.a * float(picture->Width()), place.d * float(picture->Height())});
    drawing.Draw(*strips, *material, 0, place);
}

void FieldFrame::Hide() {
    if (view && view->EnabledSelf()) view->SetEnabled(false);
}

} // namespace Marrowvane
