#pragma once

#include "Engine.h"

namespace Engine {
class Material;
class Mesh;
class MeshRenderer;
struct ShaderId;
}

namespace Marrowvane {

// What a shader draws along the edges of the visible field, in the field's own texels.
class FieldFrame {
public:
    FieldFrame();
    ~FieldFrame();
    bool Build(Node& parent, const std::string& name, int order);  // false when Materials/name is missing
    bool Built() const { return bool(view); }
    Material* Look() const;

    bool Show(const ShaderId& edges);  // tells the shader where the field is; false, and hidden, where there is none to see
    void Hide();

private:
    void FitStrips(Vec2 field);

    Owned<Material> material;
    Owned<Mesh> strips;  // along the edges: beyond them there is never anything to see
    Vec2 fitted;         // to a field of so many texels
    Ref<MeshRenderer> view;
};

} // namespace Marrowvane
