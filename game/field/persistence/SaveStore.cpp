// Keys, files, the mirror, and reading and writing at once.

#include "persistence/SaveStore.h"

#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "persistence/SaveData.h"
#include "persistence/SaveStoreParts.h"
#include "platform/Edition.h"
#include "platform/Platform.h"

namespace Marrowvane {

using namespace Saving;

namespace Saving {
// What this run knows of each key: which source serves it, which file can't be read, which text
// lost to another, and what is held in memory only. Reading, writing and deleting all go by it.
State state;
}

namespace {
SaveStore::Overrides overrides;
// Slashes at the end are cut first, so that "saves/" gives "saves-backups" beside the folder and
// not "saves/-backups" inside it. A root of "/" alone is left as it is.
std::string Sibling(const char* tail) {
    std::string root = SaveStore::Root();
    while (root.size() > 1 && root.back() == '/') root.pop_back();
    return root + tail;
}
// The folder's name in the key keeps mirrors of different save folders apart in the same
// Preferences.
std::string MirrorKey(const std::string& key) {
    return SaveStore::LegacyPrefs() ? key : "Mirror." + std::string(Edition::SaveFolder) + "." + key;
}
// The mark in front says that the mirror holds a text the file didn't get; the hash ties the stamp
// to exactly one text.
std::string StampOf(std::string_view text, bool fileHasIt) { return (fileHasIt ? "" : PendingMark) + SaveStore::Hash(text); }
} // namespace

SaveStore::Overrides& SaveStore::ForTests() { return overrides; }
bool SaveStore::MobileBranch() { return overrides.mobile.value_or(Platform::IsMobile()); }
// The mirror's own override counts first, then the legacy one. With neither, a replaced root or a
// mobile platform means no mirror.
bool SaveStore::MirrorOn() {
    if (overrides.mirror) return *overrides.mirror;
    if (overrides.legacy) return *overrides.legacy;
    return !overrides.root && !Platform::IsMobile();
}
bool SaveStore::MirrorInFiles() { return overrides.fileMirror.value_or(MirrorOn()); }
bool SaveStore::LegacyPrefs() { return overrides.legacy.value_or(false); }

std::string SaveStore::Root() { return overrides.root ? *overrides.root : Files::DataFolder() + "/" + Edition::SaveFolder; }
std::string SaveStore::BackupRoot() { return Sibling("-backups"); }
std::string SaveStore::PathFor(const std::string& key) { return Root() + "/" + key + ".json"; }

// FNV-1a over 16-bit units, with the length in front.
std::string SaveStore::Hash(std::string_view text) {
    std::uint64_t hash = 14695981039346656037u;
    // The length counts UTF-16 units, not bytes: "é" is two bytes in UTF-8 but adds 1 here. It
    // can't be compared with a file's size.
    const std::u16string units = Text::ToUtf16(text);
    for (char16_t unit : units) hash = (hash ^ unit) * 1099511628211u;
    return fmt::format("{}:{:016x}", units.size(), hash);
}

namespace Saving {

// A key without an entry is served by its file; only an entry can turn it to the mirror.
Source Serving(const std::string& key) {
    const auto found = state.served.find(key);
    return found == state.served.end() ? Source::File : found->second;
}

// No game wrote it. It isn't even read: that alone could take all memory.
bool IsTooLong(const std::string& path) { return Files::Length(path) > std::int64_t(SaveData::LongestText); }

// None stands for a missing file as well as a failed read, and only the failure is logged. A
// caller who must tell them apart asks Files::Exists too, as Get does.
std::optional<std::string> ReadOrNone(const std::string& path, const std::string& key) {
    if (!Files::Exists(path)) return {};
    std::string text;
    if (IsTooLong(path)) {
        Log::Error("[SaveStore] {} 읽기 실패: 너무 길다({}바이트)", key, Files::Length(path));
        return {};
    }
    if (const Files::Result read = Files::Read(path, text); !read) {
        Log::Error("[SaveStore] {} 읽기 실패: {}", key, read.error);
        return {};
    }
    return text;
}

// The folder is made first, since the first write may find none. The path needs a slash, for what
// stands before the last one is taken as the folder.
Files::Result WriteAtomic(const std::string& path, std::string_view text, Files::Safety safety) {
    if (const Files::Result made = Files::MakeFolder(path.substr(0, path.rfind('/'))); !made) return made;
    return Files::Replace(path, text, safety);
}

std::string BackupName(const std::string& key, const std::string& reason) {
    static int sequence = 0;
    // Tells apart copies made within the same millisecond. It runs from 001 to 999, then on
    // through 000.
    sequence = (sequence + 1) % 1000;
    return fmt::format("{}@{}-{:03}.{}.json", key, Time::FormatTicks(Time::UtcTicks(), "yyyyMMdd-HHmmss-fff"), sequence, reason);
}

bool IsScratchKey(const std::string& key) { return key.starts_with("Marrowvane.QA.") || key.starts_with("Marrowvane.Take."); }

SlotKey ParseSlotKey(const std::string& key) {
    const std::size_t digits = key.find_last_not_of("0123456789") + 1;
    const std::string head = key.substr(0, digits);
    // "Marrowvane.Save.2" gives the head "Marrowvane.Save." and slot 2. Refused are keys without
    // digits at the end, a bare ".Save." with nothing before it (6 characters), and more than 9
    // digits, which could overflow the int and make stoi throw.
    if (digits == key.size() || key.size() - digits > 9 || head.size() <= 6 || !head.ends_with(".Save.")) return {};
    return {head, std::stoi(key.substr(digits))};
}

MirrorPlace MirrorFiles(const std::string& key) {
    const std::string head = Sibling("-local") + "/" + key;
    return {head + ".json", head + ".mirror"};
}

std::optional<std::string> MirrorGet(const std::string& key) {
    // A text held in memory goes before the stored mirror and is found even where the mirror is
    // off.
    if (const auto copy = state.memoryCopies.find(key); copy != state.memoryCopies.end()) return copy->second;
    if (!SaveStore::MirrorOn()) return {};
    if (SaveStore::MirrorInFiles()) return ReadOrNone(MirrorFiles(key).text, key);
    const std::string name = MirrorKey(key);
    return Preferences::Has(name) ? std::optional(Preferences::GetText(name)) : std::nullopt;
}

std::optional<std::string> MirrorStamp(const std::string& key) {
    if (!SaveStore::MirrorOn()) return {};
    if (SaveStore::MirrorInFiles()) return ReadOrNone(MirrorFiles(key).stamp, key);
    const std::string name = MirrorKey(key) + ".mirror";
    return Preferences::Has(name) ? std::optional(Preferences::GetText(name)) : std::nullopt;
}

bool MirrorPut(const std::string& key, std::string_view text, bool fileHasIt) {
    // A text that lost its place in the mirror must be in the backups before this one covers it;
    // otherwise nothing is written.
    if (!SaveStore::MirrorOn() || !MayWrite(key, Source::Mirror)) return false;
    if (SaveStore::MirrorInFiles()) return WriteMirror(MirrorFiles(key), key, text, fileHasIt);
    Preferences::SetText(MirrorKey(key), text);
    Preferences::SetText(MirrorKey(key) + ".mirror", StampOf(text, fileHasIt));
    return true;
}

bool WriteMirror(const MirrorPlace& place, const std::string& key, std::string_view text, bool fileHasIt) {
    const auto safety = fileHasIt ? Files::Safety::Quick : Files::Safety::Flushed;  // it may be the only copy
    Files::Result written = WriteAtomic(place.text, text, safety);
    // The stamp follows the text. Written first, it would vouch for a text that isn't there if the
    // second write failed.
    if (written) written = WriteAtomic(place.stamp, StampOf(text, fileHasIt), safety);
    if (!written) Log::Warning("[SaveStore] {} 거울 쓰기 실패: {}", key, written.error);
    return bool(written);
}

void MirrorDelete(const std::string& key) {
    if (!SaveStore::MirrorOn()) return;
    if (!SaveStore::MirrorInFiles()) {
        Preferences::Delete(MirrorKey(key));
        Preferences::Delete(MirrorKey(key) + ".mirror");
        return;
    }
    const MirrorPlace place = MirrorFiles(key);
    for (const std::string& path : {place.text, place.stamp})
        if (const Files::Result removed = Files::Remove(path); !removed) Log::Warning("[SaveStore] {} 거울 지우기 실패: {}", key, removed.error);
}

void MarkUnreadable(const std::string& key) {
    // insert tells whether the key is new here, so the error is logged once and not at each read.
    // Without a mirror the source isn't changed, and Get then returns none.
    const bool news = state.unreadable.insert(key).second, mirrored = MirrorGet(key).has_value();
    if (mirrored) state.served[key] = Source::Mirror;
    // The file can't be read and won't be overwritten; the game goes on with its mirror where there is one.
    if (news)
        Log::Error("[SaveStore] {} {}", key, mirrored ? "파일을 못 읽어 이번 실행은 거울로 이어간다(파일은 덮지 않는다)" : "파일을 못 읽었다(거울 없음) — 덮지 않는다");
}

// Forgets all marks of an unreadable file, so that the next write treats the key as an ordinary
// one.
void Written(const std::string& key) {
    state.unreadable.erase(key);
    state.unreadableKept.erase(key);
    state.keepFailureLogged.erase(key);
}

// A loser blocks only the place it lies in: one in the mirror doesn't hold up a write to the file.
// If its backup fails it stays listed, and the next write tries again.
bool MayWrite(const std::string& key, Source place) {
    const auto loser = state.losers.find(key);
    if (loser == state.losers.end() || loser->second.place != place) return true;
    if (!SaveStore::Backup(key, loser->second.text, loser->second.reason)) return false;
    state.losers.erase(loser);
    return true;
}

// Before an unreadable file is overwritten, its bytes go to the backups folder: as a copy, or the file itself.
bool KeepUnreadable(const std::string& key) {
    const std::string path = SaveStore::PathFor(key);
    // True means the path may be written. A file already kept isn't copied again at each save, and
    // a missing one has nothing to keep.
    if (state.unreadableKept.contains(key)) return true;
    if (!Files::Exists(path)) return state.unreadableKept.insert(key).second;
    const std::string name = BackupName(key, "unreadable"), aside = SaveStore::BackupRoot() + "/" + name;
    Files::Result copied = Files::MakeFolder(SaveStore::BackupRoot());
    // The copy is tried first because it leaves the file in place until the new text is written.
    // The rename comes only after it fails, and then the path is empty.
    if (copied) copied = Files::Copy(path, aside);
    if (copied) {
        Log::Warning("[SaveStore] {} — 못 읽은 파일을 그대로 사본으로 떴다({}) — 이제 새 글자로 덮는다", key, name);
    } else if (const Files::Result moved = Files::Rename(path, aside); moved) {
        Log::Warning("[SaveStore] {} — 못 읽은 파일을 복사하지 못해({}) 사본 폴더로 옮겼다({}) — 이제 새 글자로 쓴다", key, copied.error, name);
    } else {
        // The unreadable file could be neither copied nor moved: this save stays in memory only.
        if (state.keepFailureLogged.insert(key).second)
            Log::Error("[SaveStore] {} — 못 읽은 파일을 사본으로도 옮기기로도 못 남겼다 — 이번 쓰기는 덮지 않고 메모리에만(다음 쓰기에 다시 떠 본다): 복사 {} · 옮기기 {}",
                       key, copied.error, moved.error);
        return false;
    }
    state.keepFailureLogged.erase(key);
    return state.unreadableKept.insert(key).second;
}

void DropKey(const std::string& key) {
    // Back to the file as source: were the key still served by the mirror, Has and Get would ask
    // there. A failed removal is logged, and the rest is dropped all the same.
    state.served[key] = Source::File;
    if (const Files::Result removed = Files::Remove(SaveStore::PathFor(key)); !removed)
        Log::Error("[SaveStore] {} 지우기 실패: {}", key, removed.error);
    state.memoryCopies.erase(key);
    state.losers.erase(key);
    MirrorDelete(key);
    Written(key);
}

} // namespace Saving

// Takes the same three steps as Get before choosing a source, so both look in the same place. The
// file is only looked for, not read: Has can be true where Get finds nothing it can read.
bool SaveStore::Has(const std::string& key) {
    Drain();
    Reconcile(key);
    ApplyDeletedElsewhere(key);
    return Serving(key) == Source::Mirror ? MirrorGet(key).has_value() : Files::Exists(PathFor(key));
}

std::optional<std::string> SaveStore::Get(const std::string& key) {
    Drain();
    Reconcile(key);
    ApplyDeletedElsewhere(key);
    if (Serving(key) == Source::File) {
        const std::string path = PathFor(key);
        // None from a file that exists is a failed read and goes on to the mirror; a missing file
        // is simply no save.
        if (auto text = ReadOrNone(path, key); text || !Files::Exists(path)) return text;
        MarkUnreadable(key);
        // Asked again, because MarkUnreadable may just have turned the key over to its mirror.
        if (Serving(key) == Source::File) return {};
    }
    return MirrorGet(key);
}

// True only when the file itself has the text. After false it may still stand in the mirror or in
// memory, so false alone doesn't mean it is lost.
bool SaveStore::Set(const std::string& key, std::string_view text) {
    Drain();
    Files::Result written;
    // With a mirror, an unreadable file is left alone and only the mirror is written. A file that
    // is too long won't become readable another day, so it takes the next branch: kept in the
    // backups, then overwritten.
    if (state.unreadable.contains(key) && MirrorOn() && !IsTooLong(PathFor(key))) {  // another day the disk may give it back
        Log::Warning("[SaveStore] {} — 이번 실행에 못 읽은 파일이라 덮지 않고 거울에만 쓴다", key);
        written.error = "못 읽은 파일은 덮지 않는다";
    } else if (state.unreadable.contains(key) && !KeepUnreadable(key)) {
        written.error = "못 읽은 파일을 사본으로 못 남겨 덮지 않는다(이번 쓰기는 메모리 사본)";
    } else if (!MayWrite(key, Source::File)) {
        written.error = "밀려난 글자를 사본으로 못 남겨 덮지 않는다";
    } else {
        written = WriteAtomic(PathFor(key), text);
        if (!written && MirrorOn()) Log::Error("[SaveStore] {} 쓰기 실패: {}", key, written.error);
    }
    const bool fileHasIt = bool(written);
    // The mirror comes after the file because its stamp must say whether the file got the text.
    // Settle then learns how both writes went, and why the file's failed.
    Settle(key, text, fileHasIt, MirrorPut(key, text, fileHasIt), written.error);
    return fileHasIt;
}

bool SaveStore::Remove(const std::string& key, const std::string& reason) {
    Drain();
    const bool own = reason == "deleted";  // the player's own deletion goes on even when no copy could be kept
    // KeepBeforeRemove stands first in the condition, so a copy is attempted for the player's own
    // deletion too; only its failure is ignored there. For any other reason a failed copy leaves
    // the key untouched.
    if (!KeepBeforeRemove(key, reason, own) && !own) {
        Log::Error("[SaveStore] {} — 사본을 못 남겨 지우지 않는다({})", key, reason);
        return false;
    }
    DropKey(key);
    return true;
}

// Concerns only what lies in Preferences, such as a mirror kept there; save files aren't touched.
void SaveStore::Flush() { Preferences::Flush(); }

} // namespace Marrowvane
