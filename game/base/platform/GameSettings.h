#pragma once

#include "Engine.h"

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

struct PixelSize {
    int width = 0, height = 0;
    bool operator==(const PixelSize&) const = default;
};

// Every setting of the player. Each is read once and written back at once when it changes; what must follow a change
// without a listener (loudness, frame rate, window) is done here too.
struct GameSettings {
    static inline Event<> OnChanged;          // after any change; the store already answers with the new value
    static inline Event<> ScreenModeAdopted;  // the player switched full screen outside the settings

    // Sound. While the quiet mode is on, music and effects have a pair of volumes of their own.
    static float MasterVolume();
    static void SetMasterVolume(float volume);
    static float MusicVolume();
    static void SetMusicVolume(float volume);
    static float SfxVolume();
    static void SetSfxVolume(float volume);
    static bool AsmrMode();
    static void SetAsmrMode(bool on);
    static bool Muted();  // only phones can be muted
    static void SetMuted(bool on);

    // Picture and pace.
    static int MobilePerfPreset();  // a PerfPreset; the device's own until the player chooses
    static void SetMobilePerfPreset(int preset);
    static int MobileFps();
    static void SetMobileFps(int fps);
    static bool VSync();
    static void SetVSync(bool on);
    static int FrameCapIndex();
    static void SetFrameCapIndex(int index);
    static bool ShowFps();
    static void SetShowFps(bool on);

    // The desktop's window.
    static bool Fullscreen();
    static void SetFullscreen(bool on);
    static PixelSize WindowSize();
    static void SetWindowSize(PixelSize size);
    static bool SoftwareCursor();
    static void SetSoftwareCursor(bool on);

    // What the eye and the hand can bear.
    static int Shake();  // 0 off, 1 half, 2 full; so too Vibration
    static void SetShake(int strength);
    static int Vibration();
    static void SetVibration(int strength);
    static int Motion();  // 0 full, 1 less, 2 off
    static void SetMotion(int amount);
    static bool ReduceFlashing();
    static void SetReduceFlashing(bool on);
    static int DamageNumbers();  // 0 all, 1 big ones, 2 off
    static void SetDamageNumbers(int which);
    static int EffectAmount();  // 0 less, 1 normal, 2 more
    static void SetEffectAmount(int amount);
    static int TextSize();  // 0 normal, 1 large, 2 huge
    static void SetTextSize(int size);
    static int FontChoice();  // −1 the language's own, 0 pixel font, 1 readable
    static void SetFontChoice(int choice);
    static int NumberNotation();  // 0 normal, 1 scientific
    static void SetNumberNotation(int notation);

    // The field.
    static int SurfaceTierIndex();  // 0 A, 1 B, 2 C
    static void SetSurfaceTierIndex(int tier);
    static bool DarkField();
    static void SetDarkField(bool on);
    static bool CutleryOutline();
    static void SetCutleryOutline(bool on);
    static bool IdleCursorDrift();
    static void SetIdleCursorDrift(bool on);

    // First-run screens that were seen. No event.
    static bool PhotoNoticeSeen();
    static void SetPhotoNoticeSeen(bool seen);
    static bool TierPickerSeen();
    static void SetTierPickerSeen(bool seen);

    // What follows from them.
    static float ShakeMultiplier();
    static float VibrationMultiplier();
    static float EffectMultiplier();
    static bool ReadableFontFor(std::string_view languageCode);
    static int RecommendedMobileFps();
    static int EffectiveMobileFps();  // what the display can show
    static std::span<const int> MobileFpsChoices(float maxHz);
    static std::span<const int> MobileFpsChoices();
    static inline constexpr int FrameCaps[] = {60, 120, 144, 165, 240, -1};  // by FrameCapIndex; −1: none

    // The desktop's window sizes: those that are smaller than the display.
    static PixelSize DisplaySize();
    static std::vector<PixelSize> WindowSizes();
    static void StepWindowSize(int delta);
    static PixelSize ShownResolution();

    // The texts of a choice, by its stored value, in the language of the moment (SettingsTexts.cpp).
    class LabelSet {
    public:
        LabelSet(std::initializer_list<const char*> keys) : keys(keys) {}
        const std::vector<std::string>& Texts();
        int Count() const { return int(keys.size()); }
    private:
        std::vector<const char*> keys;
        std::vector<std::string> texts;
        int version = -1;
    };
    static const std::vector<std::string>& PerfPresetLabels();
    static const std::vector<std::string>& FontChoiceLabels();
    static const std::vector<std::string>& ShakeLabels();
    static const std::vector<std::string>& VibrationLabels();
    static const std::vector<std::string>& TextSizeLabels();
    static const std::vector<std::string>& MotionLabels();
    static const std::vector<std::string>& DamageNumberLabels();
    static const std::vector<std::string>& EffectAmountLabels();
    static const std::vector<std::string>& SurfaceTierLabels();
    static const std::vector<std::string>& NumberNotationLabels();

    static void SetMobileResting(bool resting);  // nobody touches the phone
    static void AdoptScreenMode(bool fullscreenNow);
    static void ResetToDefaults();
    static Vec2 ChosenWindow();  // before there is one; none when the game covers the screen
    static void ApplySavedOnBoot();
    static void ResetStatics();
};

} // namespace Marrowvane
