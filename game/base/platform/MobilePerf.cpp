/*
 * Looks the current preset up in a table, but lets developer switches go before it. Each switch is
 * read at its first use and kept until ResetCache.
 */
#include "platform/MobilePerf.h"

#include "platform/DevArgs.h"
#include "platform/GameSettings.h"
#include "platform/Platform.h"

namespace Marrowvane {
namespace {

constexpr MobilePerf::Values Table[] = {
    // world, floor, wipe, effects, rest
    {PerfPreset::Quality, 0, 1, 1, 1.f, 0},
    {PerfPreset::Performance, 1, 2, 2, 1.f, 0},
    {PerfPreset::Saver, 2, 4, 4, 0.5f, 30},
};
// Of takes the preset's number as the row, so the rows must keep the enum's order.
static_assert(Enum::InOrder(Table, &MobilePerf::Values::preset), "a preset without its row, or in another's place");

// What the switches force; −1 nothing, −2 not read yet.
constexpr int Unread = -2;
int argPreset = Unread, argSheets = Unread, argWipeSheets = Unread;

int ReadSheets() {
    const int sheets = MobilePerf::ReadInt("-perfsheets", 1, MobilePerf::MaxSheets);
    // Only powers of two pass, as they have a single bit: 4 & 3 is 0, but 6 & 5 is 4.
    if (sheets > 0 && (sheets & (sheets - 1)) == 0) return sheets;
    return DevArgs::ValueAfter("-perfinterlace") == "0" ? 1 : -1;
}

} // namespace

PerfPreset MobilePerf::Current() {
    // An absent switch is stored as −1, not Unread, so it isn't looked up again.
    if (argPreset == Unread) argPreset = ReadInt("-perfpreset", 0, PresetCount - 1);
    return PerfPreset(argPreset >= 0 ? argPreset : GameSettings::MobilePerfPreset());
}

const MobilePerf::Values& MobilePerf::Of(PerfPreset preset) { return Table[int(preset)]; }

int MobilePerf::FloorSheets() {
    if (argSheets == Unread) argSheets = ReadSheets();
    return argSheets > 0 ? argSheets : Now().floorSheets;
}
int MobilePerf::FloorWipeSheets() {
    if (argWipeSheets == Unread) argWipeSheets = ReadInt("-perfwipesheets", 1, MaxSheets);
    return argWipeSheets > 0 ? argWipeSheets : Now().wipeSheets;
}
float MobilePerf::FxScale() { return Platform::IsMobile() ? Now().fxScale : 1; }

int MobilePerf::ReadInt(std::string_view flag, int min, int max) {
    // −1 can mean "nothing" because no caller here allows a minimum below 0.
    const int value = DevArgs::IntAfter(flag).value_or(-1);
    return value >= min && value <= max ? value : -1;
}

void MobilePerf::ResetCache() { argPreset = argSheets = argWipeSheets = Unread; }

} // namespace Marrowvane
