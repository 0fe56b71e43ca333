#pragma once

#include "Engine.h"

namespace Engine {
class Material;
class Mesh;
class MeshRenderer;
class Texture;
struct ShaderId;
}

namespace Marrowvane {

// What a shader draws along the edges of the visible field, in the field's own texels. Each is worked out once, in a picture of
// that size.
class FieldFrame {
public:
    FieldFrame();
    ~FieldFrame();
    bool Build(Node& parent, const std::string& name, int order);  // false when Materials/name is missing
    bool Built() const { return bool(view); }
    Material* Look() const;

    bool Show(const ShaderId& edges);  // tells the shader where the field is; false, and hidden, where there is none to see
    void Paint();  // when the shader has been told the rest
    void Hide();

private:
    void FitStrips(Vec2 field);

    Owned<Material> material;
    Owned<Mesh> strips;  // along the edges: beyond them there is never anything to see
    Vec2 fitted;         // to a field of so many texels
    Owned<Texture> picture;
    std::uint64_t painted = 0;  // what the picture shows
    Ref<MeshRenderer> view;
};

} // namespace Marrowvane
