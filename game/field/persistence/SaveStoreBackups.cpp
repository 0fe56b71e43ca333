// Copies in the backups folder, the table of deleted slots, and bringing a copy back.

#include "engine/core/Records.h"
#include "engine/core/Text.h"
#include "persistence/SaveStoreParts.h"

#include <charconv>

namespace Marrowvane {

using namespace Saving;

namespace {

// How many copies of a kind each key keeps.
struct Kind { const char* name; int limit; bool forever = false, daily = false; };
// The limit counts for one key and one kind, so frequent routine copies can't push out the kept
// ones. A forever kind is not thinned: its first 20 copies stay and later ones are not made. A
// daily kind takes one copy in a UTC day.
constexpr Kind Routine{"routine", 10}, Kept{"kept", 50}, Daily{"daily", 14, false, true}, Forever{"forever", 20, true}, Synced{"synced", 30};

// A reason not named here falls to Kept, so a new one gets 50 places. The result refers to one of
// the constants above, and callers tell kinds apart by address; a Kind copied by value would match
// none of them.
const Kind& KindOf(std::string_view reason) {
    if (reason == "daily") return Daily;
    if (reason == "pre-update") return Forever;
    if (reason == "synced") return Synced;
    return reason == "load" || reason == "quit" ? Routine : Kept;
}

// "key@time-number.reason.json"
std::string_view ReasonOf(std::string_view fileName) {
    // Takes off ".json", so the name must have at least these five characters. The last dot counts
    // because keys hold dots too: "a.1@t-1.quit.json" gives "quit". A reason must therefore have
    // no dot of its own.
    fileName.remove_suffix(5);
    const std::size_t dot = fileName.rfind('.');
    return dot == std::string_view::npos ? std::string_view() : fileName.substr(dot + 1);
}
std::string_view StampOf(std::string_view fileName) {
    // Without the key in front, copies of a key and of its ".bak" can be sorted together by time.
    const std::size_t mark = fileName.find('@');
    return mark == std::string_view::npos ? fileName : fileName.substr(mark + 1);
}
std::string InBackups(const std::string& fileName) { return SaveStore::BackupRoot() + "/" + fileName; }
std::string Today() { return Time::FormatTicks(Time::UtcTicks(), "yyyyMMdd"); }

// A key's whole copies of one kind, oldest first.
std::vector<std::string> CopiesOf(const std::string& key, const Kind& kind) {
    // The "@" ends the key, so that slot 1 doesn't also find the copies of slot 10 or of "1.bak".
    // Callers take the front as the oldest and the back as the newest.
    std::vector<std::string> names = Files::List(SaveStore::BackupRoot(), key + "@", ".json");
    // An empty file is no copy: it must neither answer for a text nor take one of the places.
    std::erase_if(names, [&](const std::string& name) { return &KindOf(ReasonOf(name)) != &kind || Files::Length(InBackups(name)) <= 0; });
    return names;
}

// Gives the bytes that were freed, or −1 when there is no routine copy or it can't be removed,
// which ends the caller's loop.
std::int64_t FreeOldestRoutineCopy(const std::string& key) {
    const auto names = CopiesOf(key, Routine);
    if (names.empty()) return -1;
    const std::int64_t size = Files::Length(InBackups(names.front()));
    if (const Files::Result removed = Files::Remove(InBackups(names.front())); !removed) {
        Log::Warning("[SaveStore] {} 일상 사본 비우기 실패: {}", key, removed.error);
        return -1;
    }
    return size;
}

// Room for "X.bak" or "X.broken" is made among the routine copies of X itself. Only one tail is
// taken off.
std::string BaseKeyOf(const std::string& key) {
    for (std::string_view tail : {".bak", ".broken"})
        if (key.ends_with(tail)) return key.substr(0, key.size() - tail.size());
    return key;
}

bool KeepOrMakeRoom(const std::string& key, std::string_view text, const std::string& reason, bool makeRoom) {
    constexpr int MostFreed = 3;
    if (SaveStore::Backup(key, text, reason)) return true;
    int freed = 0;
    // Frees one routine copy at a time and tries again after each, so no more history goes than
    // needed, and at most three copies in one call.
    for (std::int64_t bytes = 0; makeRoom && !state.roomDidNotHelp && freed < MostFreed;) {
        const std::int64_t size = FreeOldestRoutineCopy(BaseKeyOf(key));
        if (size < 0) break;
        ++freed;
        bytes += size;
        if (SaveStore::Backup(key, text, reason)) {
            Log::Warning("[SaveStore] {} — 공간이 모자라 오래된 일상 사본 {}개를 비우고 사본을 남겼다({})", key, freed, reason);
            return true;
        }
        // Once as many bytes were freed as the text needs and the write still fails, lack of room
        // is not the cause. For a text of 100 bytes, copies of 60 and 50 are freed: after 60 it
        // goes on, at 110 it stops. The flag also keeps later calls from freeing anything until a
        // backup is written again.
        state.roomDidNotHelp = bytes >= std::int64_t(text.size());
    }
    // No copy could be kept, not even after older ones made room.
    Log::Error("[SaveStore] {} — 사본을 못 남겼다({}, 비운 일상 사본 {}개{})", key, reason, freed,
               state.roomDidNotHelp ? " — 비워도 안 서 이번 실행은 더 비우지 않는다" : "");
    return false;
}

} // namespace

// Covers both "deleted" and "deleted-elsewhere". LatestCopy stops its search at such a copy, so a
// new reason for a deletion has to begin with the same word.
bool Saving::IsOfDeletion(const std::string& path) { return ReasonOf(Files::NameOf(path)).starts_with("deleted"); }

// True also means that no copy was needed, as for an empty text or a scratch key. The new copy is
// written before old ones are thinned, so a failed write costs none of them.
bool SaveStore::Backup(const std::string& key, std::string_view text, const std::string& reason) {
    if (key.empty() || text.empty() || IsScratchKey(key)) return true;
    const Kind& kind = KindOf(reason);
    const std::vector<std::string> copies = CopiesOf(key, kind);
    // Only the newest copy of the same kind is compared, its length first to spare the read. A
    // text that went away and came back is therefore copied again.
    if (!copies.empty()) {
        const std::string path = InBackups(copies.back());
        std::string newest;
        if (Files::Length(path) == std::int64_t(text.size()) && Files::Read(path, newest) && newest == text) return true;
        if (kind.daily && copies.back().starts_with(key + "@" + Today())) return true;
    }
    // With all places taken this answers true without writing, so the thinning below has nothing
    // to do for a forever kind.
    if (kind.forever && int(copies.size()) >= kind.limit) return true;

    // Of what is only put by, the original stays; the others may soon be the only copy.
    const bool spare = &kind == &Routine || &kind == &Daily;
    const auto safety = spare ? Files::Safety::Quick : Files::Safety::Flushed;
    if (const Files::Result written = WriteAtomic(InBackups(BackupName(key, reason)), text, safety); !written) {
        Log::Warning("[SaveStore] {} 사본 실패({}): {}", key, reason, written.error);
        return false;
    }
    // A copy went through, so making room may be tried again.
    state.roomDidNotHelp = false;
    // The list was taken before the write, hence the one added for the new copy: 10 routine copies
    // with a limit of 10 give 1, and the oldest goes. A failed removal doesn't change the answer;
    // the next backup of this kind counts the surplus again.
    for (int i = 0; i < int(copies.size()) + 1 - kind.limit; ++i)
        if (const Files::Result removed = Files::Remove(InBackups(copies[std::size_t(i)])); !removed) {
            Log::Warning("[SaveStore] {} 옛 사본 솎기 실패({}): {}", key, reason, removed.error);
            break;
        }
    return true;
}

// The first copy with this reason in a UTC day is enough, even if the text has changed since. A
// failed copy leaves no such file, so the next call tries again.
bool SaveStore::BackupOncePerDay(const std::string& key, std::string_view text, const std::string& reason) {
    if (key.empty() || text.empty() || IsScratchKey(key)) return true;
    for (const std::string& name : Files::List(BackupRoot(), key + "@" + Today(), "." + reason + ".json"))
        if (Files::Length(InBackups(name)) > 0) return true;
    return Backup(key, text, reason);
}

// True when all that the key holds has a copy. What answers for the key comes last, as the youngest copy is offered first.
bool Saving::KeepBeforeRemove(const std::string& key, const std::string& reason, bool makeRoom) {
    const std::string path = SaveStore::PathFor(key);
    const auto file = ReadOrNone(path, key), mirror = MirrorGet(key);
    // A file that is absent needs no copy. One that exists but can't be read goes to
    // KeepUnreadable, and if that fails the key must not be removed.
    bool kept = file || !Files::Exists(path) || KeepUnreadable(key);
    const bool fileLeads = Serving(key) == Source::File;
    // The call stands before "&& kept", so the second text gets its copy even when the first one
    // failed.
    for (const auto* text : {fileLeads ? &mirror : &file, fileLeads ? &file : &mirror})
        if (*text) kept = KeepOrMakeRoom(key, **text, reason, makeRoom) && kept;
    return kept;
}

namespace {

// Which lines of progress were deleted from which slot. A row reads "slot|lineage|play time|ticks"; without the last two it
// keeps the progress out of the slot, but deletes nothing.
struct DeletedTable {
    // When the table is full, MarkDeleted drops the rows at its front, which are the oldest.
    static constexpr std::size_t Most = 64;
    std::vector<std::string> slots;
    void Fields(auto& f) { f("slots", slots); }
};

// The row holds views and no copies, so it may be used only while the line it was read from lives.
struct DeletedRow {
    std::string_view slot, lineage;
    std::optional<double> play;
    std::optional<std::int64_t> at;
};
// The whole text must be the number: "12x" and an empty text both give none.
template <class Number> std::optional<Number> Parse(std::string_view text) {
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}
DeletedRow ReadRow(std::string_view row) {
    const auto parts = Text::Split(row, '|');
    DeletedRow result;
    // The slot stays empty here and so equals no slot number; a broken row matches nothing.
    if (parts.size() < 2) return result;
    result = {parts[0], parts[1], {}, {}};
    if (parts.size() >= 4) {
        result.play = Parse<double>(parts[2]);
        result.at = Parse<std::int64_t>(parts[3]);
    }
    return result;
}

// Slots with the same head share one table. Its name also matches a listing of that head's saves,
// which is why the snapshot methods treat it apart.
std::string TablePath(const SlotKey& slot) { return SaveStore::Root() + "/" + slot.head + "deleted.json"; }

DeletedTable ReadTable(const std::optional<std::string>& text) {
    DeletedTable table;
    std::string error;
    // A failed read may have filled some rows already, so they are cleared and a damaged table
    // counts as empty.
    if (text && !ReadRecord(*text, table, error)) table.slots.clear();
    return table;
}
std::string TableText(const DeletedTable& table) {
    std::string text;
    WriteRecord(text, table);
    return text;
}

// No more play than what was deleted, and not saved after it.
bool DeletedBefore(const DeletedTable& table, const SlotKey& slot, std::string_view text) {
    // In seconds. If 3600 were played at the deletion, a text with 3601 still counts as deleted
    // and one with 3602 doesn't.
    constexpr double PlaySlack = 1;
    const auto stamp = SaveStore::ReadStamp(text);
    const std::string lineage = SaveStore::Lineage(text), number = std::to_string(slot.number);
    if (!stamp || lineage.empty()) return false;
    for (const std::string& line : table.slots) {
        const DeletedRow row = ReadRow(line);
        // A row without its two numbers fails here, so it can never delete a text. Time is
        // compared with SkewTicks to spare, as the stamps may come from different clocks.
        if (row.slot == number && row.lineage == lineage && row.play && row.at && stamp->totalPlaytimeSeconds <= *row.play + PlaySlack &&
            stamp->lastSavedUtcTicks <= AddSat(*row.at, SkewTicks))
            return true;
    }
    return false;
}

} // namespace

// Has to run while the slot can still be read, since the row is made from its text. The side copy
// stands in when the slot's own text gives no lineage.
void SaveStore::MarkDeleted(const std::string& key) {
    const SlotKey slot = ParseSlotKey(key);
    if (!slot || IsScratchKey(key)) return;
    std::string text = Get(key).value_or("");
    if (Lineage(text).empty()) text = Get(key + ".bak").value_or("");
    const std::string lineage = Lineage(text);
    if (lineage.empty()) return;
    std::string row = std::to_string(slot.number) + "|" + lineage;
    // The last number is the time of the deletion, not of the save. Slot 2 with lineage "abc" and
    // 3600 seconds gives "2|abc|3600|" and the ticks.
    if (const double play = Playtime(text); play >= 0) row += "|" + Text::Number(play) + "|" + std::to_string(Time::UtcTicks());

    DeletedTable table = ReadTable(ReadOrNone(TablePath(slot), "deleted"));
    if (std::find(table.slots.begin(), table.slots.end(), row) != table.slots.end()) return;
    table.slots.push_back(row);
    if (table.slots.size() > DeletedTable::Most) table.slots.erase(table.slots.begin(), table.slots.end() - std::ptrdiff_t(DeletedTable::Most));
    if (const Files::Result written = WriteAtomic(TablePath(slot), TableText(table)); !written)
        Log::Warning("[SaveStore] 지운 표 쓰기 실패: {}", written.error);
}

// Unlike DeletedBefore this ignores play time and date: even a later state of the same progress
// counts, so MoveToEmptySlot won't bring it back by itself.
bool Saving::WasDeleted(const std::string& key, std::string_view text) {
    const SlotKey slot = ParseSlotKey(key);
    const std::string lineage = slot ? SaveStore::Lineage(text) : "";
    if (lineage.empty()) return false;
    for (const std::string& line : ReadTable(ReadOrNone(TablePath(slot), "deleted")).slots)
        if (const DeletedRow row = ReadRow(line); row.slot == std::to_string(slot.number) && row.lineage == lineage) return true;
    return false;
}

void Saving::ApplyDeletedElsewhere(const std::string& key) {
    const SlotKey slot = ParseSlotKey(key);
    // The key is noted before the table is looked for, so each key is checked once in a run,
    // whether or not there is a table.
    if (!slot || IsScratchKey(key) || !state.deletionChecked.insert(key).second || !Files::Exists(TablePath(slot))) return;
    const auto textOf = [](const std::string& of) {
        auto text = Serving(of) == Source::Mirror ? MirrorGet(of) : ReadOrNone(SaveStore::PathFor(of), of);
        return text ? *text : MirrorGet(of).value_or("");
    };
    // The lineage is taken before the removal, as it is needed afterwards to judge the side copy.
    const std::string text = textOf(key), lineage = SaveStore::Lineage(text);
    const DeletedTable table = ReadTable(ReadOrNone(TablePath(slot), "deleted"));
    if (!DeletedBefore(table, slot, text)) return;
    Log::Warning("[SaveStore] {} — 다른 기기에서 지운 진행이라 이 기기의 사본도 지운다(지킴 사본 deleted-elsewhere)", key);
    SaveStore::Remove(key, "deleted-elsewhere");
    const std::string side = textOf(key + ".bak");
    // The side copy must pass the same test by itself; one of another lineage, or played on after
    // the deletion, stays.
    if (SaveStore::Lineage(side) == lineage && DeletedBefore(table, slot, side)) SaveStore::Remove(key + ".bak", "deleted-elsewhere");
}

std::vector<std::string> SaveStore::RestoreCandidates(const std::string& key, bool distinct) {
    if (key.empty() || IsScratchKey(key)) return {};
    std::vector<std::string> names;
    for (const std::string& of : {key, key + ".bak"})
        for (const std::string& name : Files::List(BackupRoot(), of + "@", ".json")) {
            const std::string_view reason = ReasonOf(name);
            const Kind& kind = KindOf(reason);
            // These were put by because they were damaged, so they are not offered.
            const bool damaged = reason == "corrupt-file" || reason == "corrupt-mirror" || reason == "broken-old";
            if (!kind.forever && &kind != &Synced && !damaged && Files::Length(InBackups(name)) > 0) names.push_back(name);
        }
    std::sort(names.begin(), names.end(), [](const std::string& a, const std::string& b) { return StampOf(a) > StampOf(b); });

    std::vector<std::string> paths;
    std::set<std::string> seen;
    for (const std::string& name : names) {
        const std::string path = InBackups(name);
        // Of equal texts only the newest is kept, at the price of reading every copy. Without it
        // nothing is read here, and the caller must expect a copy that can't be read.
        if (distinct) {
            const auto text = ReadOrNone(path, name);
            if (!text || text->empty() || !seen.insert(Hash(*text)).second) continue;
        }
        paths.push_back(path);
    }
    return paths;
}

std::optional<std::string> SaveStore::ReadCopy(const std::string& path) {
    // The slash after the folder keeps out a neighbour whose name only begins the same way.
    if (path.empty() || !Files::FullPath(path).starts_with(Files::FullPath(BackupRoot()) + "/")) return {};
    return ReadOrNone(path, Files::NameOf(path));
}

// All or nothing: when the slot's text can't be written, the table gets its rows back.
bool SaveStore::RestoreInto(const std::string& key, const std::string& text) {
    // The order matters: copy the leftover side text, free the table, write the slot, and only
    // then drop the side text. Each step that fails returns before the next one.
    if (key.empty() || text.empty() || IsScratchKey(key) || Has(key)) return false;
    const SlotKey slot = ParseSlotKey(key);
    const std::string lineage = slot ? Lineage(text) : "";
    std::optional<std::string> oldTable;
    if (!lineage.empty() && Files::Exists(TablePath(slot))) {
        oldTable = ReadOrNone(TablePath(slot), "deleted");
        // Rewriting a table that couldn't be read would lose the rows of other slots.
        if (!oldTable) {
            Log::Error("[SaveStore] {} — 지운 표를 못 읽어 되살리지 않는다", key);
            return false;
        }
    }
    const std::string side = key + ".bak";
    const bool leftover = Files::Exists(PathFor(side)) || MirrorGet(side);
    // No routine copies are freed for this. The reason "deleted" marks the side text as belonging
    // to what was deleted before.
    if (leftover && !KeepBeforeRemove(side, "deleted", false)) {
        Log::Error("[SaveStore] {} — 남은 예비본을 사본으로 못 남겨 되살리지 않는다", key);
        return false;
    }
    DeletedTable table = ReadTable(oldTable);
    // If the row stayed, ApplyDeletedElsewhere would take the restored text for a deleted one in
    // the next run and remove it. Rows of other slots stay, even with the same lineage.
    const bool freed = std::erase_if(table.slots, [&](const std::string& line) {
        const DeletedRow row = ReadRow(line);
        return row.slot == std::to_string(slot.number) && row.lineage == lineage;
    }) > 0;
    if (freed)
        if (const Files::Result written = WriteAtomic(TablePath(slot), TableText(table)); !written) {
            Log::Error("[SaveStore] {} — 지운 표를 못 고쳐 되살리지 않는다(다음 실행에 다시 지워진다): {}", key, written.error);
            return false;
        }
    if (const Files::Result written = WriteAtomic(PathFor(key), text); !written) {
        Log::Error("[SaveStore] {} 되살리기 쓰기 실패(슬롯은 그대로 — 사본은 사본 폴더에): {}", key, written.error);
        // Rows can only have come from a table that was read, so oldTable has a value whenever
        // freed is true.
        if (freed)
            if (const Files::Result back = WriteAtomic(TablePath(slot), *oldTable); !back)
                Log::Warning("[SaveStore] 지운 표를 못 되돌렸다(그 줄만 빠진다 — 지울 것은 없다): {}", back.error);
        return false;
    }
    Settle(key, text, true, MirrorPut(key, text, true), {});
    if (leftover) DropKey(side);
    Log::Info("[SaveStore] {} — 사본을 되살렸다{}", key, freed ? "(지운 표의 그 슬롯 · 그 진행 줄을 뺐다)" : "");
    return true;
}

int SaveStore::Snapshot(const std::string& folder, const std::string& keyHead) {
    Drain();
    Files::MakeFolder(folder);
    // Clears an earlier snapshot first, or a slot deleted since then would come back with the next
    // restore.
    for (const std::string& name : Files::List(folder, keyHead, ".json")) Files::Remove(folder + "/" + name);
    int copied = 0;
    for (const std::string& name : Files::List(Root(), keyHead, ".json"))
        if (Files::Copy(Root() + "/" + name, folder + "/" + name) && name != keyHead + "deleted.json") ++copied;
    return copied;
}

// Gives −1 without a folder, else the number of slots written and deleted together. With slots 1
// and 2 in the folder and 2 and 3 in the store, two are written and one is deleted: 3.
int SaveStore::RestoreSnapshot(const std::string& folder, const std::string& keyHead) {
    if (!Files::FolderExists(folder)) return -1;
    Drain();
    const std::string tableName = keyHead + "deleted.json";
    const auto keyOf = [](const std::string& name) { return name.substr(0, name.size() - 5); };
    std::set<std::string> restored;
    int count = 0;
    for (const std::string& name : Files::List(folder, keyHead, ".json"))
        if (auto text = name == tableName ? std::nullopt : ReadOrNone(folder + "/" + name, name)) {
            Set(keyOf(name), *text);
            restored.insert(name);
            ++count;
        }
    for (const std::string& name : Files::List(Root(), keyHead, ".json"))
        if (name != tableName && !restored.contains(name)) {
            Delete(keyOf(name));
            ++count;
        }
    // The table goes back after the slots, so it ends as the snapshot had it; if the snapshot had
    // none, the present one is removed.
    const auto table = ReadOrNone(folder + "/" + tableName, "deleted");
    const Files::Result put = table ? WriteAtomic(Root() + "/" + tableName, *table) : Files::Remove(Root() + "/" + tableName);
    if (!put) Log::Warning("[SaveStore] 지운 표 되돌리기 실패: {}", put.error);
    Flush();
    return count;
}

} // namespace Marrowvane
