#pragma once
#include "engine/picture/Renderer.h"
#include "Engine.h"
#include "kit/Mulberry.h"

#include <array>
#include <vector>

namespace Marrowvane {

// Small glints that flash around the edges of the logo, which is its parent.
class TitleLogoGlints final : public Component {
public:
    static constexpr int SortingOrder = 25, Frames = 5;
    static constexpr float FirstBurst = 0.6f;
    static constexpr Vec2 BurstInterval{2.6f, 5}, Lifetime{0.7f, 1.1f}, Padding{4, 10};  // seconds, seconds, pixels

    void Created() override;
    void Update() override;
    void Disabled() override;

private:
    struct Glint { Ref<SpriteRenderer> display; float age = 0, lifetime = 1; };
    void Burst();
    void Place(Glint& glint, const Rect& logo);
    Rect LogoBounds() const;
    float Draw(Vec2 range) { return Lerp(range.x, range.y, chance.Next()); }

    std::array<Glint, 3> pool;
    std::array<Owned<Sprite>, Frames> frames;
    std::vector<Ref<SpriteRenderer>> artwork;
    float timeUntilBurst = FirstBurst;
    Mulberry chance{0};
};

} // namespace Marrowvane
