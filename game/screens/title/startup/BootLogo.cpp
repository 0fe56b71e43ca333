#include "title/startup/BootLogo.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/Assets.h"
#include "engine/core/Preferences.h"
#include "engine/core/Scene.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "Scenes.h"
#include "input/PadCursor.h"
#include "input/PointerSource.h"
#include "input/TouchBrushes.h"
#include "kit/UiScale.h"
#include "platform/DevArgs.h"
#include "platform/Platform.h"
#include "surfaces/FirstUseWarmup.h"
#include "title/startup/StartScreens.h"

#include <algorithm>
#include <charconv>

namespace Marrowvane {
namespace {

constexpr float FadesOut = BootLogo::FadeIn + BootLogo::Hold, Black = FadesOut + BootLogo::FadeOut, Over = Black + BootLogo::Lift;

std::int64_t LastShown() {
    const std::string text = Preferences::GetText(BootLogo::MobileLastShownKey);
    std::int64_t ticks = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), ticks);
    return error == std::errc{} && end == text.data() + text.size() ? ticks : 0;
}

} // namespace

// --- Whether it shows ---

bool BootLogo::IsAutomation() {
    static constexpr std::string_view switches[] = {"-locqa", "-perfsweep", "-perfrush", "-hitchprobe", "-storetake", "-trailershoot", "-mobilebench"};
    return std::any_of(DevArgs::All().begin(), DevArgs::All().end(), [](const std::string& argument) {
        return std::find(std::begin(switches), std::end(switches), Text::FoldCase(argument)) != std::end(switches);
    });
}

bool BootLogo::RecentlyShown(std::int64_t lastTicks, std::int64_t nowTicks, std::int64_t hours) {
    return lastTicks >= 1 && nowTicks >= lastTicks && nowTicks - lastTicks < hours * 3600 * Time::TicksPerSecond;
}

bool BootLogo::ShouldSkip(bool isMobile) { return isMobile && RecentlyShown(LastShown(), Time::UtcTicks(), MobileSkipHours); }

void BootLogo::MarkShown(bool isMobile) {
    if (!isMobile) return;
    Preferences::SetText(MobileLastShownKey, std::to_string(Time::UtcTicks()));
    Preferences::Flush();
}

void BootLogo::Boot() {
    if (std::exchange(shownThisRun, true)) return;
    if (Scenes::Active()->name != TitleScene || !StartScreens::Wanted() || ShouldSkip(Platform::IsMobile())) return;
    auto* picture = Assets::Load<Texture>("UI/quillory_logo");
    if (!picture) return Log::Warning("BootLogo: Resources/UI/quillory_logo가 없다 — 로고 없이 시작한다.");
    MarkShown(Platform::IsMobile());
    Node::CreateRect("BootLogo")->Add<BootLogo>()->Build(picture);
}

// --- The picture ---

void BootLogo::Build(Texture* picture) {
    instance = this;
    GetNode().Add<Canvas>()->order = SortingOrder;
    backdrop = Node::CreateRect("Backdrop", &GetNode())->Add<Image>();
    backdrop->GetNode().Stretch();
    backdrop->SetColor(Color::Black());
    logo = Node::CreateRect("Logo", &GetNode())->Add<RawImage>();
    logo->GetNode().SetAnchor({0, 0});
    logo->GetNode().SetPivot({0, 0});
    logo->SetTexture(picture);
    logo->SetColor({1, 1, 1, 0});
    logo->takesPointers = false;
    Place();
}

// In the middle, its pixels whole ones of the screen.
void BootLogo::Place() {
    constexpr float scaleAt1080 = 12;
    placedFor = Screen::Size();
    const float k = std::max(1.f, Round(UiScale::RefHeight() * scaleAt1080 / 1080));
    const Vec2 size{LogoWidth * k, LogoHeight * k}, corner = (placedFor - size) / 2;
    logo->GetNode().SetSizeDelta(size);
    logo->GetNode().SetAnchoredPosition({std::floor(corner.x), std::floor(corner.y)});
}

void BootLogo::Update() {
    constexpr float longestStep = 1 / 30.f;  // the first frame is a slow one
    if (Screen::Size() != placedFor) Place();
    const bool stands = clock >= FadeIn && clock < FadesOut;
    clock += stands ? Time::RealStep(FadesOut - clock) : Time::RealStep(longestStep);
    if (stands) FirstUseWarmup::OneOfOthers();  // nobody sees a slow frame while nothing moves
    if (!std::exchange(fingerMarked, true) && TouchBrushes::Active()) liftMark = PointerSource::FingerMark();
    if (clock >= SkipAfter && clock < FadesOut && SkipPressed()) clock = SkippedClock(clock);
    logo->SetColor({1, 1, 1, LogoAlpha(clock)});
    backdrop->SetColor({0, 0, 0, BackdropAlpha(clock)});
    if (clock >= Over) Destroy(&GetNode());
}

bool BootLogo::SkipPressed() const {
    return PointerSource::Down() || Input::AnyKeyDown() || PadCursor::EscDown() || (TouchBrushes::Active() && PointerSource::LiftNowAfter(liftMark));
}

float BootLogo::SkippedClock(float clock) { return FadesOut + (1 - LogoAlpha(clock)) * FadeOut; }

float BootLogo::LogoAlpha(float clock) {
    return clock < FadesOut ? SmoothStep(0, 1, clock / FadeIn) : 1 - SmoothStep(0, 1, (clock - FadesOut) / FadeOut);
}

float BootLogo::BackdropAlpha(float clock) { return 1 - SmoothStep(0, 1, (clock - Black) / Lift); }

} // namespace Marrowvane
