/*
 * Runs the small moving things of the credits: chips, sweat, and a painted sky with sparkles. Each
 * Build makes its images up front and keeps the stage, so it has to come before the other calls.
 * New bits take the slots of a fixed ring in turn, and an active node is what marks a slot as in
 * flight. Tick moves those, hides the ones that are done, and hands stage positions, with y
 * upwards, to the stage for placing.
 */
#include "story/ending/CreditsBits.h"

#include "engine/core/Assets.h"
#include "engine/picture/Drawing.h"
#include "effects/art/FxArt.h"
#include "kit/PixelSprites.h"
#include "story/ending/CreditsStage.h"

namespace Marrowvane {
namespace {

// The next one of a ring.
template <class Ring> auto& Next(Ring& ring, std::size_t& next) { return ring[next++ % ring.size()]; }

bool Shown(const Ref<Image>& image) { return image && image->GetNode().ActiveSelf(); }

} // namespace

// --- Chips ---

constexpr float ChipSize = 5;

void CreditsChips::Build(CreditsStage& onStage, Node* layer) {
    stage = &onStage;
    for (bool large : {false, true}) {
        Texture* sheet = FxArt::Chips(large).picture;
        // The sheet is cut into cells 5 wide, and a narrower rest is ignored: 32 pixels give 6
        // shapes. Without a sheet there are no shapes, and Burst does nothing.
        for (float x = 0; sheet && x + ChipSize <= float(sheet->Width()); x += ChipSize) shapes.emplace_back(Sprite::Create(sheet, {x, 0, ChipSize, ChipSize}));
    }
    // Six random pixels are tried for each fruit, and those less than half opaque are dropped.
    // Repeats stay in, so a fruit's common colours are also the likelier ones for its chips.
    for (const CreditsStage::Fruit& fruit : stage->fruits)
        for (int i = 0; i < 6; ++i)
            if (const Color32 pixel = fruit.pixels[std::size_t(stage->chance.Below(int(fruit.pixels.size())))]; pixel.a >= 128) colors.push_back(pixel);
    // Burst picks an index below the number of colours, so there must be at least one.
    if (colors.empty()) colors.push_back(Color::White());
    Node* root = CreditsStage::AddRoot(layer, "Chips");
    for (CreditsBit& chip : chips) chip.image = stage->Add(root, "Chip", shapes.empty() ? nullptr : shapes[0].Get(), {ChipSize, ChipSize}, {0, 0});
}

void CreditsChips::Burst(Vec2 at, int count, float power) {
    if (shapes.empty()) return;
    for (int i = 0; i < count; ++i) {
        // When more than 40 chips are wanted at once, the ones thrown first are taken out of their
        // flight and start again.
        CreditsBit& chip = Next(chips, next);
        chip.at = at + Vec2{stage->Chance(-6, 6), stage->Chance(-2, 3)};
        chip.velocity = Vec2{stage->Chance(-60, 60), stage->Chance(90, 175)} * power;
        chip.life = stage->Chance(0.45f, 0.8f);
        chip.image->SetSprite(shapes[std::size_t(stage->chance.Below(int(shapes.size())))]);
        chip.image->SetColor(colors[std::size_t(stage->chance.Below(int(colors.size())))]);
        chip.image->GetNode().SetActive(true);
        // A chip's position is its middle, but its image is placed by the lower left corner, so
        // half its size comes off here and in Tick.
        stage->Place(chip.image->GetNode(), chip.at - Vec2{ChipSize, ChipSize} / 2);
    }
}

void CreditsChips::Tick(float dt) {
    constexpr float gravity = 420;
    for (CreditsBit& chip : chips) {
        if (!Shown(chip.image)) continue;
        // Speed changes before position. At power 1 the fastest chip, 175 up, rises about 175² /
        // (2 × 420) = 36 pixels.
        chip.velocity.y -= gravity * dt;
        chip.life -= dt;
        chip.at += chip.velocity * dt;
        // The ground counts only on the way down, so a chip that starts inside the pile can still
        // fly out of it. It vanishes 4 pixels below the surface.
        if (chip.life <= 0 || (chip.velocity.y < 0 && chip.at.y < CreditsStage::Ground(chip.at.x) - 4)) chip.image->GetNode().SetActive(false);
        else stage->Place(chip.image->GetNode(), chip.at - Vec2{ChipSize, ChipSize} / 2);
    }
}

// --- Sweat ---

void CreditsSweat::Build(CreditsStage& onStage, Node* layer) {
    stage = &onStage;
    for (CreditsBit& drop : drops) drop.image = stage->Add(layer, "Sweat", stage->art.sweat, {0.5f, 0.2f});
}

void CreditsSweat::Emit(float dt, Vec2 head, float interval) {
    wait -= dt;
    if (wait > 0) return;
    // The wait is set anew, not added to, so a long frame brings one drop and not a burst to catch
    // up.
    wait = interval;
    CreditsBit& drop = Next(drops, next);
    if (!drop.image) return;
    // Drops leave to the left and the right in turn. The same sign is used for place and speed, so
    // each flies away from the head.
    side = -side;
    drop.at = head + Vec2{side * stage->Chance(5, 9), -stage->Chance(3, 8)};
    drop.velocity = {side * stage->Chance(18, 40), stage->Chance(35, 65)};
    drop.life = 0.55f;
    drop.image->GetNode().SetActive(true);
}

void CreditsSweat::Tick(float dt) {
    constexpr float gravity = 300, fading = 0.15f;
    for (CreditsBit& drop : drops) {
        if (!Shown(drop.image)) continue;
        drop.velocity.y -= gravity * dt;
        drop.life -= dt;
        drop.at += drop.velocity * dt;
        Node& node = drop.image->GetNode();
        if (drop.life <= 0) {
            node.SetActive(false);
            continue;
        }
        // The last 0.15 seconds fade in thirds: with 0.08 left, 1.6 rounds to 2, which gives an
        // alpha of 2/3.
        drop.image->SetRenderAlpha(drop.life >= fading ? 1 : Round(drop.life / fading * 3) / 3);
        // The drop points along its flight. Straight down is -90 degrees, so adding 90 leaves the
        // picture unturned when it falls.
        node.SetLocalAngle(std::atan2(drop.velocity.y, drop.velocity.x) * RadToDeg + 90);
        stage->Place(node, drop.at);
    }
}

// --- The backdrop ---

constexpr float StarSize = 5;
constexpr Color StarColors[] = {{1, 1, 1, 0.95f}, {1, 0.84f, 0.92f, 0.92f}};

void CreditsBackdrop::Build(CreditsStage& onStage, Node* layer) {
    stage = &onStage;
    if (const Material* material = Assets::Load<Material>("Materials/EndingSky")) {
        // The size and the clock are written into a copy, which leaves the loaded material as it
        // was for its other users.
        sky = material->Copy();
        sky->SetVector("_Resolution", {float(stage->width), float(stage->height), 0, 0});
        // The sky is painted at the stage's own size and stretched over the layer, so its pixels
        // are as large as the stage's.
        skyPicture = Texture::CreateTarget(stage->width, stage->height);
        skyPicture->opaque = true;
        page = Mesh::Create();
        page->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
        page->Changed();
        auto* image = Node::CreateRect("Background", layer)->Add<RawImage>();
        image->GetNode().Stretch();
        image->takesPointers = false;
        image->SetTexture(skyPicture);
        PaintSky();
    }
    texture = Texture::Create(int(StarSize), int(StarSize));
    // Counted in rows of five, these are the middle pixel and its four neighbours: a small plus.
    for (int i : {7, 11, 12, 13, 17}) texture->Pixels()[std::size_t(i)] = {255, 255, 255};
    texture->Apply();
    star = Sprite::Create(texture);
    Node* root = CreditsStage::AddRoot(layer, "Sparkles");
    for (Sparkle& sparkle : sparkles) sparkle.image = stage->Add(root, "Sparkle", star, {StarSize, StarSize}, {0, 0});
    wait = stage->Chance(1.5f, 4) * 0.45f;  // the first come sooner
}

void CreditsBackdrop::PaintSky() {
    // A frame that isn't drawn skips the painting, but Tick has already moved the clock, so the
    // sky doesn't fall behind.
    if (!sky || !Picture::DrawsThisFrame()) return;
    sky->SetFloat("_UnscaledTime", clock);
    DirectDrawing drawing(*skyPicture);
    drawing.Draw(*page, *sky);
}

void CreditsBackdrop::Emit() {
    Sparkle& sparkle = Next(sparkles, next);
    sparkle.at = {stage->Chance(5, float(stage->width) - 5), float(stage->height) + stage->Chance(1, 17)};
    sparkle.speed = stage->Chance(15, 25);
    sparkle.drift = stage->Chance(-2.5f, 2.5f);
    sparkle.phase = stage->Chance(0, 2 * Pi);
    sparkle.color = StarColors[stage->chance.Below(int(std::size(StarColors)))];
    sparkle.age = 0;
    // It starts at most 17 above the stage and falls its height plus 32, so it ends at least 15
    // below the edge. A stage 200 high at speed 20 gives 11.6 seconds.
    sparkle.life = (float(stage->height) + 32) / sparkle.speed;  // until it has fallen past the lower edge
    sparkle.image->SetColor(sparkle.color.WithAlpha(0));
    sparkle.image->GetNode().SetActive(true);
}

void CreditsBackdrop::Tick(float dt) {
    clock += dt;
    PaintSky();
    wait -= dt;
    if (wait <= 0) {
        // Two to five come together.
        for (int count = 2 + stage->chance.Below(4); count > 0; --count) Emit();
        wait = stage->Chance(1.5f, 4);
    }
    for (Sparkle& sparkle : sparkles) {
        if (!Shown(sparkle.image)) continue;
        sparkle.age += dt;
        sparkle.at += Vec2{sparkle.drift * std::sin(sparkle.age * 2.2f + sparkle.phase), -sparkle.speed} * dt;
        const float lived = sparkle.age / sparkle.life;
        Node& node = sparkle.image->GetNode();
        if (lived >= 1) {
            node.SetActive(false);
            continue;
        }
        // It blinks in and out in four steps, and twinkles in between.
        sparkle.image->SetColor(sparkle.color.WithAlpha(sparkle.color.a * Round(4 * Clamp01(std::min(5 * lived, 5 * (1 - lived)))) / 4));
        // Life is cut into fifths, and the star is doubled in the second and the fourth.
        const bool large = int(lived * 5) % 2 == 1;
        node.SetSizeDelta(Vec2{StarSize, StarSize} * (large ? 2 : 1) * stage->unit);
        // The place is rounded to whole pixels first. The offset then follows the size, so that
        // the star grows around its middle and not out of its corner.
        stage->Place(node, Vec2{float(CreditsStage::Px(sparkle.at.x)), float(CreditsStage::Px(sparkle.at.y))} - (large ? Vec2{5, 5} : Vec2{2, 2}));
    }
}

} // namespace Marrowvane
