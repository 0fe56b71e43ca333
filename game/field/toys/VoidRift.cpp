/*
 * Opens a rift in the field from time to time and, once it is touched, a zone around it that
 * multiplies what lands there. Update drives it all: it waits for nextAt, opens, watches for a
 * press, closes the rift and plans the next one. Touch starts the zone, whose age is counted from
 * the touch, and both the multiplier and the shader values follow from that age. The rift's
 * outline comes from ShapeNow alone, so the picture and the area that can be pressed agree.
 */
#include "toys/VoidRift.h"

#include "engine/core/Ease.h"
#include "audio/AudioPool.h"
#include "bonus/CrepeDimension.h"
#include "bonus/FlipSword.h"
#include "bonus/HotTime.h"
#include "hud/GardenEffectChip.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "input/TouchHaptics.h"
#include "kit/FruitGrid.h"
#include "persistence/PlayLog.h"
#include "platform/TimeDirector.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/AscensionSystem.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "toys/ToyRules.h"
#include "toys/VoidToys.h"

namespace Marrowvane {
namespace {

using Rules = ToyRules::Rift;

// Seconds. An untouched rift closes at the end of its life; a touched one pops, and shuts when its zone has gone.
constexpr float OpenSeconds = 0.25f, CloseSeconds = 1.2f, PopSeconds = 0.1f, ShutSeconds = 0.4f;
constexpr float SpreadSeconds = 0.35f, FadeSeconds = 0.8f;
constexpr float LifeSeconds = 8;

constexpr int Half = 12, Size = 41, SortingOrder = 845;  // texels
constexpr float DrawnBeyond = 1.12f;  // the zone is drawn a little larger than it counts
constexpr float ZoneAspect = 1.5f;
constexpr float MouseReach = 0.35f;

const ShaderId ZonePlace("_RiftZone"), ZoneState("_RiftZoneP");

float TouchReach() { return std::max(TouchBrushes::FingerRadius(), TouchBrushes::HitRadius() / 2); }

// Bits of the void drift upwards in it, one after the other.
TexelPoint Speck(int n, float age, int width, int height) {
    // A speck needs about 2.9 s to rise from −0.8 to 0.8 of the half height, then starts again.
    // Neighbours are a third of the way apart.
    const float way = Repeat(age * 0.35f + float(n) / 3, 1);
    return TexelPoint::Nearest({std::sin(float(n) * 2.1f + age * 0.4f) * float(width) * 0.35f, float(height) * (1.6f * way - 0.8f)});
}

} // namespace

void VoidRift::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &VoidRift::Reset);
    view.Build(GetNode(), "VoidRift", Size, Size, SortingOrder);
    openCue = AudioPool::Sfx("rift_open");
    touchCue = AudioPool::Sfx("rift_click");
    // Shader globals outlive this object, so the zone is switched off here and again in Destroyed.
    GlobalShaderValues().SetVector(ZoneState, {});
}

void VoidRift::Destroyed() { GlobalShaderValues().SetVector(ZoneState, {}); }

// Forgets the planned time too, so the next Update in which the rift is owned draws a new wait.
void VoidRift::Reset() {
    ClearNow();
    nextAt.reset();
}

// touchedAt and zoneOn are cleared together, since ZoneAge reads touchedAt without a check while
// zoneOn is set. The shader is written only if a zone was on.
void VoidRift::ClearNow() {
    Hide();
    touchedAt.reset();
    if (std::exchange(zoneOn, false)) GlobalShaderValues().SetVector(ZoneState, {});
}

void VoidRift::Hide() {
    out = false;
    view.Hide();
}

void VoidRift::ScheduleNext(double from) { nextAt = from + double(Random::Range(Rules::EveryLeast, Rules::EveryMost)); }

void VoidRift::Update() {
    const double now = Time::Now();
    if (!VoidPerks::RiftOwned()) return Reset();
    if (!VoidToys::FieldLive()) {
        // With nothing out, nextAt stays as it is, and a rift that fell due meanwhile can open
        // once the field is live. One that was cut short starts a whole new wait.
        if (!out && !zoneOn) return;
        ClearNow();
        return ScheduleNext(now);
    }
    if (!nextAt) ScheduleNext(now);
    if (out && !touchedAt) {
        if (now - openedAt >= double(LifeSeconds)) {
            Hide();
            // Counted from the opening, so after 8 s untouched there are 42 to 62 s left. A
            // touched rift counts its 50 to 70 s from its shutting.
            ScheduleNext(openedAt);
        } else if (Pressed()) {
            Touch();
        }
    }
    // That is 5.5 s after the touch: 0.1 for the pop, 5 for the zone, 0.4 to shut.
    if (out && touchedAt && now - *touchedAt >= double(PopSeconds + Rules::ZoneSeconds + ShutSeconds)) {
        Hide();
        ScheduleNext(now);
    }
    if (!out && MayOpen()) Open();
    if (zoneOn) {
        // Pushed before zoneOn is renewed: in the first frame past the end this sends the empty
        // state, and only then does the zone go off. The other way round, the shader would keep
        // the last open zone.
        PushZone();
        zoneOn = ZoneAge() < Rules::ZoneSeconds;
    }
    if (out) Draw();
}

// A rift held back by one of these isn't lost: nextAt stays in the past, and it opens on the first
// Update that finds them all clear.
bool VoidRift::MayOpen() const {
    return nextAt && Time::Now() >= *nextAt && LevelController::Instance && !TimeDirector::IsPaused() && !HotTime::Active() && !FlipSword::OnField()
        && !CrepeDimension::PortalOut();
}

void VoidRift::Open() {
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    // Keeps to the middle of the field: 0.25 to 0.75 of its width and 0.3 to 0.7 of its height.
    const Vec2 share{0.25f + 0.5f * Random::Value(), 0.3f + 0.4f * Random::Value()};
    at = FruitGrid::Now().Middle(field.Min() + field.Size() * share);
    openedAt = Time::Now();
    out = true;
    // Needed because Hide leaves the last touch in place, and the new rift would otherwise count
    // as touched already.
    touchedAt.reset();
    PlayLog::Count(PlayLog::Feature::RiftOpened);
    if (AudioPool::Instance && !AudioPool::AsmrQuiet()) AudioPool::Instance->Play(openCue, 0.7f, AudioPool::Channel::UI);
}

// --- The hand ---

bool VoidRift::Covers(Vec2 point, float reach) const {
    constexpr float Beyond = 2;
    const Shape shape = ShapeNow();
    // A rift that is still a line, or has closed to one, can't be hit, however large the reach.
    if (shape.width < 1) return false;
    const float texels = FruitGrid::Now().texels;
    const Vec2 away = point - at;
    // The test for a diamond: the shares of both half sizes may add up to 1. Each half size is the
    // drawn one plus 2 texels, in world units, plus the reach.
    return std::abs(away.x) / ((float(shape.width) + Beyond) / texels + reach) + std::abs(away.y) / ((float(shape.height) + Beyond) / texels + reach) <= 1;
}

bool VoidRift::Hovered() const {
    if (TouchBrushes::Active()) {
        for (int brush = 0; brush < TouchBrushes::BrushCount(); ++brush)
            if (TouchBrushes::BrushLive(brush) && Covers(TouchBrushes::BrushWorld(brush), TouchReach())) return true;
        return false;
    }
    const auto pointer = PointerSource::WorldPosition();
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    // No pointer means no hover. Without a skill tree the fixed reach stands in for half the click
    // radius.
    return pointer && Covers(*pointer, tree ? tree->ClickRadius() / 2 : MouseReach);
}

bool VoidRift::Pressed() const {
    if (!TouchBrushes::Active()) return PointerSource::Down() && !PointerSource::OverUI() && Hovered();
    Vec2 tap;
    return TouchBrushes::TryPress(tap, Time::Now() - openedAt) && Covers(tap, TouchReach());
}

void VoidRift::Touch() {
    touchedAt = Time::Now();
    // A diamond that takes its share of the field.
    const Rect& field = PlayfieldBounds::PlayfieldRect;
    // A diamond's area is twice the product of its half sizes, here 3 × half². A field of 18 by 8
    // gives half = 4, so half sizes of 6 and 4 and an area of 48, a third of 144.
    const float half = std::sqrt(field.width * field.height * Rules::ZoneShare / (2 * ZoneAspect));
    zoneHalf = {ZoneAspect * half, half};
    zoneOn = true;
    if (TouchBrushes::Active()) TouchHaptics::Event(HapticEvent::RiftPress);
    PlayLog::Count(PlayLog::Feature::RiftClicked);
    if (AudioPool::Instance) AudioPool::Instance->Play(touchCue, 0.85f, AudioPool::Channel::UI, {.force = true});
    GardenEffectChip::ShowRift(Rules::ZoneFactor);
}

// --- The zone ---

float VoidRift::ZoneAge() const { return zoneOn ? float(Time::Now() - *touchedAt) - PopSeconds : -1; }

VoidRift::Zone VoidRift::ZoneAt(float age) {
    // Grows to 1.12 within 0.35 s and fades from 4.2 s to 5 s.
    return {Ease::OutQuad(Clamp01(age / SpreadSeconds)) * DrawnBeyond, Ease::Seg(age, Rules::ZoneSeconds - FadeSeconds, Rules::ZoneSeconds)};
}

void VoidRift::PushZone() const {
    const float age = ZoneAge();
    const Zone zone = ZoneAt(age);
    const bool open = age >= 0 && age < Rules::ZoneSeconds;
    GlobalShaderValues().SetVector(ZonePlace, {at.x, at.y, zoneHalf.x, zoneHalf.y});
    GlobalShaderValues().SetVector(ZoneState, open ? Vec4{zone.grown, zone.faded, 0, 1} : Vec4{});
}

double VoidRift::ZoneMultiplier(Vec2 point) {
    const VoidRift* rift = Instance;
    const float age = rift ? rift->ZoneAge() : -1;
    if (age < 0 || age >= Rules::ZoneSeconds) return 1;
    const float out = std::abs(point.x - rift->at.x) / rift->zoneHalf.x + std::abs(point.y - rift->at.y) / rift->zoneHalf.y;
    // The zone counts as it grows, but never beyond its true edge: after 0.175 s it reaches 0.84,
    // later 1 though 1.12 is drawn. Fading doesn't weaken it; the factor holds until the end.
    return out < std::min(ZoneAt(age).grown, 1.f) ? Rules::ZoneFactor : 1;
}

// Gives the middle of a zone younger than maxAge, and nothing during the pop or after the zone's
// end.
std::optional<Vec2> VoidRift::FreshZone(float maxAge) {
    const float age = Instance ? Instance->ZoneAge() : -1;
    if (age < 0 || age >= std::min(maxAge, Rules::ZoneSeconds)) return {};
    return Instance->at;
}

// --- Drawing ---

VoidRift::Shape VoidRift::ShapeNow() const {
    const float age = float(Time::Now() - openedAt);
    // Opens sideways: the height is full from the start, while the width grows from 0 to 12 texels
    // in 0.25 s.
    float width = Ease::OutQuad(Clamp01(age / OpenSeconds)) * Half, height = Half;
    if (touchedAt) {
        const float since = float(Time::Now() - *touchedAt);
        if (since < PopSeconds) {
            // Adds up to 3 texels both ways, at most half way through the pop, and is back at 0
            // when it ends.
            const float pop = 3 * std::sin(since * Pi / PopSeconds);
            width += pop;
            height += pop;
        }
        if (const float shut = (since - PopSeconds - Rules::ZoneSeconds) / ShutSeconds; shut > 0) width = std::max(0.f, 1 - shut) * Half;
    } else if (const float closing = (age - LifeSeconds + CloseSeconds) / CloseSeconds; closing > 0) {
        // Closes slowly at first: at 7.4 s, half way through the closing, it is still 9 texels
        // wide. A touch leaves this branch, so a rift caught while closing springs back to its
        // full width.
        width = std::max(0.f, 1 - closing * closing) * Half;
    }
    return {RoundToInt(double(width)), RoundToInt(double(height))};
}

void VoidRift::Draw() {
    const auto [width, height] = ShapeNow();
    // The rim thickens under the pointer only while the rift can still be touched.
    Look look{{width, height}, !touchedAt && Hovered() ? 2 : 1, {}};
    for (int n = 0; n < int(look.specks.size()) && width > 2; ++n) look.specks[std::size_t(n)] = Speck(n, float(Time::Now() - openedAt), width, height);
    // Repaints only when a whole texel, the rim or a speck has changed since the last picture.
    if (view.Shown() && look == drawn) return;
    drawn = look;

    // How far a texel is from the middle of a diamond: 1 on its edge.
    const auto out = [](int x, int y, int halfWidth, int halfHeight) {
        const float up = float(std::abs(y)) / float(halfHeight);
        // At width 0 only the middle column counts as inside; 9 puts every other column outside
        // and avoids dividing by 0.
        return halfWidth > 0 ? up + float(std::abs(x)) / float(halfWidth) : x == 0 ? up : 9;
    };
    view.Clear();
    for (int y = -height - look.rim; y <= height + look.rim; ++y)
        for (int x = -width - look.rim; x <= width + look.rim; ++x) {
            if (out(x, y, width, height) <= 1) view.Put(x, y, TT::Ink);
            else if (out(x, y, width + look.rim, height + look.rim) <= 1) view.Put(x, y, TT::Paper);
        }
    if (width > 2)
        for (const TexelPoint& speck : look.specks)
            if (out(speck.x, speck.y, width, height) < 0.8f) view.Put(speck.x, speck.y, &speck == look.specks.data() ? TT::Paper : TT::Mid);
    view.Show(at);
}

} // namespace Marrowvane
