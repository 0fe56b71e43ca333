/*
 * Shows one boon in full in a panel over the list it was opened from. Build must run once before
 * Open, which fills the lines and then places the panel, as the size depends on the wrapped text.
 * After that Refresh renews the live line about once a second and places the panel again if the
 * line changed. A null def means closed, and Refresh and Place then do nothing.
 */
#include "boons/BoonDetails.h"

#include "engine/canvas/Layout.h"
#include "boons/BoonTip.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "progression/BoonSystem.h"
#include "text/Glossary.h"

namespace Marrowvane {

namespace {
constexpr float WidestPanel = 600, PadX = 18, PadTop = 21, PadBottom = 15, HeadGap = 9, LeastHead = 60, LineGap = 6;
constexpr double PollSeconds = 1;
constexpr Color Cream{1, 0.93f, 0.8f};
} // namespace

void BoonDetails::Build(Node* canvas) {
    panel.Build(canvas, "Detail", [this] { Close(); });
    name = UiKit::MakeText(panel.node, {}, UiFonts::Read(TextRole::Heading), TextAnchor::UpperLeft, Color::White());
    name->SetWrap(true);

    auto* column = panel.content->Add<LinearLayout>();
    column->spacing = LineGap;
    column->expandWidth = true;
    panel.content->Add<FitToContent>()->height = true;
    const auto line = [&](TextRole role, Color ink) {
        Label* label = UiKit::MakeText(panel.content, {}, UiFonts::Read(role), TextAnchor::UpperLeft, ink);
        label->SetWrap(true);
        label->SetColorTags(true);
        return label;
    };
    rarity = line(UiFonts::Fine(), Color::White());
    effect = line(TextRole::Small, UiKit::EffectInk);
    live = line(TextRole::Small, BoonTip::LiveInk);
    description = line(TextRole::Small, Cream);
    detail = line(TextRole::Small, BoonTip::DetailInk);
    terms = line(TextRole::Small, BoonTip::DetailInk);
}

void BoonDetails::Open(const BoonDef& boon, const Node& below) {
    // Only addresses are kept, so the boon and the list must outlive the open panel.
    def = &boon;
    list = &below;
    panel.Open();
    Fill();
    Place();
}

void BoonDetails::Close() {
    def = nullptr;
    // The check lets Close run before Build.
    if (panel.node) panel.node->SetActive(false);
}

void BoonDetails::Fill() {
    const int stacks = BoonSystem::Instance->Stacks(def->id);
    const Color ink = BoonSystem::RarityColor(def->rarity);
    const std::string line = BoonSystem::EffectLine(def);
    name->SetText(stacks > 1 ? fmt::format("{} ×{}", def->Name(), stacks) : def->Name());
    name->SetColor(ink);
    rarity->SetColor(ink);
    UiKit::SetLine(rarity, BoonSystem::RarityName(def->rarity));
    UiKit::SetLine(effect, line);
    // A description that merely repeats the effect line is left empty. They are compared before
    // Glossary adds its marks.
    UiKit::SetLine(description, def->Desc() == line ? std::string() : Glossary::Mark(def->Desc()));
    UiKit::SetLine(detail, Glossary::Mark(def->Detail()));
    UiKit::SetLine(terms, BoonTip::Terms(*def));
    ShowLive();
}

bool BoonDetails::ShowLive() {
    // Fill comes through here too, so the first poll is due a full second after opening.
    pollAt = Time::Real() + PollSeconds;
    return UiKit::SetLine(live, BoonTip::LiveText(*def));
}

void BoonDetails::Refresh() {
    if (def && Time::Real() >= pollAt && ShowLive()) Place();
}

// Over the middle of the list, as far as the field allows.
void BoonDetails::Place() {
    if (!def) return;
    const BoonPanel::Room room = BoonPanel::FreeField();
    const float width = UiMotion::SnapDown(std::min(room.Width(), WidestPanel)), nameWidth = width - 2 * PadX - BoonPanel::CloseWidth - 12;
    // A name 30 high needs 51 with its padding, so the least head of 60 holds and head is 69. A
    // name 54 high gives 75 + 9 = 84.
    const float nameHeight = UiMotion::SnapUp(name->PreferredHeight(nameWidth)), head = std::max(LeastHead, nameHeight + PadTop) + HeadGap;
    UiKit::Hang(name->GetNode(), {0, 1}, {PadX, -PadTop}, {nameWidth, nameHeight});

    // The width must be set before the layout runs, because the lines wrap to it and the height
    // read below follows from that.
    panel.view->SetSizeDelta({width - 2 * PadX, panel.view->SizeDelta().y});
    Layout::Now(panel.content);
    // In a field too narrow for panel and gaps, most would fall below least. The max keeps Clamp's
    // range in order, and the panel then stands at the left gap.
    const float least = room.left + BoonPanel::Gap, most = std::max(least, room.right - BoonPanel::Gap - width);
    const float middle = list->AnchoredPosition().x + list->Size().x / 2;
    panel.Fit(room, Clamp(middle - width / 2, least, most), width, PadX, head, UiMotion::SnapUp(panel.content->Size().y), PadBottom);
}

} // namespace Marrowvane
