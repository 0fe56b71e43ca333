#include "bonus/FieldFrame.h"

#include "engine/core/Assets.h"
#include "engine/picture/Renderer.h"
#include "bonus/CrepeDimension.h"

namespace Marrowvane {

FieldFrame::FieldFrame() = default;
FieldFrame::~FieldFrame() = default;

Material* FieldFrame::Look() const { return material; }

bool FieldFrame::Build(Node& parent, const std::string& name, int order) {
    const Material* look = Assets::Load<Material>("Materials/" + name);
    if (!look) return false;
    material = look->Copy();
    material->name = name + " (Instance)";
    quad = Mesh::Create();
    quad->AddQuad({-0.5f, -0.5f, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    quad->Changed();
    view = Node::Create(name, &parent)->Add<MeshRenderer>();
    view->mesh = quad.Get();
    view->SetMaterial(material);
    view->SetOrder(order);
    view->SetEnabled(false);
    return true;
}

bool FieldFrame::Show(const ShaderId& edges) {
    Vec4 field;
    Vec2 middle, size;
    if (!view) return false;
    if (!CrepeDimension::FieldTexelRect(field, middle, size)) return Hide(), false;
    view->GetNode().SetPosition(middle);
    view->GetNode().SetLocalScale(size);
    material->SetVector(edges, field);
    if (!view->EnabledSelf()) view->SetEnabled(true);
    return true;
}

void FieldFrame::Hide() {
    if (view && view->EnabledSelf()) view->SetEnabled(false);
}

} // namespace Marrowvane
