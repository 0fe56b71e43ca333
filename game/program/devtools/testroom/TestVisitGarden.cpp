// The garden, and the relics that its tickets buy.

#include "devtools/testroom/TestVisit.h"

#include "engine/core/Text.h"
#include "landing/LandingSpecials.h"
#include "relics/RelicCollectionWindow.h"
#include "run/PlayfieldBounds.h"
#include "text/NumberFormat.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

constexpr Color StatusInk{0.75f, 1, 0.75f, 0.85f}, GardenColor{0.28f, 0.4f, 0.3f}, GoldenColor{0.55f, 0.45f, 0.15f}, TicketColor{0.5f, 0.45f, 0.2f};
constexpr Color SugarColor{0.55f, 0.4f, 0.48f}, FrostColor{0.3f, 0.42f, 0.55f};
constexpr Color GrantColor{0.45f, 0.3f, 0.5f}, ClearColor{0.7f, 0.35f, 0.3f}, CodexColor{0.3f, 0.36f, 0.5f};

// The garden's half of the status line. Without a garden a fixed phrase stands in for it; a locked
// one still gives its numbers, with a mark in front.
std::string GardenWords() {
    const Garden* garden = Garden::Instance;
    if (!garden) return "(가든 없음)";
    return fmt::format("{}작물 {}/{}(이랑 {}) · {} · 성장 {}s · 착지 {}/s → 수확 {}", garden->Unlocked() ? "" : "(가든 잠김) ",
                       garden->AliveCount(), garden->Capacity(), garden->FieldRank(), garden->SeedGaugeDescribe(),
                       Text::Number(double(garden->CycleSeconds()), "0.#"), NumberFormat::Short(garden->LandingGoldPerSecond()),
                       NumberFormat::Short(garden->HarvestGoldNow()));
}

std::string RelicWords() {
    const RelicSystem* relics = RelicSystem::Instance;
    if (!relics) return "(유물 없음)";
    // What is left until a guaranteed rarity is the limit less the count so far, but at least 1: a
    // limit of 50 and a count of 47 give 3, and a count of 50 or more still gives 1.
    return fmt::format("티켓 {} · 유물 {}/{} (총 {}) · 전설까지 {} · 신화까지 {}", relics->Tickets(), relics->DistinctOwned(), relics->Defs().size(), relics->TotalOwned(),
                       std::max(1, relics->LegendaryPity() - relics->SinceLegend()), std::max(1, relics->MythicPity() - relics->SinceMythic()));
}

// Something that is done to the garden, if there is one.
template <class Act> auto InGarden(Act act) {
    // The garden is looked up at each press and not when the button is made, so a button without a
    // garden does nothing. The act is copied into the result and may outlive the call that made
    // it.
    return [act] {
        if (Garden::Instance) act(*Garden::Instance);
    };
}

void OpenZone(GardenZoneKind kind) {
    LandingSpecials* specials = LandingSpecials::Instance;
    // The zones choose the place themselves; only the kind comes from the button.
    if (specials) specials->zones.Open(kind, specials->zones.PickCentre());
}

void GrantAllRelics() {
    RelicSystem* relics = RelicSystem::Instance;
    // The test for null stands in the loop condition, so without relics the loop ends before its
    // first pass. Capped relics are left out, the others get one more.
    for (int i = 0; relics && i < int(relics->Defs().size()); ++i)
        if (!relics->IsCapped(i)) relics->Grant(relics->Defs()[std::size_t(i)].id, -1);
}

} // namespace

void TestVisit::AddGardenControls() {
    panel.Section("가든 · 유물");
    // The words are a function, so crops, tickets and both layers are read afresh at every refresh
    // of the panel.
    panel.Line(46, StatusInk, [] {
        return fmt::format("{} · {} · GoldLayer ×{} · DamageLayer ×{}", GardenWords(), RelicWords(),
                           Text::Number(RelicSystem::GoldLayer, "0.###"), Text::Number(RelicSystem::DamageLayer, "0.###"));
    }, TextAnchor::UpperLeft);

    Node* grid = panel.Grid(3, 26);
    // Two steps: the outer call fixes the source, and the press then tries to plant at the centre
    // of the field as it is at that moment.
    const auto seed = [](SeedSource source) {
        return InGarden([source](Garden& garden) { garden.TryAddSeed(source, PlayfieldBounds::PlayfieldRect.Centre()); });
    };
    panel.Press(grid, "처치 씨앗", seed(SeedSource::Kill), {GardenColor});
    panel.Press(grid, "착지 씨앗", seed(SeedSource::Landing), {GardenColor});
    panel.Press(grid, "위에서 한 알", InGarden([](Garden& garden) { garden.DebugDropNaturalSeed(); }), {GardenColor});
    panel.Press(grid, "전부 익히기", InGarden([](Garden& garden) { garden.DebugRipenAll(); }), {GardenColor});
    panel.Press(grid, "전부 수확", InGarden([](Garden& garden) { garden.DebugHarvestAll(); }), {GardenColor});
    panel.Press(grid, "티켓 +10", InGarden([](Garden& garden) { garden.DebugGiveTickets(10); }), {GardenColor});

    panel.Note("다음 과일 강제 (가장 많이 자란 작물을 다시 굴림 · 작물이 없으면 한 알 심는다)");
    constexpr struct { const char* name; FruitKind kind; Color color; } Kinds[] = {
        {"황금", FruitKind::Golden, GoldenColor}, {"설탕", FruitKind::Sugar, GardenColor}, {"서리", FruitKind::Frost, GardenColor}, {"꿀", FruitKind::Honey, GardenColor},
        {"탄산", FruitKind::Fizzy, GardenColor}, {"풍년", FruitKind::Bumper, GardenColor}, {"티켓", FruitKind::Ticket, TicketColor},
    };
    // As many columns as kinds, so the seven stand in one row, and an entry added to the table
    // widens it by itself.
    grid = panel.Grid(int(std::size(Kinds)), 26);
    // The action gets its own copy of the kind, since it is called long after the loop has ended.
    for (const auto& [name, kind, color] : Kinds) panel.Press(grid, name, InGarden([kind = kind](Garden& garden) { garden.DebugForceNext(kind); }), {color});
}

void TestVisit::AddRelicControls() {
    panel.Note("등급 강제 지급 (티켓·천장을 건드리지 않는다 — 개봉 연출 확인용)");
    constexpr const char* Rarities[] = {"일반", "희귀", "영웅", "전설", "신화"};
    Node* grid = panel.Grid(int(std::size(Rarities)), 26);
    // The index is cast to the rarity, so the names above must stand in the order of the enum.
    for (int i = 0; i < int(std::size(Rarities)); ++i) {
        const auto rarity = RelicRarity(i);
        // Each channel is taken at 55 percent, so a button keeps the hue of its rarity but is
        // darker: a channel of 1 becomes 0.55, one of 0.6 becomes 0.33.
        const Color bright = RelicSystem::RarityColor(rarity), color{0.55f * bright.r, 0.55f * bright.g, 0.55f * bright.b};
        panel.Press(grid, Rarities[i], InGarden([rarity](Garden& garden) { garden.DebugGrantRarity(rarity); }), {color});
    }
    grid = panel.Grid(2, 26);
    panel.Press(grid, "설탕 구역", [] { OpenZone(GardenZoneKind::Sugar); }, {SugarColor});
    panel.Press(grid, "서리 구역", [] { OpenZone(GardenZoneKind::Frost); }, {FrostColor});
    grid = panel.Grid(3, 26);
    panel.Press(grid, "유물 전부 +1", GrantAllRelics, {GrantColor});
    // Takes the relics only for the length of the visit; RestoreRun puts back the snapshot made
    // when it began.
    panel.Press(grid, "유물 초기화", [] { if (RelicSystem::Instance) RelicSystem::Instance->DebugClear(); }, {ClearColor});
    panel.Press(grid, "도감", [] { if (RelicCollectionWindow::Instance) RelicCollectionWindow::Instance->Open(-1); }, {CodexColor});
    // Steps through 1, 5 and 20, and from 20 on to 1 again. The factor is static and belongs to no
    // single garden, so End sets it back to 1.
    panel.Knob("가든 성장 배속", {1, 5, 20}, []() -> float { return Garden::DebugTimeScale; }, [](float v) { Garden::DebugTimeScale = v; },
               [](float v) { return fmt::format("×{:.0f}  (성장·자연 파종·보물 열매·특수 게이트)", v); });
}

} // namespace Marrowvane
