// Any bytes as a save, a stamp, a table of deleted slots or a play log: a message, never a crash, and what was read is
// written so that it reads back the same.

#include "engine/core/Records.h"
#include "persistence/PlayLogFile.h"
#include "persistence/SaveData.h"
#include "persistence/SaveMigration.h"
#include "persistence/SaveStore.h"

#include <cstdlib>

using namespace Marrowvane;

namespace {

template <class T> void RoundTrip(std::string_view text) {
    T first, second;
    std::string error, written, again;
    if (!Engine::ReadRecord(text, first, error)) {
        if (error.empty()) std::abort();
        return;
    }
    Engine::WriteRecord(written, first);
    if (!Engine::ReadRecord(written, second, error)) std::abort();
    Engine::WriteRecord(again, second);
    if (written != again) std::abort();
}

// A save of any age comes up to date, and once is enough.
void Migrate(std::string_view text) {
    SaveData data;
    std::string error, once, twice;
    if (!Engine::ReadRecord(text, data, error)) return;
    for (bool demo : {false, true}) {
        SaveData upgraded = data;
        SaveMigration::ReadingDemo = demo;
        SaveMigration::Upgrade(text, upgraded);
        KeepInBounds(upgraded);
        if (upgraded.version < SaveData::CurrentVersion) std::abort();
        Engine::WriteRecord(once, upgraded);
        SaveMigration::Upgrade(once, upgraded);
        KeepInBounds(upgraded);
        Engine::WriteRecord(twice, upgraded);
        if (once != twice) std::abort();
        once.clear(), twice.clear();
    }
}

struct Names {
    std::vector<std::string> slots;
    void Fields(auto& f) { f("slots", slots); }
};

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::string text(reinterpret_cast<const char*>(data), size);
    RoundTrip<SaveData>(text);
    Migrate(text);
    RoundTrip<SaveStore::Stamp>(text);
    RoundTrip<Names>(text);
    RoundTrip<PlayLogData>(text);
    const std::string marked = SaveStore::WithLineage(text, "0123456789abcdef0123456789abcdef");
    if (marked != text && SaveStore::SavedAt(marked) != SaveStore::SavedAt(text)) std::abort();
    SaveStore::Dominance(text, marked);
    return 0;
}
