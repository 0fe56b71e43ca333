/*
 * Builds the pot as a small tree of nodes and moves it to each moment of the ceremony. The
 * constructor adds hamster, stove, painted layers, spoon and "!" in that order, from back to
 * front, below one frame whose unit is a texel. Draw then places the frame, moves the hamster,
 * advances the fire, repaints the layers and moves the spoon. Fire and spoon add up `dt`, while
 * everything else follows from `t` and the pose. The pot is kept by reference and must outlive the
 * view.
 */
#include "ascension/ceremony/AscendPotView.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Ease.h"
#include "effects/art/FxBaking.h"
#include "kit/UiKit.h"
#include "pickups/PotBoilFx.h"
#include "platform/GameSettings.h"

namespace Marrowvane {

namespace {

constexpr float FireBeats = 6.7f;  // a second, at rest
constexpr float HamsterCell = 64;  // its pictures are as large, with room around the figure
constexpr Vec2 HeadInCell{21, 19};
// The spoon's window begins 70 texels above the pot's picture and is 80 high, so it ends 10 below
// the picture's top, near the jam's surface. What sinks lower is cut off.
constexpr float SpoonClipBeside = 30, SpoonClipAbove = 70, SpoonClipHeight = 80;

// The same "!" wherever a pot is about to end a run.
Sprite* Fright() {
    static Ref<Sprite> kept;
    return FxBaking::Kept(kept, [] {
        return Sprite::Create(FxBaking::PaintRows({" ooooooo ", "owwwwwwwo", "owwwrwwwo", "owwwrwwwo", "owwwrwwwo", "owwwrwwwo", "owwwrwwwo", "owwwwwwwo", "owwwrwwwo", " oooooooo", "  oo     ", "  o      "},
                                                  {{'o', {0x1A, 0x20, 0x22}}, {'w', {0xFF, 0xFA, 0xF0}}, {'r', {0xE8, 0x42, 0x5A}}}));
    });
}

// By its upper left corner, counted from its parent's.
Image* AddPart(Node* parent, const char* name, const AscendPot::Part& part) {
    // Null without a picture, and then no node is made.
    if (!part.picture) return nullptr;
    Image* image = UiKit::MakeImage(parent, name, part.picture, Color::White());
    UiKit::Hang(image->GetNode(), {0, 1}, {part.place.x, -part.place.y}, part.place.Size());
    return image;
}

// Lengths here run downwards, but the canvas counts y upwards.
void MoveTo(Node& node, Vec2 fromTop) { node.SetAnchoredPosition({fromTop.x, -fromTop.y}); }

} // namespace

// The pivot is the middle of the bottom edge, so a squashed pot keeps standing on the same spot.
Node* AscendPotView::AddFrame(const char* name, Node* stage, const AscendPot& pot) {
    Node* frame = Node::CreateRect(name, stage);
    frame->SetAnchor({0, 1});
    frame->SetPivot({0.5f, 0});
    frame->SetSizeDelta({float(pot.width), float(pot.height)});
    return frame;
}

void AscendPotView::PlaceFrame(Node& frame, const AscendPot& pot, const AscendPose& pose) {
    // This is where that pivot goes: with corner {100, 200}, texel 4 and a pot of 37 by 35, it is
    // {174, 340}.
    MoveTo(frame, pose.corner + pose.texel * Vec2{float(pot.width) / 2, float(pot.height)});
    frame.SetLocalScale(pose.texel * pose.squash);
}

// The remainder is taken as a double, before the cast, so that a long running clock doesn't cost
// the fire its fractions of a beat.
AscendPotView::AscendPotView(const AscendPot& pot, Node* stage, double startTime)
    : pot(pot), frontFlames(PotBoilFx::FrontColumns(pot.bottomRow)), backFlames(PotBoilFx::BehindColumns(pot.bottomRow)),
      firePhase(float(std::fmod(startTime * double(FireBeats), 5000.0))), spoonPhase(pot.spoonPhase) {
    root = AddFrame("Pot", stage, pot);
    if (pot.hamsterShown) {
        Image* image = AddPart(root, "Hamster", pot.hamster);
        if (pot.hamsterMaterial) image->SetMaterial(pot.hamsterMaterial);
        hamster = &image->GetNode();
        // DrawHamster sets the middle of its upper edge, and flipping mirrors it about the same
        // middle.
        hamster->SetPivot({0.5f, 1});
        hamster->SetLocalScale({pot.hamsterFlipped ? -1.f : 1.f, 1});
    }
    AddPart(root, "Stove", pot.stove);
    Build(whole, "AscendPot");
    Build(jam, "AscendJam");
    // PaintJam copies this layer into `whole`, so showing it here too would draw the jam twice.
    // Its texture is still used through JamPicture.
    jam.image->SetEnabled(false);

    Node* clip = Node::CreateRect("SpoonClip", root);
    UiKit::Hang(*clip, {0, 1}, {-SpoonClipBeside, SpoonClipAbove}, {float(pot.width) + 2 * SpoonClipBeside, SpoonClipHeight});
    spoonClip = clip->Add<RectClip>();
    spoonClip->SetEnabled(false);
    if (Image* image = AddPart(clip, "Spoon", pot.spoon)) {
        spoon = &image->GetNode();
        spoon->SetPivot(pot.spoonPivot);
    }
    fright = &UiKit::MakeImage(root, "Bang", Fright(), Color::White())->GetNode();
    fright->SetAnchor({0, 1});
    fright->SetPivot({0.5f, 0});
    fright->SetSizeDelta({9, 12});
    fright->SetActive(false);
}

void AscendPotView::Build(PotLayer& layer, const char* name) {
    const Vec2 size = LayerSize(pot);
    // The margins leave room for flames and steam: a pot of 37 by 35 gets layers of 45 by 72.
    layer.Build(name, root, int(size.x), int(size.y));
    layer.left = -Beside;
    layer.top = -Above;
    UiKit::Hang(layer.image->GetNode(), {0, 1}, {-Beside, Above}, size);
}

void AscendPotView::Draw(const AscendPose& pose, float t, float dt) {
    PlaceFrame(*root, pot, pose);
    DrawHamster(t);
    // 6.7 beats a second at heat 1 and 10.7 at heat 3. It is summed up, so a change of heat
    // changes the pace without a jump, and it must come before Paint, which reads it.
    firePhase += ((pose.heat - 1) * 2 + FireBeats) * dt;
    Paint(pose, t);
    DrawSpoon(t, dt, pose.heat);
}

// A start, a short hop, and head over heels into the pot.
void AscendPotView::DrawHamster(float t) {
    constexpr float hopAt = 0.08f, hopEnd = 0.32f, diveAt = 0.5f, diveEnd = 0.74f, frightAt = 0.1f, frightFades = 0.66f;
    if (!hamster) return;
    const float dive = Ease::Seg(t, diveAt, diveEnd);
    // Texels below its place: 1 down in the start, up to 2 above it in the hop, 0 until the dive,
    // then 30 * dive², which is 7.5 half way.
    const float sunk = t < hopAt ? 1 : t < hopEnd ? -2 * std::sin(Pi * Ease::Seg(t, hopAt, hopEnd)) : 30 * dive * dive;
    hamster->SetActive(dive < 1);
    MoveTo(*hamster, {pot.hamster.place.Centre().x, pot.hamster.place.y + sunk});

    // It springs up from 0.1 seconds on, and the second factor shrinks it to nothing just as the
    // hamster is gone.
    const float size = t >= frightAt && t < diveEnd
                           ? Ease::Spring(Ease::Seg(t, frightAt, frightAt + 0.3f), 14, 0.7f) * (1 - Ease::Seg(t, frightFades, diveEnd))
                           : 0;
    fright->SetActive(size > 0.01f);
    if (size <= 0.01f) return;
    Vec2 head{pot.hamster.place.x, pot.hamster.place.y};
    // Only in a picture of the full cell is the head at HeadInCell, scaled with the place: drawn
    // 32 wide, 10.5 to the right and 9.5 down.
    if (RoundToInt(pot.hamster.picture->PixelRect().width) == int(HamsterCell))
        head += (HeadInCell + Vec2{pot.hamsterFlipped ? 1.f : 0.f, 0}) * (pot.hamster.place.width / HamsterCell);
    MoveTo(*fright, head + Vec2{14.5f, 0.4f * (t < hopAt ? 0 : sunk) - 2});
    fright->SetLocalScale(size);
}

// It goes on stirring from where it was, and is drawn in with the first cloth. On each half of its way it leans to another side;
// between them it swings upright, with its tip in the jam.
void AscendPotView::DrawSpoon(float t, float dt, float heat) {
    constexpr float cruise = 0.8f, sinkDepth = 34, orbitX = 0.3f, orbitY = 0.09f, tipAlongWidth = 0.75f;
    constexpr float lean = 16.5f * DegToRad, swing = 0.4f;
    if (!spoon) return;
    spoonPhase += dt * cruise * ((heat - 1) / 2 + 1);
    const float along = std::cos(spoonPhase), side = along >= 0 ? 1 : -1;
    const float sinking = Ease::InCubic(Ease::Seg(t, AscendTimes::Suck, AscendTimes::Suck + SpoonSinks));
    // Nothing while the spoon is well out to a side, and the full 16.5 degrees in the middle of
    // its way, just where `side` changes and the picture is mirrored.
    const float upright = -side * lean * (1 - Ease::InOutQuad(Clamp01(std::abs(along) / swing)));
    spoon->SetActive(sinking < 1);
    spoonClip->SetEnabled(sinking > 0);
    // Both orbits are differences from the phase at the start, so the spoon sets out from where it
    // was. The last term moves the pivot when the spoon changes sides, so that the tip doesn't
    // jump.
    const float x = pot.spoonPivotAt.x + (std::cos(pot.spoonPhase) - std::cos(spoonPhase)) * orbitX * float(pot.width)
        + (pot.spoonFacing - side) * (tipAlongWidth - pot.spoonPivot.x) * pot.spoon.place.width;
    const float y = pot.spoonPivotAt.y - orbitY * float(pot.height) * (std::sin(spoonPhase) - std::sin(pot.spoonPhase)) + sinkDepth * sinking;
    // From the pivot to the tip, here with y upwards.
    const Vec2 tip{side * (tipAlongWidth - pot.spoonPivot.x) * pot.spoon.place.width, -pot.spoonPivot.y * pot.spoon.place.height};
    const float c = std::cos(upright), s = std::sin(upright);
    // Turning about the pivot would carry the tip away; this shift brings it back.
    const Vec2 swung = tip - Vec2{c * tip.x - s * tip.y, s * tip.x + c * tip.y};
    // The clip is the parent, and its corner lies that far outside the frame's.
    MoveTo(*spoon, {x + swung.x + SpoonClipBeside, y - swung.y + SpoonClipAbove});
    spoon->SetLocalScale({side, 1});
    // While it sinks it also tips over, by half a radian at the end.
    spoon->SetLocalAngle((upright - 0.5f * sinking * side) * RadToDeg);
}

} // namespace Marrowvane
