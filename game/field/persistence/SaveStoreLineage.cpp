// Which of two copies goes on: stamps, lines of progress, and the first read of a key in a run.

#include "engine/core/Records.h"
#include "persistence/SaveMigration.h"
#include "persistence/SaveStoreParts.h"

namespace Marrowvane {

using namespace Saving;

std::optional<SaveStore::Stamp> SaveStore::ReadStamp(std::string_view text) {
    Stamp stamp;
    std::string error;
    if (text.empty() || text.size() > SaveData::LongestText || !ReadRecord(text, stamp, error) || !SaveMigration::IsSave(text, stamp.version)) return {};
    if (stamp.lineageId.size() > SaveData::LongestName) stamp.lineageId.clear();
    return stamp;
}

double SaveStore::Playtime(std::string_view text) {
    const auto stamp = ReadStamp(text);
    return stamp ? stamp->totalPlaytimeSeconds : -1;
}

std::int64_t SaveStore::SavedAt(std::string_view text) {
    const auto stamp = ReadStamp(text);
    return stamp ? stamp->lastSavedUtcTicks : -1;
}

int SaveStore::Dominance(std::string_view a, std::string_view b) {
    const std::int64_t atA = SavedAt(a), atB = SavedAt(b);
    const double playA = Playtime(a), playB = Playtime(b);
    if ((atA < 0) != (atB < 0)) return atA < 0 ? -1 : 1;
    if (AddSat(atA, SkewTicks) >= atB && playA >= playB) return 1;
    if (AddSat(atB, SkewTicks) >= atA && playB >= playA) return -1;
    return 0;
}

namespace {

bool Longer(std::string_view a, std::string_view b) {
    const double playA = SaveStore::Playtime(a), playB = SaveStore::Playtime(b);
    return playA > playB || (playA == playB && SaveStore::SavedAt(a) > SaveStore::SavedAt(b));
}

// No counter of the later text has gone back.
bool Continues(std::string_view later, std::string_view earlier) {
    const auto a = SaveStore::ReadStamp(later), b = SaveStore::ReadStamp(earlier);
    return a && b && a->totalPlaytimeSeconds >= b->totalPlaytimeSeconds && a->bestLevelIndex >= b->bestLevelIndex &&
           a->highestLevelIndex >= b->highestLevelIndex && a->transcend.count >= b->transcend.count;
}

std::string ExplicitLineage(std::string_view text) {
    const auto stamp = SaveStore::ReadStamp(text);
    return stamp ? stamp->lineageId : "";
}

bool SameLineage(std::string_view a, std::string_view b) {
    const std::string lineage = SaveStore::Lineage(a);
    return !lineage.empty() && lineage == SaveStore::Lineage(b);
}

} // namespace

std::string SaveStore::NewLineage() {
    // Two draws of a generator of its own: the run's chance must not notice.
    static std::uint64_t state = Random::RunSeed() ^ std::uint64_t(Time::UtcTicks());
    const auto next = [] {
        std::uint64_t z = state += 0x9E3779B97F4A7C15u;
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9u;
        z = (z ^ z >> 27) * 0x94D049BB133111EBu;
        return z ^ z >> 31;
    };
    const std::uint64_t high = next();
    return fmt::format("{:016x}{:016x}", high, next());
}

std::string SaveStore::Lineage(std::string_view text) {
    const auto stamp = ReadStamp(text);
    if (!stamp) return {};
    return stamp->lineageId.empty() ? "legacy-" + Hash(text) : stamp->lineageId;
}

std::string SaveStore::WithLineage(const std::string& text, const std::string& lineage) {
    if (text.empty() || lineage.empty() || !ExplicitLineage(text).empty()) return text;
    const std::string member = "\"lineageId\":\"" + lineage + "\"", empty = "\"lineageId\":\"\"";
    std::string result = text;
    if (const std::size_t at = text.find(empty); at != std::string::npos) {
        result.replace(at, empty.size(), member);
    } else {
        const std::size_t brace = text.find('{');
        if (brace == std::string::npos) return text;
        result.insert(brace + 1, member + ",");
    }
    const bool sound = ExplicitLineage(result) == lineage && SavedAt(result) == SavedAt(text) && Playtime(result) == Playtime(text);
    return sound ? result : text;
}

namespace {

void Import(const std::string& key, const std::string& text) {
    if (text.empty()) return;
    Log::Info("[SaveStore] {} — 거울(레지스트리) 글자를 파일로 옮긴다", key);
    if (const Files::Result written = WriteAtomic(SaveStore::PathFor(key), text); written) {
        MirrorPut(key, text, true);
    } else {
        state.served[key] = Source::Mirror;
        Log::Error("[SaveStore] {} 옮기기 실패(거울 원본으로 이어간다): {}", key, written.error);
    }
}

void FollowFile(const std::string& key, const std::string& file) { MirrorPut(key, file, true); }

// The slots of the same game that could take a text from this one.
std::vector<std::string> Siblings(const SlotKey& slot) {
    std::vector<std::string> siblings;
    for (int number = 1; number <= 3; ++number)
        if (number != slot.number) siblings.push_back(slot.head + std::to_string(number));
    return siblings;
}

// True when another slot holds the text now.
bool MoveToEmptySlot(const std::string& key, const std::string& text, const std::string& reason) {
    const SlotKey slot = ParseSlotKey(key);
    if (!slot) return false;
    if (WasDeleted(key, text)) {
        Log::Info("[SaveStore] {} — 그 슬롯에서 지운 진행이라 빈 슬롯으로 되살리지 않는다(사본만 — {})", key, reason);
        return false;
    }
    const std::vector<std::string> siblings = Siblings(slot);
    for (const std::string& sibling : siblings) {
        Reconcile(sibling);
        ApplyDeletedElsewhere(sibling);
    }
    for (const std::string& sibling : siblings)
        if (ReadOrNone(SaveStore::PathFor(sibling), sibling) == text || MirrorGet(sibling) == text) return !SaveStore::InMemoryOnly(sibling);
    for (const std::string& sibling : siblings) {
        if (Files::Exists(SaveStore::PathFor(sibling)) || MirrorGet(sibling) || WasDeleted(sibling, text)) continue;
        if (!SaveStore::Remove(sibling + ".bak", "leftover") || !SaveStore::Remove(sibling + ".broken", "leftover")) continue;
        SaveStore::Set(sibling, text);
        if (SaveStore::InMemoryOnly(sibling)) return false;
        Log::Warning("[SaveStore] {} — 서로 다른 진행 둘: 다른 쪽을 빈 슬롯 {}으로 옮겼다({})", key, sibling, reason);
        return true;
    }
    return false;
}

// What becomes of the copy that gives way: always a backup, and another line of progress moves into an empty slot.
struct Way { const char* reason; bool intoSlot = false; };

// True when the text can't be lost any more. Else its place stays as it is, and the next start tries again.
bool KeepLoser(const std::string& key, const std::string& text, Source place, Way way) {
    bool kept = SaveStore::Backup(key, text, way.reason);
    if (way.intoSlot) kept = MoveToEmptySlot(key, text, way.reason) || kept;
    if (!kept) state.losers[key] = {place, text, way.reason};
    return kept;
}

void FileLeads(const std::string& key, const std::string& file, const std::string& mirror, Way way) {
    if (KeepLoser(key, mirror, Source::Mirror, way)) FollowFile(key, file);
}
void MirrorLeads(const std::string& key, const std::string& file, const std::string& mirror, Way way) {
    if (KeepLoser(key, file, Source::File, way)) Import(key, mirror);
    else state.served[key] = Source::Mirror;
}

// Two lines of progress: the longer one stays, the other one moves.
void Split(const std::string& key, const std::string& file, const std::string& mirror) {
    if (Longer(mirror, file)) MirrorLeads(key, file, mirror, {"divergent", true});
    else FileLeads(key, file, mirror, {"divergent", true});
}

// What a stamp says of the mirror's text.
enum class Origin {
    Ours,     // the store wrote it, and the file had it too
    Pending,  // the store wrote it, and the file never got it
    Changed,  // somebody else wrote it
    Unknown,
};
Origin MirrorOrigin(const std::optional<std::string>& stamp, const std::string& mirror) {
    if (!stamp) return Origin::Unknown;
    const std::string hash = SaveStore::Hash(mirror);
    return *stamp == hash ? Origin::Ours : *stamp == PendingMark + hash ? Origin::Pending : Origin::Changed;
}

// Both texts can be read and differ.
void Decide(const std::string& key, const std::string& file, const std::string& mirror, Origin origin, const std::string& stamp) {
    const bool same = SameLineage(file, mirror);
    const int rank = SaveStore::Dominance(file, mirror);

    // The file was changed outside since the store wrote both: it leads.
    if (origin == Origin::Ours) {
        const bool continues = same && rank > 0, older = !same || rank < 0;
        return FileLeads(key, file, mirror, {continues ? "synced" : "replaced-outside", older});
    }
    // An older program wrote the mirror alone, perhaps without a lineage: the stamp tells that it began with this file.
    const bool changed = origin == Origin::Changed;
    const bool comparable = changed ? stamp == SaveStore::Hash(file) : same;
    if (!comparable || rank == 0 || (rank < 0 && changed && !Continues(mirror, file))) return Split(key, file, mirror);
    if (rank > 0) return FileLeads(key, file, mirror, {"older-registry"});
    MirrorLeads(key, file, changed ? SaveStore::WithLineage(mirror, SaveStore::Lineage(file)) : mirror, {"older-file"});
}

} // namespace

void Saving::Reconcile(const std::string& key) {
    if (!SaveStore::MirrorOn() || !state.served.emplace(key, Source::File).second) return;
    const auto mirror = MirrorGet(key);
    if (!mirror) return;
    const auto stamp = MirrorStamp(key);
    if (!stamp) SaveStore::Backup(key, *mirror, "pre-update");

    const std::string path = SaveStore::PathFor(key);
    const Origin origin = MirrorOrigin(stamp, *mirror);
    if (!Files::Exists(path)) {
        if (origin != Origin::Ours) return Import(key, *mirror);
        if (SaveStore::Backup(key, *mirror, "deleted-elsewhere")) return MirrorDelete(key);
        state.served[key] = Source::Mirror;
        return;
    }
    const auto file = ReadOrNone(path, key);
    if (!file) return MarkUnreadable(key);
    if (*file == *mirror) {
        if (origin != Origin::Ours) FollowFile(key, *file);
        return;
    }
    const bool fileReads = SaveStore::ReadStamp(*file).has_value(), mirrorReads = SaveStore::ReadStamp(*mirror).has_value();
    if (fileReads && mirrorReads) return Decide(key, *file, *mirror, origin, stamp.value_or(""));
    if (mirrorReads) MirrorLeads(key, *file, *mirror, {"corrupt-file"});
    else if (fileReads) FileLeads(key, *file, *mirror, {"corrupt-mirror"});
}

namespace {
void AddCandidate(std::vector<SaveStore::Candidate>& chain, const char* label, const std::optional<std::string>& text) {
    if (!text || text->empty()) return;
    for (const auto& candidate : chain)
        if (candidate.text == *text) return;
    chain.push_back({label, *text});
}

// The side copy is as old as the session that wrote it, and before the slot is loaded for the first time there is none. The
// backups may hold a later state of the same progress; what lies behind a deletion is over.
std::optional<std::string> LatestCopy(const std::string& key, const std::optional<std::string>& side) {
    const bool compare = side && SaveStore::ReadStamp(*side);
    for (const std::string& path : SaveStore::RestoreCandidates(key, false)) {
        if (IsOfDeletion(path)) break;
        const auto copy = SaveStore::ReadCopy(path);
        if (!copy || !SaveStore::ReadStamp(*copy)) continue;
        if (!compare || (SameLineage(*copy, *side) && SaveStore::SavedAt(*copy) > SaveStore::SavedAt(*side))) return copy;
    }
    return {};
}
} // namespace

std::vector<SaveStore::Candidate> SaveStore::ReadChain(const std::string& key, const std::string& backupKey) {
    std::vector<Candidate> chain;
    AddCandidate(chain, "file", Get(key));
    AddCandidate(chain, "mirror", MirrorGet(key));
    const auto side = Get(backupKey);
    const bool sound = std::any_of(chain.begin(), chain.end(), [](const Candidate& candidate) { return ReadStamp(candidate.text).has_value(); });
    if (!sound) AddCandidate(chain, "copy", LatestCopy(key, side));
    AddCandidate(chain, "bak", side);
    AddCandidate(chain, "bak-mirror", MirrorGet(backupKey));
    return chain;
}

std::vector<SaveStore::Candidate> SaveStore::PeekChain(const std::string& key, const std::string& backupKey) {
    std::vector<Candidate> chain;
    AddCandidate(chain, "file", ReadOrNone(PathFor(key), key));
    AddCandidate(chain, "bak", ReadOrNone(PathFor(backupKey), backupKey));
    return chain;
}

bool SaveStore::PeekHas(const std::string& key) { return Files::Exists(PathFor(key)); }

} // namespace Marrowvane
