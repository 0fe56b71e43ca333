/*
 * Fills the column beside the collection with either one relic or a summary of what all relics
 * give together. Create makes the parts once, and Refresh then chooses the mode: SetMode hides
 * whatever isn't certain to be needed, and the Show methods turn on, fill and place the rest. They
 * work from top to bottom, each handing on the height at which the next may start. Texts too long
 * for the column are laid out again in smaller letters.
 */
#include "relics/RelicDetail.h"

#include "kit/UiMotion.h"
#include "progression/RelicSystem.h"
#include "relics/RelicCard.h"
#include "relics/RelicIcons.h"
#include "relics/RelicPlaces.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {
namespace {

constexpr Color Wood{0.165f, 0.133f, 0.157f}, Ground{0.09f, 0.071f, 0.102f}, Groove{0.059f, 0.043f, 0.051f}, ShelfShade{0.051f, 0.039f, 0.047f};
constexpr Color EmptyCase{0.114f, 0.094f, 0.106f}, EffectInk{0.957f, 0.925f, 0.863f}, BandInk{0.12f, 0.08f, 0.05f}, FlavorInk{0.6f, 0.56f, 0.5f};
constexpr Color SummaryInk{0.95f, 0.88f, 0.72f}, SummaryTitle{1, 0.9f, 0.7f}, FullFill{0.79f, 0.6f, 0.18f}, FullShine{1, 0.88f, 0.54f}, FullInk{1, 0.82f, 0.3f};

// Units of the page, with y growing downwards. The numbers depend on each other: the texts keep 24
// from both edges (850 + 24 = 874, 366 - 48 = 318), Middle is 850 + 183, and Floor is the frame's
// lower edge less its border, 93 + 757 - 3. Names start 18 below the case, which ends at 96 + 177
// = 273. Whoever moves one has to move the others.
constexpr float Left = 850, Top = 93, Width = 366, Height = 757, CaseHeight = 177;
constexpr float TextLeft = 874, TextWidth = 318, Middle = 1033, NameTop = 291;
constexpr float BarWidth = 306, BarInset = 6, BarRun = BarWidth - 2 * BarInset;
constexpr float BandHeight = 48, Floor = 847, HintHeight = 66, HintGap = 12, SummaryTop = 129;

// The letters of a relic's texts, from those that read best to those that leave room for the longest ones.
struct Sizes { TextRole name, effect, notes; };
// ShowRelic tries these in order, so each row should need no more room than the one before.
constexpr Sizes SizeSteps[] = {{TextRole::Heading, TextRole::Body, TextRole::Small}, {TextRole::Label, TextRole::Body, TextRole::Small}, {TextRole::Label, TextRole::Small, TextRole::Small},
                               {TextRole::Label, TextRole::Small, TextRole::Caption}, {TextRole::Small, TextRole::Caption, TextRole::Caption}};

// Gives a text its height in whole texels, and answers it.
float Fit(Label* label, float x, float y, float width, float least, float extra = 0) {
    RelicPlaces::Put(label, x, y, width, least);
    // The extra is added to the measured text, not to the least height. With a least height of 45
    // and an extra of 9, a text of 30 gets 45 and one of 60 gets 69.
    const float height = std::max(least, UiMotion::SnapUp(label->PreferredHeight(width)) + extra);
    RelicPlaces::Put(label, x, y, width, height);
    return height;
}

} // namespace

// --- Building: later parts lie above earlier ones ---

RelicDetail* RelicDetail::Create(Node* page) {
    // The node covers the whole page, so the parts below can be placed in the page's own units.
    Node* node = RelicPlaces::Area(page, "Detail", 0, 0, RelicPlaces::PanelSize.x, RelicPlaces::PanelSize.y);
    auto* detail = node->Add<RelicDetail>();
    // Has to be set before the Build methods, which hang their parts on it.
    detail->root = node;
    RelicPlaces::Put(UiKit::MakePlate(node, "Frame", RelicChip::EdgeSprite(), Wood), Left, Top, Width, Height);
    RelicPlaces::Block(node, Ground, Left + 3, Top + 3, Width - 6, Height - 6);
    detail->BuildCase();
    detail->title = RelicPlaces::WrapText(node, TextRole::Heading, RelicPlaces::RelicInk);
    detail->BuildBand();
    detail->effect = RelicPlaces::WrapText(node, TextRole::Body, EffectInk);
    detail->each = RelicPlaces::WrapText(node, UiFonts::Fine(), RelicPlaces::DimText);
    detail->note = RelicPlaces::WrapText(node, TextRole::Small, RelicPlaces::DimText);
    detail->BuildBar();
    // The rule's height on the page is still open, like that of the texts above; ShowFlavor places
    // it.
    detail->rule = RelicPlaces::Block(node, Wood, TextLeft, 0, TextWidth, 3);
    detail->flavor = RelicPlaces::WrapText(node, TextRole::Small, FlavorInk);
    detail->summary = RelicPlaces::WrapText(node, TextRole::Small, SummaryInk);
    detail->hint = RelicPlaces::WrapText(node, UiFonts::Fine(), RelicPlaces::DimText);
    detail->hint->SetAnchor(TextAnchor::MiddleCenter);
    RelicPlaces::Put(detail->hint, 862, Floor - 9 - HintHeight, 342, HintHeight);
    return detail;
}

void RelicDetail::BuildCase() {
    // Inside the frame's border of 3. The colours here are placeholders, as ShowCase sets those of
    // the case, the grain and the shelf for each relic.
    const float x = Left + 3, y = Top + 3, width = Width - 6;
    showcase = RelicPlaces::Block(root, Color::Black(), x, y, width, CaseHeight);
    for (std::size_t i = 0; i < grain.size(); ++i) grain[i] = RelicPlaces::Block(root, Color::Black(), x, y + 6 + 12 * float(i), width, 3);
    shelf = RelicPlaces::Block(root, Color::White(), x, y + CaseHeight - 3, width, 3);
    // A child of the shelf, so it is shown and hidden with it and needs no place in SetMode.
    RelicPlaces::Block(&shelf->GetNode(), ShelfShade, 0, 3, width, 6);
    shadow = RelicPlaces::Block(root, Color::Black().WithAlpha(0.35f), 979, y + CaseHeight - 9, 108, 6);
    card = RelicCard::Create(root, "DetailCard", 42, 3);
    // The card is only a picture here and mustn't catch presses.
    card->Get<Image>()->takesPointers = false;
    RelicPlaces::Put(card, 969, 114, 126, 126);
}

void RelicDetail::BuildBand() {
    band.edge = UiKit::MakePlate(root, "Band", RelicChip::EdgeSprite(), Color::White());
    band.root = &band.edge->GetNode();
    band.fill = UiKit::MakeImage(band.root, "Fill", nullptr, Color::White());
    // Fill, shine and label are tied to the edges of the band, so ShowName only has to place the
    // band itself when its width changes.
    band.fill->GetNode().Stretch(3, 3, 3, 3);
    band.shine = UiKit::MakeImage(band.root, "Shine", nullptr, Color::White());
    band.shine->GetNode().SetAnchors({0, 1}, {1, 1});
    band.shine->GetNode().SetOffsetMin({6, -6});
    band.shine->GetNode().SetOffsetMax({-6, -3});
    band.label = UiKit::MakeText(band.root, "", TextRole::Label, TextAnchor::MiddleCenter, BandInk);
    band.label->GetNode().Stretch(0, -UiMotion::Texel, 0, UiMotion::Texel);  // its capitals in the middle
}

void RelicDetail::BuildBar() {
    Image* edge = UiKit::MakePlate(root, "StackBar", RelicChip::EdgeSprite(), Wood);
    bar.root = &edge->GetNode();
    UiKit::MakeImage(bar.root, "Groove", nullptr, Groove)->GetNode().Stretch(3, 3, 3, 3);
    // Fill and shine start without width; ShowBar gives them their length.
    bar.fill = RelicPlaces::Block(bar.root, Color::White(), BarInset, BarInset, 0, 12);
    bar.shine = RelicPlaces::Block(bar.root, Color::White(), BarInset, BarInset, 0, 3);
    // Made after the fill and in the groove's colour, so over the fill they look like gaps between
    // the copies.
    for (auto& tick : bar.ticks) tick = RelicPlaces::Block(bar.root, Groove, BarInset, BarInset, 3, 12);
    bar.label = UiKit::MakeText(bar.root, "", UiFonts::Fine(), TextAnchor::UpperCenter, RelicPlaces::DimText);
    RelicPlaces::Put(bar.label, 0, 24 + 6, BarWidth, 30);
}

// --- Showing ---

void RelicDetail::Refresh(const RelicSystem& relics, int selected) {
    // Any index outside the catalog, such as -1 for no choice, leads to the summary. This also
    // keeps ShowRelic from reading past the definitions.
    const bool relic = selected >= 0 && selected < int(relics.Defs().size());
    SetMode(relic);
    if (relic) ShowRelic(relics, selected);
    else ShowSummary(relics);
}

// The title belongs to both modes and is left alone. Effect, notes, rule, flavour and bar are
// always hidden, because not every relic has them; otherwise those of the relic shown before would
// remain. The Show methods turn on what they use.
void RelicDetail::SetMode(bool relic) {
    const auto show = [](bool shown, auto... parts) { (parts->GetNode().SetActive(shown), ...); };
    show(relic, showcase, shelf, shadow, card, band.edge, grain[0], grain[1], grain[2]);
    show(!relic, summary, hint);
    show(false, effect, each, note, rule, flavor);
    bar.root->SetActive(false);
}

void RelicDetail::ShowSummary(const RelicSystem& relics) {
    if (relics.Defs().empty()) {
        title->SetText(Loc::T("relic.error.empty_catalog"));
        summary->SetText("");
        hint->SetText("");
    } else {
        title->SetText(Loc::T("relic.summary.title"));
        hint->SetText(Loc::T("relic.summary.hint"));
    }
    title->SetColor(SummaryTitle);
    UiFonts::Apply(title, TextRole::Heading);
    const float height = Fit(title, TextLeft, 117, TextWidth, 48);
    // The title starts at 117, so this is 12 below its end: with the least height of 48 the list
    // starts at 177. It runs to 12 above the hint, at 760, and so has 583 units.
    const float top = height + SummaryTop;
    RelicPlaces::Put(summary, 862, top, 342, Floor - 9 - HintHeight - HintGap - top);
    // Only after the summary has its place, since ListPowers compares the text with the size of
    // that node.
    if (!relics.Defs().empty()) ListPowers(relics);
}

// As large and as many lines as there is room for.
void RelicDetail::ListPowers(const RelicSystem& relics) {
    // First tries Small letters with as many lines as are allowed, then the fine ones, and only
    // then takes away line after line until the text fits or one is left.
    int lines = MostSummaryLines;
    const std::string all = Summary(relics, lines);
    summary->SetText(all.empty() ? Loc::T("relic.summary.none") : all);
    summary->SetColor(all.empty() ? RelicPlaces::DimText : SummaryInk);
    const auto fits = [this] { return summary->PreferredHeight() <= summary->GetNode().Size().y; };
    UiFonts::Apply(summary, TextRole::Small);
    if (!fits()) UiFonts::Apply(summary, UiFonts::Fine());
    while (!fits() && lines > 1) summary->SetText(Summary(relics, --lines));
}

// The limit counts powers only. Those beyond it are counted and named in one further line, so ten
// powers with a limit of 7 give seven lines and one that stands for the other 3.
std::string RelicDetail::Summary(const RelicSystem& relics, int most) {
    std::string text;
    int lines = 0, hidden = 0;
    const auto add = [&](const std::string& line) {
        if (lines == most) {
            ++hidden;
            return;
        }
        text += (lines++ ? "\n" : "") + line;
    };
    const auto addLayer = [&](const char* key, double factor) {
        // A factor of 1 changes nothing and is left out; the tolerance catches rounding.
        if (std::abs(factor - 1) > 1e-6) add(Loc::F(key, Text::Number(factor, "0.00")));
    };
    addLayer("relic.summary.gold", RelicSystem::GoldLayer);
    addLayer("relic.summary.damage", RelicSystem::DamageLayer);
    for (int i = 0; i < RelicStatCount; ++i) {
        const RelicStat stat = RelicStat(i);
        if (stat == RelicStat::GoldPercent || stat == RelicStat::DamagePercent || stat == RelicStat::EternalPot) continue;  // in the two above
        // The absolute value keeps negative powers in the list and drops only those that are
        // practically zero.
        if (const double value = relics.Stat(stat); std::abs(value) >= 1e-6) add(relics.StatLine(stat, value));
    }
    if (hidden > 0) text += "\n" + Loc::F("relic.summary.more", hidden);
    return text;
}

void RelicDetail::ShowRelic(const RelicSystem& relics, int index) {
    const RelicDef& relic = relics.Defs()[std::size_t(index)];
    const int stacks = relics.Stacks(index);
    ShowCase(relic, stacks > 0);
    // A longer name pushes down everything below it, so each step lays out the whole text again.
    // The first that ends at 838 or higher stays; if none does, the last one remains as it is.
    // Repeating is harmless, because the same relic turns on the same parts in each pass.
    for (const Sizes& sizes : SizeSteps) {
        UiFonts::Apply(title, sizes.name);
        UiFonts::Apply(effect, sizes.effect);
        UiFonts::Apply(each, sizes.notes == TextRole::Small ? UiFonts::Fine() : sizes.notes);
        UiFonts::Apply(flavor, sizes.notes);
        const float y = ShowName(relic, stacks);
        // The text for a relic not yet owned is short, so it is done in the first pass, with the
        // largest letters.
        if (stacks < 1) return ShowUnknown(relic, y);
        if (ShowPowers(relics, relic, stacks, y) <= Floor - 9) return;
    }
}

void RelicDetail::ShowUnknown(const RelicDef& relic, float y) {
    note->GetNode().SetActive(true);
    note->SetText(Loc::F("relic.detail.unknown_no", relic.no));
    RelicPlaces::Put(note, TextLeft, y, TextWidth, 120);
}

void RelicDetail::ShowCase(const RelicDef& relic, bool owned) {
    const Color tint = RelicFrame::Ramp(relic.rarity, 1);
    // An owned relic colours its case: 22 percent of the rarity's tint on the ground, and 27
    // percent for the grain, which therefore stands out only faintly. One that isn't owned gets a
    // plain case, no grain and a silhouette.
    showcase->SetColor(owned ? Lerp(Ground, tint, 0.22f) : EmptyCase);
    for (const auto& line : grain) {
        line->GetNode().SetActive(owned);
        line->SetColor(Lerp(Ground, tint, 0.27f));
    }
    shelf->SetColor(owned ? RelicFrame::Ramp(relic.rarity, 2) : RelicFrame::Off(2));
    card->Show(relic.rarity, owned, owned ? RelicIcons::Get(&relic) : RelicIcons::Silhouette(&relic), 5);
    // The band below tells the number of copies, so the card goes without it.
    card->SetStack(0, false);
    card->SetUnseen(false);
}

float RelicDetail::ShowName(const RelicDef& relic, int stacks) {
    // Without a copy the name stays hidden, but the band still shows the rarity and its colours.
    title->SetText(stacks > 0 ? relic.Name() : "???");
    title->SetColor(RelicPlaces::RelicInk);
    const float height = Fit(title, TextLeft, NameTop, TextWidth, 45, 9);

    const std::string rarity = RelicSystem::RarityName(relic.rarity);
    band.label->SetText(stacks > 0 ? Loc::F("relic.detail.band_count", rarity, stacks) : rarity);
    // The band is as wide as its text plus 24 on each side, centred on Middle: a text of 150 gives
    // a band of 198 that starts near 934.
    const float width = UiMotion::SnapUp(band.label->PreferredWidth() + 48);
    RelicPlaces::Put(*band.root, RelicPlaces::Texels(Middle - width / 2), NameTop + height, width, BandHeight);
    band.edge->SetColor(RelicFrame::Ramp(relic.rarity, 0));
    band.fill->SetColor(RelicFrame::Ramp(relic.rarity, 2));
    band.shine->SetColor(RelicFrame::Ramp(relic.rarity, 3));
    // Where the effect may begin, 15 below the band. With a name of the least height this is 291 +
    // 45 + 48 + 15 = 399.
    return NameTop + height + BandHeight + 15;
}

float RelicDetail::ShowPowers(const RelicSystem& relics, const RelicDef& relic, int stacks, float y) {
    effect->GetNode().SetActive(true);
    effect->SetText(relics.ShortEffectText(&relic, stacks));
    // The 200 are only a frame for the text; what follows is placed by the measured height.
    RelicPlaces::Put(effect, TextLeft, y, TextWidth, 200);
    y += UiMotion::SnapUp(effect->PreferredHeight(TextWidth));

    const int counted = relic.Counted(stacks);
    // The share of a single copy is told only from two counted copies on, and only for relics that
    // have such a value.
    if (const std::string value = relics.PerStackValue(&relic); counted >= 2 && !value.empty()) {
        each->GetNode().SetActive(true);
        each->SetText(Loc::F("relic.detail.per", value, counted));
        y += 3 + Fit(each, TextLeft, y + 3, TextWidth, 30);
    }
    y += 12;
    if (relic.cap > 0) {
        ShowBar(relic, counted, relic.IsFullAt(stacks), y);
        // The bar with its label is 60 high (24, a gap of 6 and 30), and 12 stay free below.
        y += 72;
    }
    // Without a flavour text the rule stays hidden too. The result is the lower end that ShowRelic
    // compares with the floor.
    return relic.Flavor().empty() ? y : ShowFlavor(relic.Flavor(), y);
}

void RelicDetail::ShowBar(const RelicDef& relic, int counted, bool full, float y) {
    bar.root->SetActive(true);
    RelicPlaces::Put(*bar.root, TextLeft + BarInset, y, BarWidth, 24);
    // Length of the fill for a number of copies. At a cap of 10 each copy takes 29.4 of the 294
    // units, so 3 copies give 88.2 before it is brought to whole texels. It divides by the cap, so
    // the bar may only be shown for relics with a cap above zero, as ShowPowers makes sure.
    const auto run = [&](int copies) { return RelicPlaces::Texels(float(copies) * BarRun / float(relic.cap)); };
    RelicPlaces::Put(bar.fill, BarInset, BarInset, run(counted), 12);
    RelicPlaces::Put(bar.shine, BarInset, BarInset, run(counted), 3);
    bar.fill->SetColor(full ? FullFill : Color(RelicFrame::Ramp(relic.rarity, 2)));
    bar.shine->SetColor(full ? FullShine : Color(RelicFrame::Ramp(relic.rarity, 3)));
    for (int i = 0; i < Bar::MostTicks; ++i) {
        const auto& tick = bar.ticks[std::size_t(i)];
        // Ticks stand between copies, not at the ends: a cap of 5 shows ticks 1 to 4. A cap beyond
        // MostTicks shows none. The others are switched off each time, as the relic before may
        // have used them.
        const bool shown = i > 0 && i < relic.cap && relic.cap <= Bar::MostTicks;
        tick->GetNode().SetActive(shown);
        if (shown) RelicPlaces::Put(tick, BarInset + run(i), BarInset, 3, 12);
    }
    bar.label->SetText(full ? Loc::T("relic.card.max") : fmt::format("{}/{}", counted, relic.cap));
    bar.label->SetColor(full ? FullInk : RelicPlaces::DimText);
}

float RelicDetail::ShowFlavor(const std::string& text, float y) {
    rule->GetNode().SetActive(true);
    RelicPlaces::Put(rule, TextLeft, y, TextWidth, 3);
    flavor->GetNode().SetActive(true);
    flavor->SetText(Loc::F("relic.detail.flavor", text));
    // The text starts 18 below the rule's top, and its end is the end of the whole detail.
    return y + 18 + Fit(flavor, TextLeft, y + 18, TextWidth, 30);
}

} // namespace Marrowvane
