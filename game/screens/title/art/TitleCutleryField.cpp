/*
 * Sets up a closed box of four walls around the camera's view, scatters the cutlery in it and
 * plays the sounds of its hits. Bounds come first, since Spawn draws its places from visibleRect.
 * Later each late update compares the view with the last one and, if it changed, moves the walls
 * and brings the pieces back inside. Pieces report their hits through TryPlayImpact, where one
 * time limit and three sound sources serve them all.
 */
#include "title/art/TitleCutleryField.h"

#include "platform/GameSettings.h"
#include "title/startup/BootLogo.h"
#include "title/transition/TiledSceneTransition.h"

#include <algorithm>

namespace Marrowvane {

// --- Set-up ---

void TitleCutleryField::Created() {
    camera = Camera::Main();
    chance = Mulberry(std::uint32_t(Random::RunSeed() + std::uint64_t(Time::Frame())) ^ 0x2C61);
    for (auto& source : impactSources) source = Node::Create("Impact Audio", &GetNode())->Add<SoundSource>();
    // The threshold belongs to the whole physics world, so the old value is kept for Destroyed to
    // put back.
    previousBounceThreshold = Physics::BounceThreshold();
    Physics::SetBounceThreshold(0);  // nothing here ever comes to rest
    for (std::size_t i = 0; i < walls.size(); ++i) walls[i] = Node::Create("Screen Wall", &GetNode())->Add<BoxCollider>();
    RefreshBounds();
    std::vector<Rect> taken;
    for (Sprite* sprite : SpawnPlan()) Spawn(sprite, taken);
    Physics::TakeOverPlaces();
}

// What others have set meanwhile stays.
void TitleCutleryField::Destroyed() {
    if (Approximately(Physics::BounceThreshold(), 0)) Physics::SetBounceThreshold(previousBounceThreshold);
}

void TitleCutleryField::RefreshBounds() {
    if (!camera) return;
    const Rect view = camera->WorldView(), area{view.x + EdgePadding, view.y + EdgePadding, view.width - 2 * EdgePadding, view.height - 2 * EdgePadding};
    const auto near = [](float a, float b) { return std::abs(a - b) < 0.0001f; };
    // This runs after each frame, so an unchanged view must not move walls or pieces.
    if (near(area.x, visibleRect.x) && near(area.y, visibleRect.y) && near(area.Right(), visibleRect.Right()) && near(area.Top(), visibleRect.Top())) return;
    visibleRect = area;
    const Vec2 centre = area.Centre();
    // The walls are one unit thick and centred half a unit outside, which puts their inner faces
    // right on the edges of the area. The two units added to their length below close the corners.
    const Vec2 places[] = {{area.x - 0.5f, centre.y}, {area.Right() + 0.5f, centre.y}, {centre.x, area.y - 0.5f}, {centre.x, area.Top() + 0.5f}};
    for (std::size_t i = 0; i < walls.size(); ++i) {
        walls[i]->GetNode().SetPosition(places[i]);
        walls[i]->size = i < 2 ? Vec2{1, area.height + 2} : Vec2{area.width + 2, 1};
    }
    Physics::TakeOverPlaces();
    for (const auto& piece : bodies)
        if (piece) piece->RehomeInside(area);
}

// Each sprite once, then any of them, in no order.
std::vector<Sprite*> TitleCutleryField::SpawnPlan() {
    std::vector<Sprite*> plan;
    for (const auto& sprite : cutlerySprites)
        if (sprite) plan.push_back(sprite);
    const auto pick = [&](std::size_t count) { return std::size_t(chance.NextDouble() * double(count)); };
    // Taken before the plan grows, so each extra draw is among the sprites listed once. Four
    // sprites and a spawnCount of 10 give six extra draws; a spawnCount below the number of
    // sprites leaves none out.
    const std::size_t usable = plan.size();
    while (usable > 0 && int(plan.size()) < spawnCount) plan.push_back(plan[pick(usable)]);
    // Swaps each place, from the last down, with a random one at or before it. Early pieces find
    // room more easily, so the order shouldn't favour a sprite.
    for (std::size_t n = plan.size(); n > 1; --n) std::swap(plan[n - 1], plan[pick(n)]);
    return plan;
}

void TitleCutleryField::Spawn(Sprite* sprite, std::vector<Rect>& taken) {
    constexpr int attempts = 80;
    constexpr float margin = 0.08f;
    // The upright box around the turned sprite: one of 2 by 0.5 at 90 degrees needs 0.5 by 2.
    const float angle = Draw(0, 360), c = std::abs(std::cos(angle * DegToRad)), s = std::abs(std::sin(angle * DegToRad));
    const Vec2 size = sprite->Bounds().Size(), box{c * size.x + s * size.y, s * size.x + c * size.y};
    const auto free = [&](const Rect& place) {
        return std::none_of(taken.begin(), taken.end(), [&](const Rect& other) {
            return place.x < other.Right() && other.x < place.Right() && place.y < other.Top() && other.y < place.Top();
        });
    };
    Vec2 at;
    Rect place;
    // If all 80 tries overlap something, the last place is used all the same, so a crowded screen
    // still gets its pieces.
    for (int i = 0; i < attempts; ++i) {
        at = {Draw(visibleRect.x + box.x / 2, visibleRect.Right() - box.x / 2), Draw(visibleRect.y + box.y / 2, visibleRect.Top() - box.y / 2)};
        // Places in taken have this margin too, so two that don't overlap leave at least 0.16
        // units between the boxes.
        place = {at.x - box.x / 2 - margin, at.y - box.y / 2 - margin, box.x + 2 * margin, box.y + 2 * margin};
        if (free(place)) break;
    }
    taken.push_back(place);

    Node* node = Node::Create("Cutlery " + sprite->name, &GetNode());
    node->SetPosition({at, GetNode().Position().z});
    node->SetAngle(angle);
    auto* piece = node->Add<TitleCutleryBody>();
    const float heading = Draw(0, 2 * Pi), speed = Draw(1.1f, 1.6f), spin = Draw(12, 35);
    // These ranges lie within the limits of TitleCutleryBody, so its clamping doesn't change them.
    piece->Configure(*this, sprite, Vec2{std::cos(heading), std::sin(heading)} * speed, chance.Next() < 0.5f ? -spin : spin, SortingOrder);
    bodies.push_back(piece);
}

// --- Clinks ---

// The harder, the louder and the lower.
TitleCutleryField::Clink TitleCutleryField::EvaluateImpactAudio(float relativeSpeed) {
    // A hit at 3.325, midway between 0.65 and 6, gets a volume of 0.125 and a pitch of 0.99 before
    // the jitter.
    const float t = InverseLerp(TitleCutleryBody::MinimumImpactSpeed, TitleCutleryBody::FullImpactSpeed, relativeSpeed);
    return {Lerp(0.09f, 0.16f, t), Lerp(1.06f, 0.92f, t)};
}

bool TitleCutleryField::TryPlayImpact(float relativeSpeed) {
    // The interval holds for all pieces together, so a meeting that both of them report is heard
    // once.
    if (!impactClip || relativeSpeed < TitleCutleryBody::MinimumImpactSpeed || Time::Real() - lastImpactSoundTime < double(ImpactSoundInterval)
        || BootLogo::Showing() || TiledSceneTransition::IsRunning())
        return false;
    const Clink clink = EvaluateImpactAudio(relativeSpeed);
    SoundSource* source = impactSources[nextImpactSource];
    // The sources take turns, as the pitch is set on the source and could bend a clink that still
    // sounds there.
    nextImpactSource = (nextImpactSource + 1) % impactSources.size();
    source->pitch = clink.pitch + Draw(-ImpactPitchJitter, ImpactPitchJitter);
    source->PlayOneShot(impactClip, clink.volume * GameSettings::SfxVolume());
    lastImpactSoundTime = Time::Real();
    return true;
}

} // namespace Marrowvane
