/*
 * Runs the hamster on the middle wave: its hops, air jumps, falls and the rocking of its board. A
 * press starts or extends a jump; Step then moves the springs and either the jump or, after a
 * knock, the encounter, before the thrown fruit and the airtime. Land ends both kinds of flight
 * and clears their state. The body's place lives in its display node: Render writes it, while hit
 * tests and the fruit's view of the body read it back. Build has to come first, since the rest
 * needs its frames and displays.
 */
#include "title/waves/TitleSurfer.h"

#include "engine/core/Assets.h"
#include "input/PointerSource.h"
#include "kit/UiSfx.h"
#include "progression/Achievements.h"
#include "title/art/TitleLayout.h"
#include "title/menu/TitleGates.h"
#include "title/waves/TitleFruitWaves.h"

namespace Marrowvane {
namespace {

constexpr float PixelsPerUnit = TitleLayout::PixelsPerUnit;
constexpr int BodyAboveBoard = 16, BoardPivotFromBottom = 17, BoardDepth = 2;  // pixels

Vec2 Turned(Vec2 v, float degrees) {
    const float c = std::cos(degrees * DegToRad), s = std::sin(degrees * DegToRad);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

} // namespace

// --- Its pictures ---

void TitleSurfer::Build() {
    constexpr int seed = 33891;
    chance = Mulberry(std::uint32_t(TitleFruitWaves::RandomSeed + seed));
    surf = Cut("surf", 8, 31);
    spin = Cut("spin", 3, 32);
    fall = Cut("fall", 1, 31);
    hit = Cut("hit", 2, 31);
    auto* texture = Assets::Load<Texture>("Art/Title/surfboard");
    board = TitlePixels::Read(texture, false);
    board.MakeSprite(texture, "Title Surfboard", {0.5f, float(BoardPivotFromBottom) / Cell});
    boardDisplay = waves.MakeDisplay("Title Surfboard", TitleFruitWaves::SurferOrder, nullptr);
    boardDisplay->SetSprite(board.sprite);
    bodyDisplay = waves.MakeDisplay("Title Surfer", TitleFruitWaves::SurferOrder, nullptr);
}

TitleSurfer::Sheet TitleSurfer::Cut(const char* name, int count, int pivotRow) {
    auto* texture = Assets::Load<Texture>(std::string("Art/Title/") + name);
    const TitlePixels whole = TitlePixels::Read(texture, false);
    // A sheet is one row of square cells, so eight frames need 512 by 64 pixels.
    if (whole.W != count * Cell || whole.H != Cell) throw std::runtime_error("[Title] Fruit surfing artwork references are incomplete.");
    Sheet sheet{.frames = {}, .pivotRow = pivotRow};
    for (int i = 0; i < count; ++i) {
        TitlePixels frame = whole.Slice(i * Cell, 0, Cell, Cell);
        // The pivot row counts from the top but a sprite's pivot from the bottom: row 31 gives
        // 33/64.
        frame.MakeSprite(texture, std::string("Title ") + name, {0.5f, 1 - float(pivotRow) / Cell});
        for (int row = 0; row < Cell; ++row)
            for (int column = 0; column < Cell; ++column) {
                if (!frame.Opaque(column, row)) continue;
                // Measures to the far edge of a pixel, so column 40 is 9 away from the middle at
                // 32, not 8. The radius grows over all sheets and so holds for whichever picture
                // is shown.
                const auto farther = [](int at, int middle) { return std::max(std::abs(at - middle), std::abs(at + 1 - middle)); };
                bodyRadius = std::max(bodyRadius, std::hypot(farther(column, Cell / 2), farther(row, pivotRow)));
            }
        sheet.frames.push_back(std::move(frame));
    }
    return sheet;
}

const TitleSurfer::Sheet& TitleSurfer::CurrentSheet() const {
    if (encounter.phase == TitleSurferEncounterMotion::Phase::Knocked) return hit;
    if (Spinning()) return spin;
    // After an air jump the falling picture stays until landing, once the spin is over. A plain
    // hop keeps the surfing one.
    return airJumped || encounter.Recovering() ? fall : surf;
}

// How many pictures have gone by since a sheet began.
double TitleSurfer::FramesOf(const Sheet& sheet) const {
    // Sheets are told apart by address, so this has to be given the member itself, not a copy.
    if (&sheet == &surf) return waves.Clock() * 8;
    if (&sheet == &spin) return jump.spinElapsed * 50;
    if (&sheet == &hit) return encounter.stageElapsed * 60;
    return 0;
}

const TitlePixels& TitleSurfer::CurrentFrame() const {
    const Sheet& sheet = CurrentSheet();
    // The tiny addition keeps a time that comes out as 2.9999999999 pictures from showing picture
    // 2 again.
    return sheet.frames[std::size_t(FramesOf(sheet) + 1e-9) % sheet.frames.size()];
}

// --- Where it is ---

TitleSurfer::Pose TitleSurfer::Board() const {
    const double x = double(waves.Settings().hamsterX);
    // The sea's y runs down and the world's runs up, hence the minus: a slope of 1 tilts the board
    // by -45 degrees.
    return {TitleLayout::ToWorld(x, waves.MiddleY(x) + BoardDepth), -float(std::atan(waves.MiddleSlope(x))) * RadToDeg};
}

Vec2 TitleSurfer::OnBoard(const Pose& pose) const {
    // The offset turns with the board, so the body stands upright on it even on a slope.
    return pose.position + Turned({0, float(BodyAboveBoard * waves.Settings().hamsterScale) / PixelsPerUnit}, pose.angle);
}

TitleSurfer::Place TitleSurfer::At() const {
    const Vec3 at = bodyDisplay->GetNode().LocalPosition();
    return {double(at.x * PixelsPerUnit) + TitleLayout::ReferenceWidth / 2, TitleLayout::ReferenceHeight / 2 - double(at.y * PixelsPerUnit)};
}

TitleSurfer::Body TitleSurfer::CurrentBody() const {
    // The sign turns because places count y downwards.
    const double turn = double(-bodyDisplay->GetNode().LocalAngle() * DegToRad);
    return {CurrentFrame(), At(), std::cos(turn), std::sin(turn), CurrentSheet().pivotRow, waves.Settings().hamsterScale};
}

// How high it may hop before it leaves the screen.
double TitleSurfer::Ceiling() const {
    const int scale = waves.Settings().hamsterScale;
    // In pixels before scaling, as Render multiplies the height by the scale. With half a view of
    // 135, the body at -15, radius 30 and scale 2, there is room for (135 + 15 - 60 - 2) / 2 = 44.
    return std::max(0.0, (waves.HalfViewHeight() - double(OnBoard(Board()).y * PixelsPerUnit) - bodyRadius * scale - 2) / scale);
}

// --- Presses ---

bool TitleSurfer::TryClick(Vec2 screenPosition) {
    if (!waves.IsReady() || !waves.Shows(waves.Settings().showHamster) || !waves.View() || TitleGates::Covered() || PointerSource::OverUI()
        || !bodyDisplay->EnabledSelf() || encounter.Recovering())
        return false;
    const Vec2 local = bodyDisplay->GetNode().ToLocal(waves.View()->ScreenToWorld(screenPosition)) * PixelsPerUnit;
    // The node's own space undoes turn and scale, with y upwards from the pivot. For pivot row 31,
    // a y of 0.5 is row 30 and -0.5 is row 31.
    const int column = FloorToInt(local.x + Cell / 2), row = CurrentSheet().pivotRow - 1 - FloorToInt(local.y);
    const TitlePixels& frame = CurrentFrame();
    if (!frame.Inside(column, row) || !frame.Opaque(column, row)) return false;

    // Read before airJumped is set below, so only the first air press of a hop launches fruit.
    const bool inTheAir = jump.airborne, first = inTheAir && !airJumped;
    if (inTheAir) airJumped = true;
    jump.Click(inTheAir ? RiseOfAirJump() : 0);
    if (!inTheAir) Rock(0.75f);
    UiSfx::HamsterPet();
    Render();
    if (first) waves.thrownFruit.Launch();
    return true;
}

double TitleSurfer::RiseOfAirJump() {
    const auto bound = [](float value, double missing) { return std::isfinite(value) ? Clamp(double(value), 1.0, 80.0) : missing; };
    const double a = bound(waves.Settings().airJumpMinHeight, 20), b = bound(waves.Settings().airJumpMaxHeight, 40);
    // The two settings may come in either order: 20 and 40 with a draw of 0.25 give 25 both ways.
    return std::min(a, b) + std::abs(b - a) * chance.NextDouble();
}

// --- A frame ---

void TitleSurfer::SetMotion(int setting) {
    motion = setting;
    // Brings the board to rest at once, since Rock does nothing from here on.
    if (StandsStill()) StillBoard();
}

void TitleSurfer::Step(float dt) {
    boardAngle.Step(dt, motion);
    boardOffset.Step(dt, motion);
    // Taken before Render moves the node, so the fruit get the body's earlier place beside its new
    // one.
    const Place before = At();
    if (encounter.Recovering()) {
        Recover(dt);
    } else {
        const bool wasAirborne = jump.airborne;
        jump.Step(double(dt), Ceiling());
        if (wasAirborne && !jump.airborne) Land();
        // The fruit are stepped next and find the body through its node, so the node must be up to
        // date by then.
        Render();
    }
    waves.thrownFruit.Step(dt, before);
    TrackAirtime(dt);
    if (StandsStill()) jump.StopSpin();
}

void TitleSurfer::Recover(float dt) {
    const int scale = waves.Settings().hamsterScale;
    const Vec2 rest = OnBoard(Board());
    const Place onBoard{double(rest.x * PixelsPerUnit) + TitleLayout::ReferenceWidth / 2, TitleLayout::ReferenceHeight / 2 - double(rest.y * PixelsPerUnit)};
    // The upper edge of the view in pixels of the title, with 2 to spare. It is 2 when the view is
    // just as high as the title.
    const double top = TitleLayout::ReferenceHeight / 2 - waves.HalfViewHeight() + 2;
    const auto events = encounter.Step(double(dt), waves.MiddleSurface(), onBoard, bodyRadius * scale, top);
    // Both splashes need fallX, so they come before Land, which resets the encounter.
    if (events.enteredWave) waves.fragments.Splash(encounter.fallX);
    if (events.leftWave) waves.fragments.Splash(encounter.fallX);
    if (events.landedBoard) Land();
}

void TitleSurfer::Knock(Place from, int direction) {
    encounter.Hit(from.x, from.y, direction);
    // Drops height and spin, as the encounter moves the body from here. airJumped stays set until
    // Land or Reset.
    jump = {};
}

void TitleSurfer::Land() {
    jump = {};
    encounter = {};
    airJumped = false;
    waves.thrownFruit.StopLaunches();
    Rock(1);
    UiSfx::HamsterPet();
}

void TitleSurfer::Reset() {
    jump = {};
    encounter = {};
    airJumped = false;
    airtime = 0;
    waves.thrownFruit.Clear();
    StillBoard();
}

void TitleSurfer::Rock(float strength) {
    if (StandsStill()) return;
    // Turn and offset are kicked in opposite senses. A press at 0.75 gives 135 and -45, a landing
    // 180 and -60.
    boardAngle.Kick(180 * strength);
    boardOffset.Kick(-60 * strength);
}

void TitleSurfer::StillBoard() {
    boardAngle.SnapToTarget();
    boardOffset.SnapToTarget();
}

void TitleSurfer::TrackAirtime(float dt) {
    const double before = airtime;
    airtime = jump.airborne && !encounter.Recovering() ? airtime + double(dt) : 0;
    // True only in the step that crosses the limit, so one long hop unlocks once. Landing or a
    // knock starts the time again from 0.
    if (before < Achievements::HangTimeSeconds && airtime >= Achievements::HangTimeSeconds) Achievements::Unlock(AchId::HangTime);
}

void TitleSurfer::Render() {
    using Phase = TitleSurferEncounterMotion::Phase;
    const bool shown = waves.Shows(waves.Settings().showHamster);
    boardDisplay->SetEnabled(shown);
    bodyDisplay->SetEnabled(shown && encounter.phase != Phase::Submerged);
    // While hidden, the nodes keep their last pose.
    if (!shown) return;

    const float scale = float(waves.Settings().hamsterScale);
    const Pose still = Board(), rocked{still.position + Vec2{0, boardOffset.Value * scale / PixelsPerUnit}, still.angle + boardAngle.Value};
    const auto place = [&](SpriteRenderer* display, Vec2 at, float angle) {
        Node& node = display->GetNode();
        node.SetLocalPosition(at);
        node.SetLocalAngle(angle);
        node.SetLocalScale(scale);
    };
    place(boardDisplay, rocked.position, rocked.angle);
    bodyDisplay->SetSprite(CurrentFrame().sprite);
    if (encounter.Recovering()) {
        const float tumble = StandsStill() ? 0 : -float(encounter.rotation);
        // On its way back the body takes the tilt of the wave, so that it meets the board without
        // a jerk.
        place(bodyDisplay, TitleLayout::ToWorld(encounter.x, encounter.y), encounter.phase == Phase::Returning ? still.angle : tumble);
    } else {
        // In the air the body follows the board's resting pose; otherwise the rocking would shake
        // the hop.
        const Pose& base = jump.airborne ? still : rocked;
        place(bodyDisplay, OnBoard(base) + Vec2{0, float(jump.height) * scale / PixelsPerUnit}, base.angle);
    }
    // Only a knocked body is cut off at the surface, which makes it sink into the wave. The
    // material is taken away again after landing.
    bodyDisplay->SetMaterial(encounter.Recovering() ? waves.ClipMaterial() : nullptr);
    bodyDisplay->SetOrder(encounter.Recovering() || jump.airborne ? TitleFruitWaves::AirborneOrder : TitleFruitWaves::SurferOrder);
}

} // namespace Marrowvane
