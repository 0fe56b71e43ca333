#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "kit/TexelArt.h"

#include <string>
#include <vector>

namespace Marrowvane {

// The one texture from which the garden draws, so that hundreds of its small pictures go into one mesh.
struct GardenSheet {
    static Sprite* Add(const TexelImage& picture, std::string name);
    static Sprite* Of(Sprite* picture);  // its copy here, made once
    static Texture* Page();
};

// Many pictures of the sheet on a canvas. They are listed in every frame; the mesh is made anew only when the list changed.
class SheetPictures final : public Graphic {
public:
    static SheetPictures* Create(Node* parent, std::string name);

    void Begin() { next.clear(); }
    void Add(Sprite* picture, Vec2 centre, Vec2 size, Color32 color = {255, 255, 255}, float degrees = 0);
    void Add(Sprite* picture, Vec2 centre, Color32 color = {255, 255, 255});  // as large as it is, 3 units a pixel
    void End();

    Texture* MainTexture() const override { return GardenSheet::Page(); }
    void Fill(MeshBuilder& mesh) override;

private:
    struct Picture {
        Rect uv;
        Vec2 centre, size;
        Color32 color;
        float degrees;
        bool operator==(const Picture&) const = default;
    };
    std::vector<Picture> shown, next;
};

} // namespace Marrowvane
