/*
 * Turns the written table of materials into kits of clips and finds the kit for a landing. Read
 * parses the table, and Build loads each row's clips; a row with a clip missing gives no kit,
 * while the others still count. Find asks the surface's own impact clips first, then its
 * material's kit, then the piece's landing clip. Kits for the first and last of these are made
 * when first needed and kept.
 */
#include "audio/LandKits.h"

#include "engine/core/Assets.h"
#include "run/CutleryTable.h"
#include "run/LevelTable.h"

namespace Marrowvane {
namespace {

// The table as it is written. Its counts are held to what a folder may sensibly contain.
struct MaterialRow {
    std::string id;
    bool tonal = false;
    int root = 0, impacts = 0, clusterVariants = 0, kills = 0;
    std::vector<int> notes, roots, clusterSizes;
    float landGain = 1, killGain = 1;
    std::vector<float> impactEnv, clusterEnv, killEnv;  // ten levels for each clip
    // Ties the keys of the written table to the fields, so a key renamed here has to be renamed
    // there too.
    void Fields(auto& f) {
        f("id", id), f("tonal", tonal), f("root", root), f("impacts", impacts), f("clusterVariants", clusterVariants), f("kills", kills);
        f("notes", notes), f("roots", roots), f("clusterSizes", clusterSizes), f("landGain", landGain), f("killGain", killGain);
        f("impactEnv", impactEnv), f("clusterEnv", clusterEnv), f("killEnv", killEnv);
    }
};
struct KitTable {
    std::vector<float> envTimes;
    std::vector<MaterialRow> mats;
    void Fields(auto& f) { f("envTimes", envTimes), f("mats", mats); }
};

constexpr int MostClips = 64;
constexpr std::string_view Folder = "Sfx/V16/";

// Begins to load a clip. False when it is missing.
bool Take(LandKit::Sound& sound, const std::string& path, const std::vector<float>& levels, int block) {
    sound.clip = Assets::Load<Clip>(path);
    if (!sound.clip) return false;
    // Drops the common folder but keeps the material: "Sfx/V16/wood/impact_00" becomes
    // "wood/impact_00".
    sound.clip->name = path.substr(Folder.size());  // all kits call theirs alike
    sound.clip->LoadNow();
    // The levels of all clips lie in one row, so block 2 begins after twice Count values.
    const std::size_t first = std::size_t(block) * SoundEnvelope::Count;
    // Too few levels are no failure; the clip keeps the default envelope.
    if (levels.size() < first + SoundEnvelope::Count) return true;
    float loudest = 0;
    for (int i = SoundEnvelope::Count - 1; i >= 0; --i) {
        // Going backwards, each level becomes the loudest from there to the end, so the envelope
        // never rises: 0.2, 0.9, 0.4, 0.6 turns into 0.9, 0.9, 0.6, 0.6.
        loudest = std::max(loudest, levels[first + std::size_t(i)]);
        sound.envelope.levels[std::size_t(i)] = loudest;
    }
    return true;
}

// Stops at the first missing clip. A count of zero or less succeeds with an empty list.
bool TakeAll(std::vector<LandKit::Sound>& sounds, int count, const std::vector<float>& levels, auto path, int firstBlock = 0) {
    sounds.resize(std::size_t(Clamp(count, 0, MostClips)));
    for (int i = 0; i < int(sounds.size()); ++i)
        if (!Take(sounds[std::size_t(i)], path(i), levels, firstBlock + i)) return false;
    return true;
}

// On failure the kit may be left half filled, so the caller must discard it.
bool Build(LandKit& kit, const MaterialRow& row) {
    const std::string folder = fmt::format("{}{}/", Folder, row.id);
    if (row.id.empty() || row.impacts < 1) return false;
    if (!TakeAll(kit.impacts, row.impacts, row.impactEnv, [&](int i) { return fmt::format("{}impact_{:02}", folder, i); })) return false;
    if (row.clusterVariants > 0) {
        for (int size : row.clusterSizes) {
            if (size < 1) return false;
            // Must be read before the new cluster is added, as it counts the sizes already done.
            // With three variants the second size starts at block 3, and its variant 1 uses block
            // 4.
            const int block = row.clusterVariants * int(kit.clusters.size());
            const auto path = [&](int i) { return fmt::format("{}cluster_{:02}_{}", folder, size, i); };
            if (!TakeAll(kit.clusters.emplace_back(), row.clusterVariants, row.clusterEnv, path, block)) return false;
            // Added together with its cluster, so that both lists share one index.
            kit.clusterSizes.push_back(size);
        }
    }
    if (!TakeAll(kit.kills, row.kills, row.killEnv, [&](int i) { return fmt::format("{}kill_{}", folder, i); })) return false;

    kit.landGain = row.landGain;
    kit.killGain = row.killGain;
    kit.tonal = row.tonal && !row.notes.empty();
    kit.root = row.root;
    kit.notes = row.notes;
    // Roots are taken only when there is one for each impact; otherwise the list stays empty
    // rather than pairing notes with the wrong clips.
    if (row.roots.size() == kit.impacts.size()) kit.roots = row.roots;
    return true;
}

} // namespace

void LandKits::Read(std::string_view text) {
    KitTable table;
    std::string error;
    if (!ReadRecord(text, table, error)) return Log::Error("[AudioPool] Sfx/V16/kit: {}", error);
    // The times are shared by all envelopes. A list of another length is ignored, since the copy
    // has to fit the array exactly.
    if (table.envTimes.size() == SoundEnvelope::Count) std::copy(table.envTimes.begin(), table.envTimes.end(), SoundEnvelope::times.begin());
    for (const MaterialRow& row : table.mats) {
        LandKit kit;
        if (Build(kit, row)) materials[row.id] = std::move(kit);
        else Log::Warning("[AudioPool] V16 재질 소리 '{}' — assets/Sfx/V16 파일이 모자라 옛 소리로(art/sound/make)", row.id);
    }
}

LandKit* LandKits::Material(const SurfaceDef* surface) {
    if (!surface) return nullptr;
    const auto found = materials.find(surface->id);
    return found == materials.end() ? nullptr : &found->second;
}

LandKit* LandKits::Find(const SurfaceDef* surface, const CutleryDef* def) {
    if (surface && !surface->impactClips.empty()) {
        LandKit& kit = loose[surface];
        const auto& clips = surface->impactClips;
        // Compared on each call, so that a kit follows its surface when the clips change; while
        // they are the same, the kit and its state are kept.
        const bool same = std::equal(clips.begin(), clips.end(), kit.impacts.begin(), kit.impacts.end(),
                                     [](const LazyAsset<Clip>& clip, const LandKit::Sound& sound) { return clip.Get() == sound.clip.Get(); });
        if (!same) {
            // Starts from an empty kit, or the new clips would be added behind the old ones.
            kit = {};
            for (const LazyAsset<Clip>& clip : clips) kit.impacts.push_back({clip.Get()});
        }
        return &kit;
    }
    if (LandKit* kit = Material(surface)) return kit;
    if (Clip* clip = def ? def->landClip.Get() : nullptr) {
        LandKit& kit = single[def];
        if (kit.impacts.empty()) kit.impacts.push_back({clip});
        return &kit;
    }
    return nullptr;
}

} // namespace Marrowvane
