#include "boons/BoonTray.h"

#include "engine/canvas/Canvas.h"
#include "ascension/ceremony/AscensionCeremony.h"
#include "audio/AudioPool.h"
#include "boons/BoonListPopup.h"
#include "boons/BoonSlot.h"
#include "boons/BoonTip.h"
#include "effects/art/GardenSprites.h"
#include "hud/KitchenStripController.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/Moment.h"
#include "platform/Platform.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {
constexpr int Columns = 6, MostSearches = 61;
constexpr float SlotSize = 36, SlotPitch = 40, GridLeft = 2, GridHeight = 116;
constexpr float PickGrace = 0.12f, FlightTimeout = 3, OrphanTimeout = 1;  // seconds of a hold
constexpr double PunchSeconds = 0.25;
constexpr float PunchAmount = 0.3f;
constexpr Color TextInk{1, 0.93f, 0.8f}, BadgeOutline{0.08f, 0.06f, 0.05f};
constexpr const char* SeenKey = "boon_tray";  // the title shows from the first boon of a save on
} // namespace

void BoonTray::Created() {
    Instance = this;
    GetNode().MakeRect();
    GetNode().name = KitchenStripController::TrayName;
    AscensionSystem::OnRunReset.Add(this, &BoonTray::OnRunReset);
}

// --- Building ---

bool BoonTray::EnsureBuilt() {
    if (strip) return true;
    if (searches >= MostSearches) return false;
    strip = FindFirst<KitchenStripController>();
    if (strip) Build();
    else if (++searches == MostSearches)
        Log::Warning("BoonTray: KitchenStripController가 씬에 없어 비법 칸을 못 그린다. 비법은 적용되지만 화면에 남지 않는다.");
    return strip.Get() != nullptr;
}

void BoonTray::Build() {
    Node& root = GetNode();
    root.SetParent(&strip->GetNode());
    UiKit::Hang(root, {0.5f, 0}, {0, strip->TrayBottom()}, {KitchenStripController::TrayWidth, KitchenStripController::TrayHeight});
    root.SetLocalScale(strip->FitScale());

    // High letters stand a little above their place, clear of the slots.
    const float line = UiFonts::LineHeight(TextRole::Caption),
        up = UiMotion::SnapUp(std::max(0.f, (line - KitchenStripController::TrayHeight + GridHeight) / 2));
    const auto header = [&](const char* name, float side, TextAnchor anchor) {
        Label* label = UiKit::MakeText(&root, {}, TextRole::Caption, anchor, TextInk);
        label->GetNode().name = name;
        UiKit::Hang(label->GetNode(), {side, 1}, {side > 0 ? -GridLeft : GridLeft, up}, {KitchenStripController::TrayWidth / 2, line});
        label->SetEnabled(false);
        return label;
    };
    title = header("Title", 0, TextAnchor::MiddleLeft);
    title->SetText(Loc::T("boon.tray.title"));
    total = header("Count", 1, TextAnchor::MiddleRight);

    for (std::size_t i = 0; i < slots.size(); ++i) {
        Slot& slot = slots[i];
        slot.view = BoonSlot::Create(&root, fmt::format("Slot{}", i + 1), SlotSize);
        slot.view->TakePointers();
        Node& node = slot.view->GetNode();
        node.SetAnchor({0, 0});
        node.SetAnchoredPosition(CentreOf(i));
        slot.badge = UiKit::MakeText(&node, {}, TextRole::CompactBadge, TextAnchor::LowerRight, Color::White());
        slot.badge->GetNode().Stretch();
        UiFonts::Outline(slot.badge, BadgeOutline, TextRole::CompactBadge);
        node.SetActive(false);
    }
    Node* above = Node::CreateRect("Fx", &root);
    above->Stretch();
    shards.Build(above);

    if (Platform::IsMobile()) {
        Image* tap = UiKit::MakeImage(&root, "Tap", GardenSprites::White(), Color::Clear());
        tap->takesPointers = true;
        tap->GetNode().Stretch();
        tap->GetNode().Add<Button>()->OnClick.Add(&BoonListPopup::Toggle);
        BoonListPopup::Ensure();
    }
    BoonTip::Ensure();
    dirty = true;
}

Vec2 BoonTray::CentreOf(std::size_t index) {
    const int column = int(index) % Columns, row = int(index) / Columns;
    return {GridLeft + SlotPitch * float(column) + SlotSize / 2, GridHeight - SlotPitch * float(row) - SlotSize / 2};
}

void BoonTray::BindBoons() {
    if (boons == BoonSystem::Instance) return;
    boons = BoonSystem::Instance;
    if (boons) {
        boons->OnChanged.Add(this, &BoonTray::OnChanged);
        boons->OnPicked.Add(this, &BoonTray::OnPicked);
    }
    holds.clear();
    dirty = true;
}

// --- What the slots show ---

void BoonTray::Refresh() {
    if (!EnsureBuilt()) return;
    dirty = false;
    filled = 0;
    int shown = 0;
    if (boons) {
        for (const IdLevelEntry& boon : boons->PickOrder()) {
            if (boon.level < 1) continue;
            if (filled == SlotCount) break;
            const int count = boon.level - HeldCount(boon.id);
            Fill(slots[std::size_t(filled++)], boon.id, count);
            shown += std::max(0, count);
        }
    }
    for (std::size_t i = std::size_t(filled); i < slots.size(); ++i) Fill(slots[i], {}, 0);
    if (filled > 0 && RelicSystem::Instance && !RelicSystem::Instance->SeenTip(SeenKey)) RelicSystem::Instance->MarkTip(SeenKey);
    total->SetEnabled(shown > 0);
    if (shown > 0) total->SetText(Loc::F("boon.tray.count", shown));
}

// A slot whose stacks all wait stays empty and keeps its place.
void BoonTray::Fill(Slot& slot, std::string_view id, int count) {
    if (slot.id != id) {
        slot.id = id;
        if (!id.empty()) slot.view->Show(boons->Def(id));
        slot.badge->SetAnchor(slot.view->HasCorner() ? TextAnchor::UpperRight : TextAnchor::LowerRight);
    }
    slot.count = std::max(0, count);
    Node& node = slot.view->GetNode();
    node.SetActive(slot.count > 0);
    if (slot.count == 0) {
        slot.punchAt = Time::LongAgo;
        node.SetLocalScale(1.f);
    }
    slot.badge->SetEnabled(slot.count > 1);
    if (slot.count > 1) slot.badge->SetText(fmt::format("×{}", slot.count));
}

BoonTray::Slot* BoonTray::Find(std::string_view id) {
    const auto found = std::ranges::find(slots, id, &Slot::id);
    return id.empty() || found == slots.end() ? nullptr : &*found;
}

int BoonTray::ShownCount(std::string_view id) const {
    const Slot* slot = const_cast<BoonTray*>(this)->Find(id);
    return slot ? slot->count : 0;
}

bool BoonTray::ContainsScreen(Vec2 point) const { return strip && ContainsScreenPoint(GetNode(), point); }

std::optional<Rect> BoonTray::SlotOnScreen(std::string_view id) {
    BindBoons();
    if (dirty) Refresh();
    const Slot* slot = Find(id);
    if (!slot || !strip || !GetNode().Active()) return {};
    // Where it rests: a punch doesn't move it.
    const Rect local = Rect::Around(GetNode().LocalRect().Min() + CentreOf(std::size_t(slot - slots.data())), {SlotSize, SlotSize});
    const Vec2 low = GetNode().ToWorld(local.Min()), high = GetNode().ToWorld(local.Max());
    return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// --- Stacks that wait for their cards ---

BoonTray::Hold* BoonTray::FindHold(std::string_view id, bool picked, bool flying) {
    const auto found = std::ranges::find_if(holds, [&](const Hold& hold) { return hold.id == id && hold.picked == picked && hold.flying == flying; });
    return found == holds.end() ? nullptr : &*found;
}

int BoonTray::HeldCount(std::string_view id) const {
    return int(std::ranges::count_if(holds, [&](const Hold& hold) { return hold.picked && hold.id == id; }));
}

void BoonTray::OnPicked(const BoonDef& def) {
    if (Hold* flight = FindHold(def.id, false, true)) flight->picked = true;
    else holds.push_back({def.id, true, false});
    Refresh();
}

void BoonTray::BeginArrival(std::string_view id) {
    if (id.empty()) return;
    BindBoons();
    if (Hold* pick = FindHold(id, true, false)) {
        pick->flying = true;
        pick->age = 0;
    } else {
        holds.push_back({std::string(id), false, true});
    }
    Refresh();
}

void BoonTray::CompleteArrival(std::string_view id, bool silent) {
    if (id.empty()) return;
    const bool quiet = Quiet();
    BindBoons();
    if (Hold* hold = FindHold(id, true, true)) DropHold(hold);
    else if (Hold* early = FindHold(id, false, true)) DropHold(early);
    Refresh();
    if (!quiet) Arrive(id, !silent);
}

void BoonTray::OnChanged() {
    for (std::size_t i = holds.size(); i-- > 0;)
        if (holds[i].picked && boons->Stacks(holds[i].id) < HeldCount(holds[i].id)) holds.erase(holds.begin() + std::ptrdiff_t(i));
    Refresh();
}

void BoonTray::TickHolds() {
    const bool covered = BoonTip::IsCovered();
    const float dt = Time::RealStep(0.1f);
    for (std::size_t i = holds.size(); i-- > 0;) {
        Hold& hold = holds[i];
        if (hold.flying && covered) continue;
        hold.age += dt;
        const float patience = !hold.flying ? PickGrace : hold.picked ? FlightTimeout : OrphanTimeout;
        if (hold.age < patience) continue;
        const Hold over = hold;
        holds.erase(holds.begin() + std::ptrdiff_t(i));
        dirty = true;
        if (over.flying) continue;
        Refresh();
        if (!Quiet()) Arrive(over.id, true);
    }
}

bool BoonTray::Quiet() const {
    return resetFrame == Time::Frame() || boons != BoonSystem::Instance || Moment::Is(Moment::TestRoom)
        || AscensionCeremony::Active()
        || (AscensionSystem::Instance && AscensionSystem::Instance->AwaitingReentry());
}

void BoonTray::OnRunReset() {
    resetFrame = Time::Frame();
    holds.clear();
    shards.Clear();
    for (Slot& slot : slots) slot.punchAt = Time::LongAgo;
    Refresh();
}

// A card has landed.
void BoonTray::Arrive(std::string_view id, bool sound) {
    Slot* slot = Find(id);
    if (!slot || slot->count < 1) return;
    const BoonDef* def = boons ? boons->Def(id) : nullptr;
    const BoonRarity rarity = def ? def->rarity : BoonRarity::Common;
    slot->punchAt = Time::Real();
    punching = true;
    shards.Burst(CentreOf(std::size_t(slot - slots.data())), BoonSystem::RarityColor(rarity));
    if (sound && AudioPool::Instance) AudioPool::Instance->PlayBoonLand(BoonSystem::RarityTier(rarity));
}

void BoonTray::UpdatePunches() {
    punching = false;
    for (Slot& slot : slots) {
        const float u = float((Time::Real() - slot.punchAt) / PunchSeconds);
        const bool running = slot.punchAt >= 0 && u < 1;
        punching |= running;
        slot.view->GetNode().SetLocalScale(running && !UiMotion::Reduced() ? 1 + PunchAmount * (1 - u) * (1 - u) : 1);
    }
}

void BoonTray::LateUpdate() {
    if (!EnsureBuilt()) return;
    BindBoons();
    if (Moment::Is(Moment::TestRoom) != testRoomWasOpen) {
        testRoomWasOpen = !testRoomWasOpen;
        holds.clear();
        dirty = true;
    }
    if (!holds.empty()) TickHolds();
    if (dirty) Refresh();
    title->SetEnabled(filled > 0 || (RelicSystem::Instance && RelicSystem::Instance->SeenTip(SeenKey)));
    if (punching) UpdatePunches();
    shards.Update();
    UpdateTip();
}

void BoonTray::UpdateTip() {
    if (!tipId.empty() && !BoonTip::IsShowing(true)) tipId.clear();
    const auto hovered = std::ranges::find_if(slots, [](const Slot& slot) { return slot.count > 0 && slot.view->Hovered(); });
    const std::string_view id = hovered == slots.end() ? std::string_view() : hovered->id;
    if (id == tipId) return;
    tipId = id;
    if (!id.empty() && boons) BoonTip::Show(boons->Def(id), true);
    else BoonTip::Hide(true);
}

void BoonTray::Disabled() {
    if (!tipId.empty()) BoonTip::Hide(true);
    tipId.clear();
}

} // namespace Marrowvane
