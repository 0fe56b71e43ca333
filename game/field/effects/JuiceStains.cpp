/*
 * Shows juice stains from a fixed pool of sprites. Add reserves a place and a time, and Step
 * reveals the stain when that time comes, grows it through three pictures and fades it. Build must
 * run before either, as it makes the renderers.
 */
#include "effects/JuiceStains.h"

#include "engine/picture/Renderer.h"
#include "effects/art/FxArt.h"

namespace Marrowvane {

void JuiceStains::Build(Node& parent) {
    Node* group = Node::Create("Stains", &parent);
    for (Stain& stain : stains) {
        stain.renderer = Node::Create("Stain", group)->Add<SpriteRenderer>();
        stain.renderer->SetOrder(Order);
        stain.renderer->SetEnabled(false);
    }
}

void JuiceStains::Add(Vec2 at, Size size, double appears, float life, Color color) {
    // Takes the first free place, or else the stain with the earliest birth.
    Stain* place = &stains[0];
    for (Stain& stain : stains) {
        if (!stain.alive) {
            place = &stain;
            break;
        }
        if (stain.born < place->born) place = &stain;
    }
    *place = {place->renderer, true, appears, std::max(life, 0.5f), size, Random::Range(0, 3), -1, color};
    place->renderer->GetNode().SetPosition(at);
    place->renderer->flipX = Random::Value() < 0.5f;
    // Hidden until Step first picks a picture, for its time may still lie ahead.
    place->renderer->SetEnabled(false);
}

void JuiceStains::Step() {
    constexpr float Alpha = 0.5f, StepSeconds = 0.04f, DryingShare = 0.45f;
    const double now = Time::Real();
    for (Stain& stain : stains) {
        if (!stain.alive || now < stain.born) continue;
        const float age = float(now - stain.born);
        if (age >= stain.life) {
            stain.alive = false;
            stain.renderer->SetEnabled(false);
            continue;
        }
        // The picture changes at 0.04 and 0.08 seconds and then stays. It is set only on a change.
        if (const int step = std::min(int(age / StepSeconds), 2); step != stain.shown) {
            stain.shown = step;
            stain.renderer->SetSprite(FxArt::Stain(stain.size, stain.variant, step));
            stain.renderer->SetEnabled(true);
        }
        // Drying takes the last 45 percent: a life of 2 holds alpha 0.5 until 1.1 seconds and is
        // at 0.25 by 1.55.
        stain.renderer->color = stain.color.WithAlpha(Alpha * Clamp01((stain.life - age) / (stain.life * DryingShare)));
    }
}

void JuiceStains::Clear() {
    for (Stain& stain : stains)
        if (std::exchange(stain.alive, false)) stain.renderer->SetEnabled(false);
}

} // namespace Marrowvane
