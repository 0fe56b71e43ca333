/*
 * Keeps a few flags in the preferences, under keys that begin with the prefix of the edition. The
 * seen pictures are bits of one number, the two choices are numbers where 1 means on. Changes are
 * flushed at once, and a value that is already right is not written again. Bits are added by
 * MarkSeen and go when DeleteKeys removes the key.
 */
#include "story/overlay/StoryRecord.h"

#include "engine/core/Preferences.h"
#include "persistence/SaveSlots.h"
#include "platform/Edition.h"
#include "progression/RelicSystem.h"

namespace Marrowvane {
namespace {

std::string Key(const char* name) { return std::string(Edition::SavePrefix) + name; }
const std::string SeenKey = Key("Story.Seen"), OriginalKey = Key("Title.Original"), HologramKey = Key("DiVir.V2");

// True if the value changed, which is what lets SetOriginalTitle raise its event for real changes
// alone.
bool Set(const std::string& key, bool on) {
    if ((Preferences::GetInt(key) == 1) == on) return false;
    Preferences::SetInt(key, on ? 1 : 0);
    Preferences::Flush();
    return true;
}

} // namespace

// Picture 3 is bit 2, worth 4; numbers out of range count as unseen.
bool StoryRecord::Seen(int picture) { return picture >= 1 && picture <= Pictures && (Preferences::GetInt(SeenKey) >> (picture - 1) & 1); }
bool StoryRecord::AnySeen() { return (Preferences::GetInt(SeenKey) & ((1 << Pictures) - 1)) != 0; }

void StoryRecord::MarkSeen(int picture) {
    if (picture < 1 || picture > Pictures || Seen(picture)) return;
    Preferences::SetInt(SeenKey, Preferences::GetInt(SeenKey) | 1 << (picture - 1));
    Preferences::Flush();
}

bool StoryRecord::EndingSeen() {
    // Copies the ending into the record once, so later calls need not ask the slots.
    if (!Seen(MorningPicture) && SaveSlots::AnyEndingSeen()) MarkSeen(MorningPicture);
    return Seen(MorningPicture);
}

bool StoryRecord::OriginalTitle() { return Preferences::GetInt(OriginalKey) == 1; }
void StoryRecord::SetOriginalTitle(bool original) {
    if (Set(OriginalKey, original)) TitleChoiceChanged();
}

bool StoryRecord::DiVirV2() { return Preferences::GetInt(HologramKey) == 1; }
void StoryRecord::SetDiVirV2(bool on) { Set(HologramKey, on); }

void StoryRecord::SyncFromSave(const RelicSystem* tips, bool endingSeen) {
    for (int picture = 1; picture < MorningPicture; ++picture)
        if (tips && tips->SeenTip(ShownKey(picture))) MarkSeen(picture);
    if (endingSeen) MarkSeen(MorningPicture);
}

void StoryRecord::DeleteKeys() {
    for (const std::string& key : {SeenKey, OriginalKey, HologramKey}) Preferences::Delete(key);
}

} // namespace Marrowvane
