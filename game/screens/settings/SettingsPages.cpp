// What can be set: the rows of the pages for sound, display, graphics and comfort.
#include "settings/SettingsWindow.h"

#include "input/TouchHaptics.h"
#include "platform/DeviceTier.h"
#include "platform/GameSettings.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "settings/LanguageSwitch.h"
#include "text/Loc.h"

namespace Marrowvane {

using S = GameSettings;

void SettingsWindow::BuildSound(Node* page) {
    AddSlider(page, "settings.volume", S::MasterVolume, S::SetMasterVolume, 0.1f);
    AddSlider(page, "settings.music_volume", S::MusicVolume, S::SetMusicVolume, 0.05f);
    AddSlider(page, "settings.sfx_volume", S::SfxVolume, S::SetSfxVolume, 0.1f);
    AddToggle(page, "settings.asmr", S::AsmrMode, [this](bool on) {
        S::SetAsmrMode(on);
        RefreshAll();  // it has volumes of its own
    });
}

void SettingsWindow::BuildDisplay(Node* page) {
    if (Platform::IsMobile()) return BuildMobileDisplay(page);
    const auto size = [] {
        const PixelSize shown = S::ShownResolution();
        return fmt::format("{} x {}", shown.width, shown.height);
    };
    AddStepper(page, "settings.resolution", size, S::StepWindowSize, [] { return !S::Fullscreen(); });
    AddToggle(page, "settings.fullscreen", S::Fullscreen, [this](bool on) {
        S::SetFullscreen(on);
        RefreshAll();
    });
    AddToggle(page, "settings.vsync", S::VSync, S::SetVSync);
    const auto cap = [] {
        const int rate = S::FrameCaps[S::FrameCapIndex()];
        return rate < 1 ? Loc::T("settings.frame_cap.unlimited") : std::to_string(rate);
    };
    AddStepper(page, "settings.frame_cap", cap, [](int way) { S::SetFrameCapIndex(Mod(S::FrameCapIndex() + way, int(std::size(S::FrameCaps)))); });
    AddToggle(page, "settings.software_cursor", S::SoftwareCursor, S::SetSoftwareCursor);
    AddToggle(page, "settings.show_fps", S::ShowFps, S::SetShowFps);
}

void SettingsWindow::BuildMobileDisplay(Node* page) {
    AddCells(page, "settings.perf.preset", S::PerfPresetLabels(), S::MobilePerfPreset, S::SetMobilePerfPreset, int(DeviceTier::Current().preset));
    const std::span<const int> offered = S::MobileFpsChoices();
    const std::vector<int> rates(offered.begin(), offered.end());
    std::vector<std::string> labels;
    for (int rate : rates) labels.push_back(std::to_string(rate));
    AddCells(page, "settings.frame_cap", labels,
             [rates] {
                 const auto found = std::find(rates.begin(), rates.end(), S::EffectiveMobileFps());
                 return found == rates.end() ? -1 : int(found - rates.begin());
             },
             [rates](int i) { S::SetMobileFps(rates[std::size_t(i)]); });
    AddToggle(page, "settings.show_fps", S::ShowFps, S::SetShowFps);
}

void SettingsWindow::BuildGraphics(Node* page) {
    AddChoice(page, "settings.tier", S::SurfaceTierLabels, S::SurfaceTierIndex, S::SetSurfaceTierIndex);
    AddToggle(page, "settings.dark", S::DarkField, S::SetDarkField);
    AddToggle(page, "settings.outline", S::CutleryOutline, S::SetCutleryOutline);
    AddChoice(page, "settings.notation", S::NumberNotationLabels, S::NumberNotation, S::SetNumberNotation);
}

void SettingsWindow::BuildComfort(Node* page) {
    const bool mobile = Platform::IsMobile();
    if (mobile)
        AddChoice(page, "settings.text_size", S::TextSizeLabels, S::TextSize, [](int size) {
            if (!Moment::Is(Moment::TestRoom)) LanguageSwitch::ApplyTextSize(size);
        });
    AddChoice(page, "settings.shake", S::ShakeLabels, S::Shake, S::SetShake);
    if (mobile && TouchHaptics::HasVibrator()) AddChoice(page, "settings.vibration", S::VibrationLabels, S::Vibration, S::SetVibration);
    if (mobile) AddToggle(page, "settings.idle_cursor", S::IdleCursorDrift, S::SetIdleCursorDrift);
    AddToggle(page, "settings.flashing", S::ReduceFlashing, S::SetReduceFlashing);
    AddChoice(page, "settings.motion", S::MotionLabels, S::Motion, S::SetMotion);
    AddChoice(page, "settings.damage_numbers", S::DamageNumberLabels, S::DamageNumbers, S::SetDamageNumbers);
    AddChoice(page, "settings.debris", S::EffectAmountLabels, S::EffectAmount, S::SetEffectAmount);
}

} // namespace Marrowvane
