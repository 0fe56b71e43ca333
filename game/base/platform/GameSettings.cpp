/*
 * Keeps the player's settings in one store of caches over Preferences. A getter reads its key on
 * first use, brings a bad value into range and remembers it; a setter that finds a difference
 * updates the cache, writes the key and ends in Saved, which flushes, applies the effect and
 * raises OnChanged. The apply functions take no value but ask the getters again, so the cache has
 * to change before they run. ApplySavedOnBoot empties the caches and puts the saved picture, pace
 * and loudness into effect.
 */
#include "platform/GameSettings.h"

#include "engine/core/Preferences.h"
#include "engine/device/Device.h"
#include "platform/AudioMute.h"
#include "platform/MobilePerf.h"
#include "platform/MobileRenderScale.h"
#include "platform/Platform.h"
#include "platform/ScreenModeWatcher.h"
#include "text/UiFonts.h"

#include <algorithm>
#include <optional>

namespace Marrowvane {
namespace {

// Lives only as long as the run and is not saved.
bool mobileResting = false;

// What follows a change at once.
void ApplyFrames() {
    if (!Platform::IsMobile()) {
        Screen::SetVerticalSync(GameSettings::VSync());
        // With vertical sync on, the chosen cap is put aside by -1, the same value that stands for
        // no cap in FrameCaps.
        Screen::SetFrameRate(GameSettings::VSync() ? -1 : GameSettings::FrameCaps[GameSettings::FrameCapIndex()]);
        return;
    }
    Screen::SetVerticalSync(false);
    const int fps = GameSettings::EffectiveMobileFps(), rest = MobilePerf::Now().restFps;
    // Resting can only slow the game down: 60 with a rest rate of 30 gives 30, 30 with a rest rate
    // of 60 stays 30. A rest rate of 0 changes nothing.
    Screen::SetFrameRate(mobileResting && rest > 0 ? std::min(fps, rest) : fps);
}

void ApplyScreen() {
    if (Platform::IsMobile()) return;
    const bool full = GameSettings::Fullscreen();
    const PixelSize size = full ? GameSettings::DisplaySize() : GameSettings::WindowSize();
    Screen::SetWindow(size.width, size.height, full);
}

void ApplyMobilePerf() {
    ApplyFrames();
    MobileRenderScale::Apply();
}

// The effect comes before the event, so listeners meet a frame rate or window that was already
// asked for. Settings without an effect of their own pass nullptr.
void Saved(void (*apply)()) {
    Preferences::Flush();
    if (apply) apply();
    GameSettings::OnChanged();
}

// A whole number under one key: a choice, or a switch, whose every value but 0 is on.
struct Choice {
    const char* key;
    int missing, low, high;
    void (*apply)() = nullptr;
    std::optional<int> cache{};

    int Get() {
        // The range is forced on reading, but the key is not rewritten: a saved 7 in a range of 0
        // to 2 answers 2, and 7 stays on disk until the next Set that writes.
        if (!cache) cache = Clamp(Preferences::GetInt(key, missing), low, high);
        return *cache;
    }
    void Set(int value) {
        value = Clamp(value, low, high);
        // An empty cache equals no value, so a Set before the first Get writes and raises the
        // event even if the same value is already saved.
        if (cache == value) return;
        cache = value;
        Preferences::SetInt(key, value);
        Saved(apply);
    }
    void Reset() { Set(missing); }
};
// Works like Choice, including the write on a Set that comes before the first Get.
struct Switch {
    const char* key;
    bool missing;
    void (*apply)() = nullptr;
    std::optional<bool> cache{};

    bool Get() {
        if (!cache) cache = Preferences::GetInt(key, missing) != 0;
        return *cache;
    }
    void Set(bool on) {
        if (cache == on) return;
        cache = on;
        Preferences::SetInt(key, on);
        Saved(apply);
    }
    void Reset() { Set(missing); }
};
struct Volume {
    const char* key;
    float missing;
    void (*apply)() = nullptr;  // before it is written: the ear is quicker than the disk
    std::optional<float> cache{};

    float Get() {
        if (!cache) cache = Clamp01(Preferences::GetFloat(key, missing));
        return *cache;
    }
    void Set(float value) {
        // Only NaN differs from itself; it is replaced by the default, so that it reaches neither
        // the cache nor the disk.
        value = value == value ? Clamp01(value) : missing;
        if (cache && Approximately(*cache, value)) return;
        cache = value;
        // Runs after the cache is set, because the master volume's function reads the loudness
        // back through MasterVolume.
        if (apply) apply();
        Preferences::SetFloat(key, value);
        // nullptr, as the effect has already run above.
        Saved(nullptr);
    }
    void Reset() { Set(missing); }
};

// The keys are what finds a player's saved values again: a renamed key makes its setting fall back
// to the default given here. The ranges have to fit the tables that are indexed by the values,
// such as ShakeScales and EffectScales.
struct Store {
    Volume master{"settings.masterVolume", 1, [] { AudioMute::ApplyListener(GameSettings::MasterVolume()); }};
    Volume music{"settings.musicVolume", 0.5f}, sfx{"settings.sfxVolume", 1};
    Volume quietMusic{"settings.asmr.musicVolume", 0}, quietSfx{"settings.asmr.sfxVolume", 1};
    Switch quiet{"settings.asmrMode", false}, muted{"settings.muted", false, AudioMute::SettingChanged};

    Switch vsync{"settings.vsync", true, ApplyFrames}, showFps{"settings.showFps", false};
    Switch fullscreen{"settings.fullscreen", true, ApplyScreen}, softwareCursor{"settings.softwareCursor", true};

    Switch reduceFlashing{"settings.reduceFlashing", false}, cutleryOutline{"settings.cutleryOutline", true};
    Switch darkField{"settings.darkField", false}, idleCursorDrift{"settings.idleCursorDrift", true};
    Choice shake{"settings.shake", 2, 0, 2}, vibration{"settings.vibration", 2, 0, 2}, motion{"settings.motion", 0, 0, 2};
    Choice damageNumbers{"settings.damageNumbers", 0, 0, 2}, effectAmount{"settings.effectAmount", 1, 0, 2};
    Choice textSize{"settings.textSize", 0, 0, 2}, fontChoice{"settings.fontStyle", -1, -1, 1, UiFonts::StyleChanged};
    Choice notation{"settings.numberNotation", 0, 0, 1};

    // Those with rules of their own.
    std::optional<int> preset, mobileFps, frameCap, surfaceTier;
    // The size as stored, which may be 0 by 0 or too large for the display; WindowSize sorts that
    // out.
    std::optional<PixelSize> window;
} store;

// The index of the last entry, 5 of six. That entry has to stay the -1, or the default would
// become a real cap.
constexpr int NoCap = std::size(GameSettings::FrameCaps) - 1;
constexpr float ShakeScales[] = {0, 0.5f, 1}, EffectScales[] = {0.4f, 1, 1.4f};
// The first option is what SetMobileFps falls back on, so 60 stands ahead of 30. The other two
// lists are what a display of low or high rate is offered.
constexpr int MobileFpsOptions[] = {60, 30, 120}, ChoicesLow[] = {30, 60}, ChoicesHigh[] = {30, 60, 120};
// The order carries meaning twice: StoredWindow takes an old choice of 0 to 2 as an index, and
// WindowSize takes the last size that fits as the largest. New sizes belong at the end, in rising
// order.
constexpr PixelSize WindowCandidates[] = {{1280, 720}, {1920, 1080}, {2560, 1440}, {3200, 1800}, {3840, 2160}};

bool Among(std::span<const int> options, int value) { return std::find(options.begin(), options.end(), value) != options.end(); }

// The common end of the setters whose reading rules don't fit Choice. The caller has already
// checked the value and decided that it must be written.
void Write(std::optional<int>& cache, const char* key, int value, void (*apply)()) {
    cache = value;
    Preferences::SetInt(key, value);
    Saved(apply);
}

constexpr const char* PresetKey = "settings.perfPreset";
constexpr const char* MobileFpsKey = "settings.mobileFps";

// Back to what the device recommends.
void ResetMobilePerf() {
    // The keys are deleted, not overwritten with the recommendation, so that Preferences::Has
    // tells again that the player has chosen nothing. The caches must go too, or the getters would
    // keep answering with the old choice.
    Preferences::Delete(PresetKey);
    Preferences::Delete(MobileFpsKey);
    store.preset.reset();
    store.mobileFps.reset();
    Saved(ApplyMobilePerf);
}

PixelSize StoredWindow() {
    const PixelSize size{Preferences::GetInt("settings.windowW"), Preferences::GetInt("settings.windowH")};
    if (size.width >= 1 && size.height >= 1) return size;
    const int old = Preferences::GetInt("settings.resolution", -1);  // the choice of earlier versions
    // An old 1 becomes 1920 by 1080. Without any choice the result is 0 by 0, which matches no
    // candidate and so leads WindowSize to the largest that fits.
    return old >= 0 && old <= 2 ? WindowCandidates[old] : PixelSize{};
}

} // namespace

float GameSettings::MasterVolume() { return store.master.Get(); }
void GameSettings::SetMasterVolume(float volume) { store.master.Set(volume); }
// The quiet mode only picks which pair is read and set; nothing is copied between the pairs, so
// each returns as it was left.
float GameSettings::MusicVolume() { return (AsmrMode() ? store.quietMusic : store.music).Get(); }
void GameSettings::SetMusicVolume(float volume) { (AsmrMode() ? store.quietMusic : store.music).Set(volume); }
float GameSettings::SfxVolume() { return (AsmrMode() ? store.quietSfx : store.sfx).Get(); }
void GameSettings::SetSfxVolume(float volume) { (AsmrMode() ? store.quietSfx : store.sfx).Set(volume); }
bool GameSettings::AsmrMode() { return store.quiet.Get(); }
void GameSettings::SetAsmrMode(bool on) { store.quiet.Set(on); }
bool GameSettings::Muted() { return AudioMute::Lives() && store.muted.Get(); }
// Where muting doesn't live, Muted is false whatever is stored, and the stored value is left
// alone.
void GameSettings::SetMuted(bool on) { if (AudioMute::Lives() && on != Muted()) store.muted.Set(on); }

int GameSettings::MobilePerfPreset() {
    if (!store.preset) {
        const int recommended = int(DeviceTier::Current().preset), saved = Preferences::GetInt(PresetKey, recommended);
        // A saved preset outside the range gives way to the recommendation instead of the nearest
        // preset. Reading doesn't write it, so the choice still counts as unmade.
        store.preset = saved >= 0 && saved < MobilePerf::PresetCount ? saved : recommended;
    }
    return *store.preset;
}
void GameSettings::SetMobilePerfPreset(int preset) {
    preset = Clamp(preset, 0, MobilePerf::PresetCount - 1);
    // The device's recommendation is written once the player confirms it.
    if (store.preset != preset || !Preferences::Has(PresetKey)) Write(store.preset, PresetKey, preset, ApplyMobilePerf);
}
int GameSettings::MobileFps() {
    if (!store.mobileFps) {
        const int saved = Preferences::GetInt(MobileFpsKey, RecommendedMobileFps());
        // A saved 45 is none of the options and yields the device's rate.
        store.mobileFps = Among(MobileFpsOptions, saved) ? saved : RecommendedMobileFps();
    }
    return *store.mobileFps;
}
void GameSettings::SetMobileFps(int fps) {
    if (!Among(MobileFpsOptions, fps)) fps = MobileFpsOptions[0];
    // A missing key forces the write even if the rate is the one already shown; from then on it is
    // the player's choice and no longer follows the recommendation.
    if (store.mobileFps != fps || !Preferences::Has(MobileFpsKey)) Write(store.mobileFps, MobileFpsKey, fps, ApplyFrames);
}
bool GameSettings::VSync() { return store.vsync.Get(); }
void GameSettings::SetVSync(bool on) { store.vsync.Set(on); }
int GameSettings::FrameCapIndex() {
    if (!store.frameCap) {
        const int saved = Preferences::GetInt("settings.frameCap", NoCap);
        // Anything out of range means no cap, so a saved -2 gives 5. The setter clamps instead and
        // would turn -2 into 0.
        store.frameCap = saved >= 0 && saved <= NoCap ? saved : NoCap;
    }
    return *store.frameCap;
}
void GameSettings::SetFrameCapIndex(int index) {
    index = Clamp(index, 0, NoCap);
    if (store.frameCap != index) Write(store.frameCap, "settings.frameCap", index, ApplyFrames);
}
bool GameSettings::ShowFps() { return store.showFps.Get(); }
void GameSettings::SetShowFps(bool on) { store.showFps.Set(on); }

bool GameSettings::Fullscreen() { return store.fullscreen.Get(); }
void GameSettings::SetFullscreen(bool on) { store.fullscreen.Set(on); }
PixelSize GameSettings::WindowSize() {
    if (!store.window) store.window = StoredWindow();
    // A size that no longer fits the display keeps its key; until the player picks another, the largest one serves.
    const auto sizes = WindowSizes();
    // back() is sound because WindowSizes returns at least one size.
    return std::find(sizes.begin(), sizes.end(), *store.window) != sizes.end() ? *store.window : sizes.back();
}
void GameSettings::SetWindowSize(PixelSize size) {
    // Compares with the stored size, not with the one WindowSize shows. If 3840 by 2160 is stored
    // and a 1920 by 1080 display shows 1280 by 720, picking 1280 by 720 is still a change and is
    // written.
    if (store.window == size) return;
    store.window = size;
    Preferences::SetInt("settings.windowW", size.width);
    Preferences::SetInt("settings.windowH", size.height);
    Saved(ApplyScreen);
}
bool GameSettings::SoftwareCursor() { return store.softwareCursor.Get(); }
void GameSettings::SetSoftwareCursor(bool on) { store.softwareCursor.Set(on); }

int GameSettings::Shake() { return store.shake.Get(); }
void GameSettings::SetShake(int strength) { store.shake.Set(strength); }
int GameSettings::Vibration() { return store.vibration.Get(); }
void GameSettings::SetVibration(int strength) { store.vibration.Set(strength); }
int GameSettings::Motion() { return store.motion.Get(); }
void GameSettings::SetMotion(int amount) { store.motion.Set(amount); }
bool GameSettings::ReduceFlashing() { return store.reduceFlashing.Get(); }
void GameSettings::SetReduceFlashing(bool on) { store.reduceFlashing.Set(on); }
int GameSettings::DamageNumbers() { return store.damageNumbers.Get(); }
void GameSettings::SetDamageNumbers(int which) { store.damageNumbers.Set(which); }
int GameSettings::EffectAmount() { return store.effectAmount.Get(); }
void GameSettings::SetEffectAmount(int amount) { store.effectAmount.Set(amount); }
int GameSettings::TextSize() { return store.textSize.Get(); }
void GameSettings::SetTextSize(int size) { store.textSize.Set(size); }
int GameSettings::FontChoice() { return store.fontChoice.Get(); }
void GameSettings::SetFontChoice(int choice) { store.fontChoice.Set(choice); }
int GameSettings::NumberNotation() { return store.notation.Get(); }
void GameSettings::SetNumberNotation(int notation) { store.notation.Set(notation); }

int GameSettings::SurfaceTierIndex() {
    if (!store.surfaceTier) {
        // Who chose the calm surface in an earlier version keeps it.
        const int missing = Preferences::GetInt("settings.calmSurface") != 0 ? 2 : 1;
        // The old key only supplies the default; once a tier is saved under the new key, it no
        // longer matters.
        store.surfaceTier = Clamp(Preferences::GetInt("settings.surfaceTier", missing), 0, 2);
    }
    return *store.surfaceTier;
}
void GameSettings::SetSurfaceTierIndex(int tier) {
    tier = Clamp(tier, 0, 2);
    if (store.surfaceTier != tier) Write(store.surfaceTier, "settings.surfaceTier", tier, nullptr);
}
bool GameSettings::DarkField() { return store.darkField.Get(); }
void GameSettings::SetDarkField(bool on) { store.darkField.Set(on); }
bool GameSettings::CutleryOutline() { return store.cutleryOutline.Get(); }
void GameSettings::SetCutleryOutline(bool on) { store.cutleryOutline.Set(on); }
bool GameSettings::IdleCursorDrift() { return store.idleCursorDrift.Get(); }
void GameSettings::SetIdleCursorDrift(bool on) { store.idleCursorDrift.Set(on); }

// These marks have no cache: each question goes to Preferences, and the flush keeps a seen screen
// seen if the game ends soon after.
static void SetSeen(const char* key, bool seen) {
    Preferences::SetInt(key, seen);
    Preferences::Flush();
}
bool GameSettings::PhotoNoticeSeen() { return Preferences::GetInt("settings.photoNoticeSeen") != 0; }
void GameSettings::SetPhotoNoticeSeen(bool seen) { SetSeen("settings.photoNoticeSeen", seen); }
bool GameSettings::TierPickerSeen() { return Preferences::GetInt("settings.tierPickerSeen") != 0; }
void GameSettings::SetTierPickerSeen(bool seen) { SetSeen("settings.tierPickerSeen", seen); }

// Shake stays within 0 to 2 on reading and on setting, which keeps the index inside the three
// scales.
float GameSettings::ShakeMultiplier() { return ShakeScales[Shake()]; }
float GameSettings::VibrationMultiplier() { return ShakeScales[Vibration()]; }
float GameSettings::EffectMultiplier() { return EffectScales[EffectAmount()] * MobilePerf::FxScale(); }

int GameSettings::RecommendedMobileFps() { return Platform::IsMobile() ? DeviceTier::Current().fps : 60; }
std::span<const int> GameSettings::MobileFpsChoices(float maxHz) {
    // The margin below 90 lets a display count whose rate is reported slightly lower, such as
    // 89.9. One of 59.9 is offered 30 and 60 only.
    if (maxHz >= 89.5f) return ChoicesHigh;
    return ChoicesLow;
}
std::span<const int> GameSettings::MobileFpsChoices() { return MobileFpsChoices(DisplayRate::MaxRefreshHz()); }
// A saved 120 on a 60 Hz display runs at the recommended rate, but the choice itself stays and
// works again where the display allows it.
int GameSettings::EffectiveMobileFps() { return Among(MobileFpsChoices(), MobileFps()) ? MobileFps() : RecommendedMobileFps(); }

PixelSize GameSettings::DisplaySize() {
    const ScreenMode display = Screen::Display();
    if (display.width > 0 && display.height > 0) return {display.width, display.height};
    // At least 1 each way, so that callers don't get an empty size when neither the display nor
    // the window has one yet.
    return {std::max(Screen::Width(), 1), std::max(Screen::Height(), 1)};
}
std::vector<PixelSize> GameSettings::WindowSizes() {
    const PixelSize display = DisplaySize();
    std::vector<PixelSize> sizes;
    // Both sides must be strictly smaller: a display of 2560 by 1440 gets 1280 by 720 and 1920 by
    // 1080, not its own size.
    for (const PixelSize size : WindowCandidates)
        if (size.width < display.width && size.height < display.height) sizes.push_back(size);
    // Keeps the list from being empty on a small display, on which WindowSize and StepWindowSize
    // rely.
    if (sizes.empty()) sizes.push_back(WindowCandidates[0]);
    return sizes;
}
void GameSettings::StepWindowSize(int delta) {
    if (Fullscreen()) return;
    const auto sizes = WindowSizes();
    const int at = int(std::find(sizes.begin(), sizes.end(), WindowSize()) - sizes.begin());
    // Steps wrap around: with three sizes, one step on from index 2 leads to 0. WindowSize returns
    // a member of this same list, so the search finds it.
    SetWindowSize(sizes[std::size_t(Mod(at + delta, int(sizes.size())))]);
}
PixelSize GameSettings::ShownResolution() { return Fullscreen() ? DisplaySize() : WindowSize(); }

void GameSettings::SetMobileResting(bool resting) {
    // The new state is stored before ApplyFrames reads it. Repeated calls with the same state, or
    // a preset without a rest rate, set no frame rate.
    if (std::exchange(mobileResting, resting) != resting && MobilePerf::Now().restFps > 0) ApplyFrames();
}

void GameSettings::AdoptScreenMode(bool fullscreenNow) {
    // Agreement ends it here, so a switch made through the settings themselves isn't announced as
    // one from outside.
    if (fullscreenNow == Fullscreen()) return;
    Log::Info("[GameSettings] 설정 밖에서 화면 모드가 바뀌었다(Alt+Enter 등) — {} 설정을 맞춘다", fullscreenNow ? "전체화면으로" : "창 모드로");
    SetFullscreen(fullscreenNow);
    // Comes after SetFullscreen has saved and raised OnChanged, so listeners of this event find
    // the setting already in line.
    ScreenModeAdopted();
}

// Text size, font and window stay: whoever resets the rest still has to read it.
void GameSettings::ResetToDefaults() {
    // Goes to the volumes directly, because SetMusicVolume and SetSfxVolume would reach only the
    // pair of the current mode. Each reset that changes something raises OnChanged by itself, so
    // listeners may hear many in a row and see a half-reset state in between.
    for (Volume* volume : {&store.master, &store.music, &store.sfx, &store.quietMusic, &store.quietSfx}) volume->Reset();
    SetMuted(false);
    SetFrameCapIndex(NoCap);
    SetSurfaceTierIndex(1);
    // On phones the choice is withdrawn, so preset and rate follow the device again; elsewhere 60
    // is set as a value.
    if (Platform::IsMobile()) ResetMobilePerf();
    else SetMobileFps(60);
    for (Switch* way : {&store.quiet, &store.vsync, &store.softwareCursor, &store.showFps, &store.cutleryOutline, &store.darkField,
                        &store.reduceFlashing}) way->Reset();
    if (Platform::IsMobile()) store.idleCursorDrift.Reset();
    for (Choice* choice : {&store.shake, &store.vibration, &store.motion, &store.damageNumbers, &store.effectAmount, &store.notation}) choice->Reset();
}

Vec2 GameSettings::ChosenWindow() {
    // Zero by zero tells the caller that no window size was chosen.
    if (Fullscreen()) return {};
    const PixelSize size = WindowSize();
    return {float(size.width), float(size.height)};
}

void GameSettings::ApplySavedOnBoot() {
    // Has to come first, or the calls below would apply values cached earlier instead of the saved
    // ones.
    ResetStatics();
    AudioMute::ApplyListener(MasterVolume());
    // With none of these keys saved, the window is left as it opened, rather than forced into the
    // defaults.
    if (Preferences::Has("settings.resolution") || Preferences::Has("settings.windowW") || Preferences::Has("settings.fullscreen")) ApplyScreen();
    ApplyFrames();
    if (!Platform::IsMobile()) ScreenModeWatcher::Ensure();
}

void GameSettings::ResetStatics() {
    // Empties every cache without touching Preferences, so the next getter reads its key anew. No
    // event is raised.
    store = {};
    mobileResting = false;
}

} // namespace Marrowvane
