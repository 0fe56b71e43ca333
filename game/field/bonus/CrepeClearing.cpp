// Where the crepe portal opens, and the place around and below it that is kept free.

#include "bonus/CrepeDimension.h"

#include "engine/picture/Camera.h"
#include "cutlery/CutleryInstance.h"
#include "kit/UiScale.h"
#include "minions/MiniFruitController.h"
#include "run/PlayfieldBounds.h"

namespace Marrowvane {
namespace {

// A disc around the door, and a column that hangs down from it: what stands there would cover the door.
constexpr float DiscTexels = 26, ColumnTexels = 25.333f;        // radius and half width
constexpr float CutleryColumn = 1.667f, MinionColumn = 20 / 36.f;  // how far down it reaches
constexpr float Beyond = 0.06f;                                 // the edge, for what is pushed out

constexpr float BandLow = 0.22f, BandLowest = 0.4f, BandHigh = 0.5f;  // of the field's height
constexpr float SideInset = 1.5f, AboveCards = 0.6f;
constexpr int Candidates = 32;

float DiscRadius() { return DiscTexels / CrepeDoor::TexelsPerUnit(); }
float ColumnHalfWidth() { return ColumnTexels / CrepeDoor::TexelsPerUnit(); }

bool InColumn(Vec2 fromDoor, float column) { return std::abs(fromDoor.x) < ColumnHalfWidth() && fromDoor.y < 0 && -fromDoor.y < column; }
bool InClearingOf(Vec2 door, Vec2 p, float column) {
    const Vec2 off = p - door;
    return off.Length() < DiscRadius() || InColumn(off, column);
}

// On phones the cards of a boon offer cover the lower part of the field.
float LowestShare(const Rect& field) {
    if (!UiScale::Active()) return BandLow;
    const float cards = UiScale::CameraRest().y - UiScale::Ortho() + PlayfieldBounds::CardsTop() * 2 * UiScale::Ortho() / UiScale::CanvasHeight();
    return Clamp((cards + AboveCards - field.Bottom()) / std::max(field.height, 0.01f), BandLow, BandLowest);
}

Vec2 Candidate(const Rect& field, float lowest) {
    const float left = field.Left() + SideInset, right = field.Right() - SideInset;
    const float x = left <= right ? Random::Range(left, right) : field.Centre().x;
    return {x, Random::Range(field.Bottom() + field.height * lowest, field.Bottom() + field.height * BandHigh)};
}

// Who stands in the clearing of such a door; counts no further than to `enough`.
int Crowd(Vec2 door, int enough) {
    int count = 0;
    for (const CutleryInstance* piece : CutleryInstance::Active)
        if (count < enough && InClearingOf(door, piece->GroundPoint(), CutleryColumn)) ++count;
    for (const MiniFruitController* minion : MiniFruitController::All)
        if (count < enough && InClearingOf(door, minion->FeetPoint(), MinionColumn)) ++count;
    return count;
}

} // namespace

Vec2 CrepeDimension::PickSpot() const {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    const float lowest = LowestShare(field);
    Vec2 best;
    int fewest = std::numeric_limits<int>::max();
    for (int i = 0; i < Candidates && fewest > 0; ++i) {
        const Vec2 spot = Candidate(field, lowest);
        if (const int crowd = Crowd(spot, fewest); crowd < fewest) {
            fewest = crowd;
            best = spot;
        }
    }
    return best;
}

bool CrepeDimension::InClearing(Vec2 p) { return ClearingOn() && InClearingOf(Instance->portalAt, p, CutleryColumn); }

bool CrepeDimension::ClearingCapsule(Vec2& a, Vec2& b, float& radius) {
    a = b = {};
    radius = 0;
    if (!ClearingOn()) return false;
    radius = DiscRadius();
    a = Instance->portalAt;
    b = a - Vec2{0, CutleryColumn - radius / 2};
    return true;
}

// Out by the shorter way, but never off the field.
Vec2 CrepeDimension::PushOutOfClearing(Vec2 p, const Rect& field) {
    if (!Instance) return p;
    const Vec2 door = Instance->portalAt, off = p - door;
    if (InColumn(off, CutleryColumn)) {
        const float side = off.x < 0 ? -1 : 1, beside = ColumnHalfWidth() + Beyond;
        const Vec2 below{p.x, door.y - CutleryColumn - Beyond};
        const bool sideways = ColumnHalfWidth() - std::abs(off.x) < off.y + CutleryColumn || below.y < field.Bottom();
        p = below;
        if (sideways) {
            p = {door.x + side * beside, door.y + off.y};
            if (p.x < field.Left() || p.x > field.Right()) p.x = door.x - side * beside;
        }
    } else {
        p = door + (off.SqrLength() > 0 ? off.Normalized() : Vec2{0, 1}) * (DiscRadius() + Beyond);
    }
    return {Clamp(p.x, field.Left(), field.Right()), Clamp(p.y, field.Bottom(), field.Top())};
}

} // namespace Marrowvane
