#pragma once

#include "audio/KillVoices.h"
#include "audio/LandingVoices.h"
#include "kit/UiSfx.h"
#include "platform/GameSettings.h"

#include <array>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace Marrowvane {

// How a sound is played, beside its volume.
struct Tone {
    float pitch = 1;
    bool jitter = false;  // each time a little different
    bool force = false;   // also right behind another one of its channel
};

// The player of all sound effects in the game scene. Every event of the game has its cue here (SoundCues.cpp); a cue never
// fails, at worst it is silent. Landings and kills, of which there may be hundreds, have voices of their own.
class AudioPool final : public UiSfx::Voice {
public:
    static inline Ref<AudioPool> Instance;
    enum class Channel { Landing, Launch, Pickup, Kill, UI };  // all but UI are sounds of the field
    static constexpr int ChannelCount = 5;

    // What the scene may tune.
    int sourceCount = 16;
    std::array<float, ChannelCount> channelMinInterval{0.05f, 0.05f, 0.03f, 0.15f, 0.02f};  // seconds between two plays
    float pitchJitter = 0.06f;
    Vec2 landingVolumeByDensity{0.5f, 0.3f}, landingIntervalByDensity{0.05f, 0.12f};  // in calm play, in a storm
    float ladderWindow = 0.4f;
    int ladderMaxSteps = 8;

    // Any clip.
    static Clip* Sfx(std::string_view name);  // from "Sfx/", and begins to load it; none when missing
    void Play(Clip* clip, float volume, Channel channel, Tone tone = {});
    void PlayOneOf(std::span<Clip* const> clips, float volume, Channel channel, float pitch = 1);
    // Climbs a step for each play that follows closely; the scale holds semitones.
    void PlayLadder(Clip* clip, float volume, Channel channel, std::span<const int> scale = {});

    // Landings and kills.
    void PlayLanding(const SurfaceDef* surface, const CutleryDef* def, Vec2 at, int weight, bool manual);
    void PlayMaterialKill(const SurfaceDef* surface, Vec2 origin, bool chain);
    void PlayKill(float volume, bool chain);
    Clip* KillClipOf(const SurfaceDef* surface);
    const LandKit* KitOf(const SurfaceDef* surface) { return kits.Material(surface); }  // may be absent
    float LandingRate() const { return landings.Rate(); }  // a second

    // The field.
    void PlayHeavyHit(float volume);
    void PlayBossKill();
    void PlayJar();
    void PlayJarBurst(int count);
    void PlayCoin();
    void PlaySugarZone();
    void PlayFrostZone();
    void PlayFizz();
    void PlaySprout();
    void PlayGoldenHarvest();
    void PlayGardenTally(int step);
    void PlayGardenTallyLand();
    void PlayGardenRipenGold();

    // Events and ceremonies.
    void PlayHotTime();
    void PlayUnlock();
    void PlayCombo(int tier);
    void PlayFlip(int count);
    void PlayFlipImpact(float volume);
    void PlayFlipLaunch();
    void PlayFlipWindow();
    void PlayFlipFade();
    void PlayCrepeStamp();
    enum class SlamCue { Land, Swish, Ding, Twinkle, Squash, Launch, Impact, Berry, Peel, Break, Final, Flutter };
    void PlaySlam(SlamCue cue, int k, float gain);
    void PlayLegend(std::string_view boon, std::string_view layer, float semis, int k, float gain);
    static float LegendLead(std::string_view boon, std::string_view layer);  // seconds from its start to its accent

    // Windows, cards and purchases.
    void RequestClick() override;  // the click of any button, at the end of this frame …
    void MarkButtonResult();       // … unless the press had a sound of its own
    void PlayPurchase();           // by hand, so it is heard however busy the field is
    void PlayTreeBuy();
    void PlayRetraceStep(float speed01);
    void PlayDeny();
    void PlayTicket();
    void PlayHamsterTalk();
    void PlayWindowOpen() override;
    void PlayToggle(bool on) override;
    void PlayHamsterPet() override;
    void PlayClip(Clip* clip, float volume, float pitch, bool force) override { Play(clip, volume, Channel::UI, {.pitch = pitch, .force = force}); }
    void PlayRelic(int rarity);
    void PlayBoonPick();
    void PlayBoonPickStep(int step);
    void PlayBoonLand(int rarityTier);

    // The ticket machine speaks with one source. Dense events gather into one sound; a negative time means now.
    void PlayGachaTicketIn(int arrivals, double presentationTime, bool dense);
    void PlayGachaCapsuleOpen(int openings, double presentationTime, bool dense);
    void PlayGachaHandleTurn();
    void PlayGachaThunk();
    void StopGacha();

    // How the field is heard.
    static void SetFar(float amount) { far = Clamp01(amount); }  // muffled, in a wide room
    static float Far() { return far; }
    static float FarGain() { return 1 - 0.7f * far; }
    static bool AsmrQuiet() { return GameSettings::AsmrMode(); }  // most cues of events are silent
    static float PanWidth() { return AsmrQuiet() ? 1.35f : 1; }
    bool Hushed() const;  // a ceremony has the stage
    void FadeOutScene(float seconds);

    void Created() override;
    void Destroyed() override;
    void LateUpdate() override;

private:
    friend class LandingVoices;
    friend class KillVoices;

    // The clips that cues are made of, by the place of their row in the table of SoundCues.cpp.
    enum class Sound {
        HotTime, Kill, Jar, Coin, Deny, HeavyHit, GoldenBlip, SugarZone, FrostZone, Fizz, Bell, BellTop, BoonPick, BoonLand0,
        BoonLand1, BoonLand2, Relic0, Relic1, Relic2, Relic3, Relic4, Unlock, HoneyStart, JarBurst, CrepeStamp, FlipTick,
        FlipLaunch, FlipWindow, FlipFade, BossKill, Click, HamsterTalk, WindowOpen, ToggleOn, ToggleOff, Ticket, GachaTicket,
        GachaHandle, GachaThunk, GardenTally, GardenTallyLand, GardenRipenGold, Purchase,
    };
    void LoadSounds();
    Clip* Of(Sound sound);  // several clips take turns
    Clip* Of(Sound sound, Sound otherwise);
    void PlayForced(Clip* clip, float volume, Channel channel, float semis = 0);
    float InCalm() const;  // quieter the busier the field is

    // Sources that all cues share. The last one belongs to the ticket machine.
    struct Pooled {
        Ref<SoundSource> source;
        double busyUntil = 0;
        bool field = false;  // its last sound was one of the field
    };
    std::vector<Pooled> pool;
    int nextSource = 0;
    Pooled* FreeSource();
    SoundSource* AddSource(std::string name);

    std::array<double, ChannelCount> lastPlay{}, ladderLast{};
    std::array<int, ChannelCount> ladderStep{};
    double lastBossKill = Time::LongAgo, lastCoin = Time::LongAgo;
    std::int64_t clickFrame = -1, resultFrame = -1;
    bool hushBypass = false;

    // The ticket machine.
    struct Batch { int pending = 0; double last = Time::LongAgo; };
    Batch ticketsIn, capsules;
    void PlayGachaCue(Clip* clip, float volume, int count = 1);
    void PlayGachaBatch(Clip* clip, float volume, int count, double time, bool dense, double interval, Batch& batch);

    static inline Fresh<float> far{0};
    float appliedFar = -1;
    static void ApplyFar(SoundSource& source, bool field);
    void ApplyFarToAll();
    void ApplySfxVolume();

    LandKits kits;
    LandingVoices landings;
    KillVoices kills;

    struct Clips { std::vector<Ref<Clip>> each; Turns turns; };
    std::array<Clips, std::size_t(Enum::Count<Sound>())> sounds;
    struct { Clip* clip; Clips* of; Turns before; } offered{};  // what came last from those that take turns
    std::vector<Owned<Clip>> made;  // clips that stand in for missing files
    Owned<Clip> hamsterPet;
    std::unordered_map<std::string, std::vector<Ref<Clip>>> layers;  // by path
    const std::vector<Ref<Clip>>& Layer(std::string path);
    bool slamLoaded = false;
};

} // namespace Marrowvane
