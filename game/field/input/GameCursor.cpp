/*
 * Picks the mouse picture once a frame and hands it to the system only when something about it has
 * changed. LateUpdate settles visibility and OverActionable first, then Refresh chooses the image
 * from the static flags, the harvest image and the button, and Apply compares it with the last
 * look. Setting applied.valid to false makes the next Apply go through whatever it is given.
 */
#include "input/GameCursor.h"

#include "engine/canvas/Controls.h"
#include "engine/canvas/Pointer.h"
#include "engine/core/Assets.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Texture.h"
#include "input/TouchBrushes.h"
#include "input/Usable.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"

namespace Marrowvane {

void GameCursor::Boot() {
    if (Instance) return;
    Node* node = Node::Create("GameCursor");
    node->KeepOverLoads();
    node->Add<GameCursor>();
}

void GameCursor::ResetStatics() {
    Instance = nullptr;
    Hidden = Lifting = OverActionable = false;
}

void GameCursor::SetHarvest(Texture* image, Vec2 hotspot) {
    if (!Instance) return;
    Instance->harvest = image;
    Instance->harvestHotspot = hotspot;
}

void GameCursor::Created() {
    // A second one takes its whole node with it; Disabled checks Instance so that its going leaves
    // the system's cursor alone.
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    for (std::size_t i = 0; i < normal.size(); ++i) {
        normal[i] = Assets::Load<Texture>(fmt::format("Cursors/cursor_normal_{}", i));
        if (!normal[i]) Log::Warning("GameCursor: cursor frame missing; using the first pointer or OS default.");
    }
    pressedImage = Assets::Load<Texture>("Cursors/cursor_pressed_0");
    liftingImage = Assets::Load<Texture>("Cursors/cursor_lifting");
    stateStarted = Time::Real();
}

void GameCursor::Enabled() { applied.valid = false; }
void GameCursor::Disabled() { if (Instance.Get() == this) Apply(nullptr, {}); }

void GameCursor::Focused(bool now) {
    focused = now;
    stateStarted = Time::Real();
    if (!now) Apply(nullptr, {});
    applied.valid = false;
}

void GameCursor::LateUpdate() {
    if (TouchBrushes::Active()) {
        OverActionable = false;
        // The system is told once on entering touch play; the later frames stop here.
        if (touchPlay) return;
        touchPlay = true;
        Apply(nullptr, {});
        applied.valid = false;
        return Show(false);
    }
    touchPlay = false;
    // A pause shows the hand even while Hidden is set or during Ascension.
    const bool hide = (Hidden || Moment::Is(Moment::Ascension)) && !Moment::Is(Moment::Pause);
    Show(!hide);
    OverActionable = !hide && IsActionable(Pointers::LastHit());
    if (!hide && focused) Refresh(Input::MouseHeld());
}

void GameCursor::Show(bool visible) {
    if (hidden == !visible) return;
    hidden = !visible;
    Cursor::SetVisible(visible);
}

bool GameCursor::IsActionable(Node* node) {
    if (!node || !node->Active()) return false;
    // A Usable found here has the last word: if it can't be used, a Control around the node
    // doesn't count.
    if (const auto* thing = node->InParents<Usable>()) return thing->CanUse();
    return Control::Nearest(node) != nullptr;
}

void GameCursor::Refresh(bool pressed) {
    constexpr double FrameSeconds = 0.18;
    constexpr Vec2 Fingertip{19, 5}, BetweenFingers{16, 37};
    if (pressed != wasPressed || (!pressed && OverActionable != wasActionable)) stateStarted = Time::Real();
    wasPressed = pressed;
    wasActionable = OverActionable;

    if (Lifting) return Apply(liftingImage, BetweenFingers);
    if (harvest) return Apply(harvest, harvestHotspot);
    // The wiggle starts at frame 0 whenever stateStarted is set: 0.5 s later 0.5 / 0.18 gives
    // frame 2, and 0.8 s later 4 wraps to 0 with four pictures. The max keeps the index from going
    // negative.
    const int frame = OverActionable && !pressed ? ToInt(std::max(0.0, Time::Real() - stateStarted) / FrameSeconds) % int(normal.size()) : 0;
    Texture* image = pressed ? pressedImage : normal[std::size_t(frame)];
    if (!image) image = normal[0];
    Apply(image, image ? Fingertip : Vec2{});
}

void GameCursor::Apply(Texture* image, Vec2 hotspot) {
    const Look look{image ? image->Id() : 0, hotspot, image && GameSettings::SoftwareCursor(), true};
    if (applied.valid && look.image == applied.image && look.software == applied.software && (look.hotspot - applied.hotspot).SqrLength() < 1e-10f) return;
    applied = look;
    Cursor::Set(image, hotspot, look.software);
}

} // namespace Marrowvane
