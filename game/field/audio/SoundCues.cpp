// The named cues of AudioPool: which clip, how loud, on which channel, and what else the event does to the sound.

#include "engine/core/Assets.h"
#include "audio/AudioPool.h"
#include "audio/MusicDirector.h"
#include "platform/IntensityDirector.h"
#include "platform/ProceduralClips.h"

namespace Marrowvane {
namespace {

using Synth = ProceduralClips;
using Music = MusicDirector::Cue;

constexpr int Pentatonic[] = {0, 2, 4, 7, 9, 12, 14, 16, 19};
constexpr int PentaDegrees[] = {0, 2, 4, 7, 9};
constexpr int PickBounce[] = {0, 2, 4, 7, 9, 12, 9, 7, 4, 2};
constexpr float RelicVolume[] = {0.5f, 0.55f, 0.58f, 0.6f, 0.7f};  // by rarity
constexpr float Third = 4, Fifth = 7;  // in semitones: what makes a major chord

struct SlamFile {
    AudioPool::SlamCue cue;
    const char* name;
};
using enum AudioPool::SlamCue;
constexpr SlamFile SlamFiles[] = {
    {Land, "V19/slam_land"}, {Swish, "V19/slam_swish"}, {Ding, "V19/slam_ding"}, {Twinkle, "V19/slam_twinkle"}, {Squash, "V19/slam_squash"},
    {Launch, "V19/slam_launch"}, {Impact, "V19/slam_impact"}, {Berry, "V19/slam_berry"}, {Peel, "V19/slam_peel"}, {Break, "V19/slam_break"},
    {Final, "V19/slam_final"}, {Flutter, "V19/slam_flutter"}};
static_assert(Enum::InOrder(SlamFiles, &SlamFile::cue), "a cue without its row, or in another's place");

float Pitch(float semis) { return std::exp2(semis / 12); }

} // namespace

// Each sound's file below "Sfx/", or its numbered ones, which take turns, and what stands in for it when it is missing.
void AudioPool::LoadSounds() {
    struct Row {
        Sound sound;
        const char* file;
        Clip* (*make)() = nullptr;
    };
    static constexpr Row Rows[] = {
        {Sound::HotTime, "hot_time", [] { return Synth::Blip(880, 0.35f); }},
        {Sound::Kill, "kill", [] { return Synth::Thump(0.45f); }},
        {Sound::Jar, "jar", [] { return Synth::Blip(660, 0.16f); }},
        {Sound::Coin, "coin", [] { return Synth::Coin(1320, 0.12f); }},
        {Sound::Deny, nullptr, [] { return Synth::Coin(1320, 0.12f); }},
        {Sound::HeavyHit, "heavy_hit", [] { return Synth::Thump(0.25f); }},
        {Sound::GoldenBlip, "golden_blip", [] { return Synth::Blip(1760, 0.14f); }},
        {Sound::SugarZone, "sugar_zone", [] { return Synth::Chime(2093, 3136, 0.45f); }},
        {Sound::FrostZone, "frost_zone", [] { return Synth::Chime(1760, 2637, 0.45f); }},
        {Sound::Fizz, "fizz", [] { return Synth::Fizz(0.09f); }},
        {Sound::Bell, "bell", [] { return Synth::Bell(1046.5f, 1.1f); }},
        {Sound::BellTop, "bell_top", [] { return Synth::Chime(1567.98f, 2093, 0.9f); }},
        {Sound::BoonPick, "boon_pick", [] { return Synth::BoonPick(0.11f); }},
        {Sound::BoonLand0, "boon_land_0", [] { return Synth::BoonLand(0); }},
        {Sound::BoonLand1, "boon_land_1", [] { return Synth::BoonLand(1); }},
        {Sound::BoonLand2, "boon_land_2", [] { return Synth::BoonLand(3); }},
        {Sound::Relic0, "relic_0"}, {Sound::Relic1, "relic_1"}, {Sound::Relic2, "relic_2"}, {Sound::Relic3, "relic_3"},
        {Sound::Relic4, "relic_4"}, {Sound::Unlock, "unlock"}, {Sound::HoneyStart, "honey_start"},
        {Sound::JarBurst, "jar_burst"}, {Sound::CrepeStamp, "crepe_stamp"}, {Sound::FlipTick, "flip_tick"},
        {Sound::FlipLaunch, "flip_launch"}, {Sound::FlipWindow, "flip_window"}, {Sound::FlipFade, "flip_fade"},
        {Sound::BossKill, "boss_kill"}, {Sound::Click, "click"}, {Sound::HamsterTalk, "hamster_talk"},
        {Sound::WindowOpen, "window_open"}, {Sound::ToggleOn, "toggle_on"}, {Sound::ToggleOff, "toggle_off"},
        {Sound::Ticket, "ticket_machine"}, {Sound::GachaTicket, "gacha_ticket_in"},
        {Sound::GachaHandle, "gacha_handle_turn"}, {Sound::GachaThunk, "gacha_thunk"}, {Sound::GardenTally, "garden_tally"},
        {Sound::GardenTallyLand, "garden_tally_land"}, {Sound::GardenRipenGold, "garden_ripen_gold"},
        {Sound::Purchase, "purchase"},
    };
    static_assert(Enum::InOrder(Rows, &Row::sound), "a sound without its row, or in another's place");
    for (std::size_t i = 0; i < sounds.size(); ++i) {
        auto& clips = sounds[i].each;
        if (Rows[i].file) clips = Layer(Rows[i].file);
        if (!clips.empty() || !Rows[i].make) continue;
        made.emplace_back(Rows[i].make());
        clips.emplace_back(made.back().Get());
    }
}

Clip* AudioPool::Of(Sound sound) {
    Clips& clips = sounds[std::size_t(sound)];
    if (clips.each.empty()) return nullptr;
    const Turns before = clips.turns;
    Clip* clip = clips.each[std::size_t(clips.turns.Next(int(clips.each.size())))].Get();
    offered = {clip, &clips, before};
    return clip;
}
Clip* AudioPool::Of(Sound sound, Sound otherwise) {
    Clip* clip = Of(sound);
    return clip ? clip : Of(otherwise);
}

void AudioPool::PlayForced(Clip* clip, float volume, Channel channel, float semis) { Play(clip, volume, channel, {.pitch = Pitch(semis), .force = true}); }
float AudioPool::InCalm() const { return 1 - 0.8f * Clamp01(IntensityDirector::Density()); }

// The field ------------------------------------------------------------------------------------

void AudioPool::PlayHeavyHit(float volume) { Play(Of(Sound::HeavyHit), volume, Channel::Kill, {.pitch = 1.3f, .jitter = true}); }
void AudioPool::PlayBossKill() {
    if (Time::Real() - lastBossKill < 0.6) return;
    lastBossKill = Time::Real();
    MusicDirector::Duck(Music::Boss, -5, 0.5f);
    PlayForced(Of(Sound::BossKill), 0.9f, Channel::Pickup);
}
void AudioPool::PlayJar() { PlayLadder(Of(Sound::Jar), 0.8f * InCalm(), Channel::Pickup); }
void AudioPool::PlayJarBurst(int count) {
    if (count <= 0) return;
    StartRoutine([](AudioPool& pool, int left) -> Routine {
        for (;;) {
            pool.PlayLadder(pool.Of(Sound::JarBurst, Sound::Jar), 0.8f, Channel::Pickup);
            if (--left <= 0) break;
            co_await RealSeconds(0.045);
        }
    }(*this, count));
}
// More coins than an ear can count are one sound.
void AudioPool::PlayCoin() {
    constexpr double Gap = 0.11;
    if (Time::Real() - lastCoin < Gap) return;
    lastCoin = Time::Real();
    PlayLadder(Of(Sound::Coin), 0.35f * InCalm(), Channel::UI);
}
void AudioPool::PlaySugarZone() { if (!AsmrQuiet()) Play(Of(Sound::SugarZone), 0.6f, Channel::UI); }
void AudioPool::PlayFrostZone() { if (!AsmrQuiet()) Play(Of(Sound::FrostZone), 0.6f, Channel::UI); }
void AudioPool::PlayFizz() { if (!AsmrQuiet()) PlayLadder(Of(Sound::Fizz), 0.35f, Channel::UI); }
void AudioPool::PlaySprout() { PlayLadder(Of(Sound::Jar), 0.8f, Channel::Pickup, Pentatonic); }
void AudioPool::PlayGoldenHarvest() {
    if (AsmrQuiet()) return;
    PlayLadder(Of(Sound::Coin), 0.4f * InCalm(), Channel::Pickup);
    Play(Of(Sound::GoldenBlip), 0.45f, Channel::UI);
}
void AudioPool::PlayGardenTally(int step) {
    if (AsmrQuiet()) return;
    step = Clamp(step, 0, 9);
    PlayForced(Of(Sound::GardenTally, Sound::Jar), 0.55f, Channel::UI, float(PentaDegrees[step % 5] + (step > 4 ? 12 : 0)));
}
void AudioPool::PlayGardenTallyLand() {
    if (AsmrQuiet()) return;
    MusicDirector::Duck(Music::Harvest, -2, 0.2f);
    if (Clip* clip = Of(Sound::GardenTallyLand)) PlayForced(clip, 0.45f, Channel::UI);
    else Play(Of(Sound::Coin), 0.45f, Channel::UI, {.pitch = 1.12f, .force = true});
}
void AudioPool::PlayGardenRipenGold() {
    if (AsmrQuiet()) return;
    if (Clip* clip = Of(Sound::GardenRipenGold)) Play(clip, 0.3f, Channel::UI);
    else Play(Of(Sound::GoldenBlip), 0.3f, Channel::UI, {.pitch = 1.5f});
}

// Events and ceremonies -------------------------------------------------------------------------

void AudioPool::PlayHotTime() {
    if (AsmrQuiet()) return;
    MusicDirector::Duck(Music::Honey, -3, 0.25f);
    if (Clip* clip = Of(Sound::HoneyStart)) return PlayForced(clip, 0.9f, Channel::UI);
    PlayForced(Of(Sound::HotTime), 0.9f, Channel::UI);
    PlayForced(Of(Sound::HotTime), 0.9f, Channel::Kill, Third);
    PlayForced(Of(Sound::HotTime), 0.9f, Channel::Pickup, Fifth);
}
void AudioPool::PlayUnlock() {
    MusicDirector::Duck(Music::Unlock, -4, 0.45f);
    if (Clip* clip = Of(Sound::Unlock)) return PlayForced(clip, 0.6f, Channel::UI);
    Play(Of(Sound::HotTime), 0.6f, Channel::UI);
    Play(Of(Sound::HotTime), 0.6f, Channel::Kill, {.pitch = Pitch(Fifth)});
}
void AudioPool::PlayCombo(int tier) { Play(Of(Sound::HotTime), 0.55f, Channel::UI, {.pitch = Pitch(float(tier - 1) * Third)}); }
void AudioPool::PlayFlip(int count) {
    count = Clamp(count, 0, 24);
    Play(Of(Sound::FlipTick, Sound::HotTime), std::min(0.5f + 0.03f * float(count), 0.95f), Channel::UI, {.pitch = Pitch(float(count))});
}
void AudioPool::PlayFlipImpact(float volume) {
    Play(Of(Sound::HeavyHit), volume, Channel::Kill, {.pitch = 0.62f, .force = true});
    Play(Of(Sound::HeavyHit), 0.55f * volume, Channel::Pickup, {.pitch = 1.6f});
}
void AudioPool::PlayFlipLaunch() {
    if (Clip* clip = Of(Sound::FlipLaunch)) Play(clip, 0.5f, Channel::UI);
    else PlayFlip(0);
}
void AudioPool::PlayFlipWindow() { PlayLadder(Of(Sound::FlipWindow, Sound::Coin), 0.35f, Channel::UI); }
void AudioPool::PlayFlipFade() { PlayForced(Of(Sound::FlipFade), 0.4f, Channel::UI); }
void AudioPool::PlayCrepeStamp() {
    if (AsmrQuiet()) return;
    MusicDirector::Duck(Music::Crepe, -3, 0.3f);
    PlayForced(Of(Sound::CrepeStamp), 0.6f, Channel::UI);
}

// The one clip at this path, or its numbered variants. Looked for once.
const std::vector<Ref<Clip>>& AudioPool::Layer(std::string path) {
    constexpr int MostVariants = 8;
    const auto [found, isNew] = layers.try_emplace(std::move(path));
    if (!isNew) return found->second;
    if (Clip* clip = Sfx(found->first)) found->second.push_back(clip);
    for (int i = 0; i < MostVariants && int(found->second.size()) == i; ++i)
        if (Clip* clip = Sfx(fmt::format("{}_{}", found->first, i))) found->second.push_back(clip);
    return found->second;
}
static Clip* Variant(const std::vector<Ref<Clip>>& clips, int k) {
    return clips.empty() ? nullptr : clips[std::size_t(std::abs(std::int64_t(k))) % clips.size()].Get();
}

void AudioPool::PlaySlam(SlamCue cue, int k, float gain) {
    // The whole slam takes two seconds: all of it is loaded with its first sound.
    if (std::exchange(slamLoaded, true) == false) for (const SlamFile& file : SlamFiles) Layer(file.name);
    PlayForced(Variant(Layer(SlamFiles[std::size_t(cue)].name), k), Clamp01(gain), Channel::UI);
}
void AudioPool::PlayLegend(std::string_view boon, std::string_view layer, float semis, int k, float gain) {
    PlayForced(Variant(Layer(fmt::format("V17/{}_{}", boon, layer)), k), Clamp01(gain), Channel::UI, semis);
}
float AudioPool::LegendLead(std::string_view boon, std::string_view layer) {
    if (boon == "giant" && layer == "slam") return 0.33f;
    if (boon == "portal" && layer == "click") return 0.08f;
    return 0;
}

// Windows, cards and purchases --------------------------------------------------------------------

void AudioPool::RequestClick() { clickFrame = Time::Frame(); }
void AudioPool::MarkButtonResult() { resultFrame = Time::Frame(); }
void AudioPool::PlayPurchase() {
    MarkButtonResult();
    PlayForced(Of(Sound::Purchase, Sound::Coin), 0.5f, Channel::UI);
}
void AudioPool::PlayTreeBuy() {
    MarkButtonResult();
    PlayLadder(Of(Sound::Jar), 0.8f, Channel::Pickup);
}
void AudioPool::PlayRetraceStep(float speed01) { Play(Of(Sound::Jar), 0.7f, Channel::Pickup, {.pitch = 1 + Clamp01(speed01)}); }
void AudioPool::PlayDeny() {
    MarkButtonResult();
    hushBypass = true;
    Play(Of(Sound::Deny), 0.3f, Channel::UI, {.pitch = 0.5f});
    hushBypass = false;
}
void AudioPool::PlayTicket() { if (!AsmrQuiet()) PlayForced(Of(Sound::Ticket), 0.5f, Channel::UI); }
void AudioPool::PlayHamsterTalk() {
    MarkButtonResult();
    if (!AsmrQuiet()) PlayForced(Of(Sound::HamsterTalk), 0.3f, Channel::UI);
}
void AudioPool::PlayWindowOpen() {
    MarkButtonResult();
    PlayForced(Of(Sound::WindowOpen), 0.5f, Channel::UI);
}
void AudioPool::PlayToggle(bool on) {
    MarkButtonResult();
    PlayForced(Of(on ? Sound::ToggleOn : Sound::ToggleOff), 0.4f, Channel::UI);
}

void AudioPool::PlayHamsterPet() {
    MarkButtonResult();
    if (!hamsterPet) hamsterPet = ProceduralClips::HamsterPet();
    Play(hamsterPet, UiSfx::HamsterPetVolume, Channel::UI);
}

void AudioPool::PlayRelic(int rarity) {
    rarity = Clamp(rarity, 0, 4);
    if (rarity > 1) MusicDirector::Duck(Music::Reveal, -4, 0.5f);
    const float volume = RelicVolume[rarity];
    if (Clip* clip = Of(Sound(int(Sound::Relic0) + rarity))) return PlayForced(clip, volume, Channel::UI);
    // Without its own sound a chord of bells, fuller for the rarer ones.
    Clip* bell = Of(Sound::Bell);
    PlayForced(bell, volume, Channel::UI);
    if (rarity == 1) PlayForced(bell, 0.45f, Channel::Pickup, Fifth);
    if (rarity > 1) PlayForced(bell, rarity == 4 ? 0.6f : 0.5f, Channel::Pickup, Third);
    if (rarity == 3) PlayForced(bell, 0.5f, Channel::Kill, Fifth);
    if (rarity == 4) PlayForced(Of(Sound::BellTop), 0.6f, Channel::Kill);
}

void AudioPool::PlayBoonPick() { PlayBoonPickStep(0); }
void AudioPool::PlayBoonPickStep(int step) {
    MarkButtonResult();
    MusicDirector::Duck(Music::Boon, -3, 0.3f);
    PlayForced(Of(Sound::BoonPick), 0.5f, Channel::UI, float(PickBounce[std::max(step, 0) % std::ssize(PickBounce)]));
}
void AudioPool::PlayBoonLand(int rarityTier) {
    if (rarityTier <= 0) PlayForced(Of(Sound::BoonLand0), 0.45f, Channel::Pickup);
    else if (rarityTier < 3) PlayForced(Of(Sound::BoonLand1), 0.5f, Channel::Pickup);
    else PlayForced(Of(Sound::BoonLand2), 0.6f, Channel::Pickup);
}

void AudioPool::PlayGachaTicketIn(int arrivals, double presentationTime, bool dense) {
    PlayGachaBatch(Of(Sound::GachaTicket), 0.38f, arrivals, presentationTime, dense, 0.025, ticketsIn);
}
void AudioPool::PlayGachaCapsuleOpen(int openings, double presentationTime, bool dense) {
    PlayGachaBatch(Of(Sound::JarBurst), 0.6f, openings, presentationTime, dense, 0.05, capsules);
}
void AudioPool::PlayGachaHandleTurn() { PlayGachaCue(Of(Sound::GachaHandle), 0.55f); }
void AudioPool::PlayGachaThunk() { PlayGachaCue(Of(Sound::GachaThunk), 0.6f); }

} // namespace Marrowvane
