/*
 * Fills and fits a window that splits a run's damage or gold into three columns: shares by source,
 * shares by cutlery tier, and the base and factors behind one landing of the selected tier. Open,
 * ShowTab and ShowPastRuns lead to Refresh, which fills either these columns or the text of the
 * play log. FillCutlery has to run before FillChain, because it settles `selected`, the tier that
 * FillChain explains. The fills cut their words to `widths`, so those must be set before the first
 * Refresh. Rows are reused from fill to fill, so a fill also hides the rows it doesn't need and
 * resets the size of their letters.
 */
#include "settings/RecordWindow.h"

#include "engine/core/Text.h"
#include "bonus/HotTime.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiSfx.h"
#include "landing/LandingResolver.h"
#include "persistence/PlayLog.h"
#include "progression/BoonSystem.h"
#include "progression/RelicSystem.h"
#include "progression/SkillTreeSystem.h"
#include "progression/VoidPerks.h"
#include "run/Contribution.h"
#include "run/UpgradeSystem.h"
#include "settings/WindowParts.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"
#include "title/transition/TiledSceneTransition.h"

namespace Marrowvane {
namespace {

// What the display beside the field shows too has the same colour here.
struct SourceLook {
    RunRecord::Source source;
    const char* name;
    Color color;
    // When this key is set, FillSources asks Contribution for the colour and ignores `color`,
    // which is why such rows leave `color` empty.
    std::string_view shownAs{};
};
constexpr Color VoidColor{0.68f, 0.58f, 0.95f};
using By = RunRecord::Source;
// FillSources uses a source's number as the index into this table, so a new source needs its row
// at the same position as in the enum.
constexpr SourceLook Sources[] = {
    {By::Hand, "data.branch.hand", {0.98f, 0.92f, 0.8f}},
    {By::Auto, "data.term.auto_launch.term", {0.96f, 0.62f, 0.3f}},
    {By::Minion, "data.term.minion.term", {0.5f, 0.85f, 0.45f}},
    {By::Chain, "record.source.chain", {0.4f, 0.8f, 0.85f}},
    {By::Shards, "data.term.shards.term", {}, Contribution::Shards},
    {By::Zap, "data.term.zap.term", {}, Contribution::Zap},
    {By::Mine, "data.term.mine.term", {}, Contribution::Mine},
    {By::Flip, "data.term.flip_sword.term", {}, Contribution::Flip},
    {By::CrepeSlam, "data.effect.CrepeSlamPower", {0.95f, 0.82f, 0.66f}},
    {By::VoidFork, "void.node.fork.name", VoidColor},
    {By::VoidHand, "void.node.grab.name", VoidColor},
    {By::GoldBurst, "data.term.gold_burst.term", {1, 0.82f, 0.3f}},
    {By::Garden, "data.term.garden.term", {}, Contribution::Garden},
    {By::Crepe, "data.term.crepe_dimension.term", {}, Contribution::Crepe},
    {By::Kill, "data.term.kill_gold.term", {}, Contribution::Kill},
};
static_assert(Enum::InOrder(Sources, &SourceLook::source), "a source of damage without its row, or in another's place");

// Indexed by Factor. The first name is empty because FillChain writes that row with the selected
// tier's own name and a percent sign; WidthsNeeded skips it.
constexpr const char* FactorNames[RecordWindow::FactorCount] = {
    "", "record.layer.all_pct", "record.layer.shop", "record.layer.nodes", "data.term.final_multiplier.term", "data.term.honey_time.term",
    "record.layer.relic", "data.term.boon.term", "data.term.transcendence.term"};

constexpr float AroundValue = 24, ShortestBar = 36;

const CutleryTable* Table() { return UpgradeSystem::Instance ? UpgradeSystem::Instance->Table() : nullptr; }

// Factors are products of doubles, so one that should be neutral may miss 1 by a rounding error.
// Anything closer than a millionth counts as 1 and gets no row.
bool IsOne(double factor) { return std::abs(factor - 1) < 1e-6; }

std::string ChainHeading(const std::string& tier) { return Loc::T("record.chain") + " · " + tier; }

// The most dangerous tier that the player owns, or else the first.
const CutleryDef* TopOwned() {
    const CutleryTable* table = Table();
    if (!table) return nullptr;
    // The search runs from the end of the table and stops before index 0, so the first tier is
    // returned without asking whether it is owned.
    for (int i = table->Count() - 1; i > 0; --i)
        if (UpgradeSystem::Instance->GetCountLevel(table->Get(i)) >= 1) return table->Get(i);
    return table->Get(0);
}

} // namespace

// --- Open ---

RecordWindow* RecordWindow::Open(Canvas* canvas, std::function<void()> onClosed) {
    if (!canvas) return nullptr;
    RecordWindow* window = Bring(canvas, "Record Window", std::move(onClosed));
    window->Build();
    window->FitWidth();
    // With no tier selected, the Refresh below lets FillCutlery choose one anew. `tab` is left as
    // it is.
    window->selected = nullptr;
    window->pastShown = false;
    window->Refresh();
    // Puts the columns back at the top and keeps their horizontal place.
    window->columns->SetAnchoredPosition({window->columns->AnchoredPosition().x, 0});
    UiSfx::WindowOpen();
    return window;
}

void RecordWindow::ShowTab(Kind kind) {
    const bool same = std::exchange(tab, kind) == kind;
    // The exchange stands first so that `pastShown` is cleared even when the tab changes too.
    // Choosing the tab that is already shown does nothing, unless the past runs were covering it.
    if (std::exchange(pastShown, false) || !same) Refresh();
}

void RecordWindow::ShowPastRuns() {
    if (!std::exchange(pastShown, true)) Refresh();
}

void RecordWindow::Update() {
    // During a scene transition the key is neither taken nor acted on. Otherwise it is taken
    // before closing, which marks this press as used.
    if (!BackKey::Pressed() || TiledSceneTransition::IsRunning()) return;
    BackKey::Take();
    Close();
}

void RecordWindow::LateUpdate() {
    WindowParts::RestOnTexels(scroll);
    WindowParts::RestOnTexels(pastScroll);
}

// --- What it shows ---

void RecordWindow::Refresh() {
    const bool gold = tab == Kind::Gold;
    // The first two plates follow the numbers of Kind, and index 2 is the tab of the past runs.
    // While those are shown, `tab` still remembers the last kind, but its plate is painted
    // neutral.
    for (std::size_t i = 0; i < tabPlates.size(); ++i)
        UiKit::PaintButton(tabPlates[i], i == (pastShown ? 2 : std::size_t(tab)) ? UiKit::ButtonKind::Primary : UiKit::ButtonKind::Neutral);
    (viewport ? viewport : columns)->SetActive(!pastShown);
    past->SetActive(pastShown);
    // The columns keep their old content here. That does no harm, since ShowTab refreshes whenever
    // it leaves the past runs.
    if (pastShown) return FillPastRuns();
    // A record that isn't whole picks another text, for example "record.caption_gold_since" in
    // place of "record.caption_gold".
    const std::string since = RunRecord::Whole() ? "" : "_since";
    UiKit::SetLine(caption, Loc::F((gold ? "record.caption_gold" : "record.caption") + since, NumberFormat::Short(RunRecord::TotalOf(tab))));
    total.label->SetText(Loc::T(gold ? "record.per_landing_gold" : "record.per_landing"));
    FillSources();
    FillCutlery();
    FillChain();
    PinHeight();
}

// Written before it is shown, so that the file says the same.
void RecordWindow::FillPastRuns() {
    constexpr int Runs = 12;
    PlayLog* log = PlayLog::Instance;
    if (log) log->Save();
    UiKit::SetLine(caption, "");
    pastText->SetText(log ? log->Summary(Runs) + "\n\n" + PlayLog::FilePath() : "");
    pastText->GetNode().SetAnchoredPosition({pastText->GetNode().AnchoredPosition().x, 0});
    FitPastRuns();
}

// The largest first; equal ones stay in their order.
static double SortShares(auto& shares) {
    std::stable_sort(shares.begin(), shares.end(), [](const auto& a, const auto& b) { return a.value > b.value; });
    // The sum covers only the shares in the list, so the percentages refer to what the column
    // shows and not to RunRecord::TotalOf. An empty list gives 0, but then no row is painted and
    // nothing is divided by it.
    double sum = 0;
    for (const auto& share : shares) sum += share.value;
    return sum;
}

void RecordWindow::FillSources() {
    std::vector<Share> shares;
    // Sources that gave nothing are left out, so a row's place tells its rank and not its source.
    // The index kept in the share leads back to the source.
    for (int i = 0; i < RunRecord::SourceCount; ++i)
        if (const double value = RunRecord::Of(tab, RunRecord::Source(i)); value > 0) shares.push_back({i, value});
    const double sum = SortShares(shares);
    for (std::size_t i = 0; i < sources.size(); ++i) {
        sources[i].root->SetActive(i < shares.size());
        if (i >= shares.size()) continue;
        const SourceLook& look = Sources[shares[i].index];
        Paint(sources[i], WindowParts::Term(look.name),
              look.shownAs.empty() ? look.color : Contribution::ColorOf(look.shownAs, nullptr), shares[i].value / sum);
    }
    FitNames(sources, widths[SourceColumn]);
}

void RecordWindow::FillCutlery() {
    const CutleryTable* table = Table();
    std::vector<Share> shares;
    // The lower of both counts keeps tiers within the rows that were built. Without a table the
    // list stays empty, and the code below relies on that: it reads the table only for an existing
    // share.
    for (int i = 0; table && i < std::min(table->Count(), int(cutlery.size())); ++i)
        if (const double value = RunRecord::OfTier(tab, table->Get(i)->tier); value > 0) shares.push_back({i, value});
    const double sum = SortShares(shares);
    // Only an empty selection is filled, with the tier of the largest share, or TopOwned when no
    // tier has given anything yet. A tier chosen earlier stays when the tab changes, even if it
    // has no share there.
    if (!selected) selected = shares.empty() ? TopOwned() : table->Get(shares[0].index);
    for (std::size_t i = 0; i < cutlery.size(); ++i) {
        BarRow& row = cutlery[i];
        row.def = i < shares.size() ? table->Get(shares[i].index) : nullptr;
        row.root->SetActive(row.def != nullptr);
        if (!row.def) continue;
        Paint(row, row.def->Name(), Contribution::ColorOf(row.def->id, table), shares[i].value / sum);
        row.plate->SetColor(row.def == selected ? Color{1, 0.93f, 0.78f, 0.12f} : Color{1, 1, 1, 0});
    }
    FitNames(cutlery, widths[TierColumn]);
}

void RecordWindow::Paint(BarRow& row, const std::string& name, Color color, double share) {
    // FitNames may have given this label smaller letters for an earlier name, so the normal size
    // comes back before the new text is measured.
    UiFonts::Apply(row.name, TextRole::Small);
    row.name->SetText(name);
    row.name->SetWrap(false);
    row.fill->SetColor(color);
    // The bar's length is set by its anchors and so follows the track's width: a share of 0.25
    // fills the left quarter.
    row.fill->GetNode().SetAnchors({0, 0}, {Clamp01(float(share)), 1});
    // A share of 0.004 would round to 0%, although only values above zero get a row, so it reads
    // "<1%".
    row.percent->SetText(RoundToInt(share * 100) < 1 ? "<1%" : WindowParts::Percent(share));
}

void RecordWindow::FillChain() {
    headings[ChainColumn]->SetText(ChainHeading(selected ? selected->Name() : ""));
    FitHeadings();

    std::size_t used = 0;
    // Takes the next unused row. Nothing checks the end of `chain`, so it must hold at least ten
    // rows: one for the base and one for each of the nine factors. The value is set before
    // FitLabel, which measures it.
    const auto show = [&](std::string_view name, const std::string& value) {
        TextRow& row = chain[used++];
        row.root->SetActive(true);
        row.label->SetText(name);
        row.value->SetText(value);
        FitLabel(row);
    };
    total.value->SetText("0");
    if (selected) {
        const bool gold = tab == Kind::Gold;
        const Layers layers = LayersOf(tab, selected);
        show(WindowParts::Term(gold ? "data.effect.CutleryGoldFlat" : "data.term.base_power.term"), NumberFormat::Short(layers.base));
        for (std::size_t i = 0; i < FactorCount; ++i)
            if (!IsOne(layers.factors[i])) show(i == OfTier ? selected->Name() + " %" : WindowParts::Term(FactorNames[i]), Times(layers.factors[i]));
        // The total comes from LandingResolver and isn't multiplied up from the rows above. A
        // factor that the resolver applies but LayersOf lacks would therefore change the total
        // without being explained.
        total.value->SetText(NumberFormat::Short(gold ? LandingResolver::SpotlessGold(selected) : LandingResolver::SpotlessDamage(selected)));
    }
    FitLabel(total);
    // Hides what a tier with more factors left behind.
    for (; used < chain.size(); ++used) chain[used].root->SetActive(false);
}

// All in the same letters.
void RecordWindow::FitHeadings() {
    const auto fit = [&] {
        for (std::size_t i = 0; i < ColumnCount; ++i)
            if (headings[i]->PreferredWidth() > widths[i]) return false;
        return true;
    };
    // Tries the sizes in this order and stops at the first in which all three headings fit their
    // columns.
    for (TextRole role : {TextRole::Body, TextRole::Small, TextRole::Caption}) {
        for (Label* heading : headings) UiFonts::Apply(heading, role);
        if (fit()) return;
    }
    // Even the last size was too wide. Only this heading is cut, the one that carries a tier's
    // name.
    UiKit::Ellipsize(headings[ChainColumn], widths[ChainColumn]);
}

// The words leave the number its room.
void RecordWindow::FitLabel(const TextRow& row) const {
    // The value must already have its text, since its width decides how much is left for the
    // words.
    const float room = widths[ChainColumn] - row.value->PreferredWidth() - AroundValue;
    UiFonts::Apply(row.label, TextRole::Small);
    if (row.label->PreferredWidth() > room) UiFonts::Apply(row.label, TextRole::Caption);
    UiKit::Ellipsize(row.label, room);
}

// --- How a landing gets its value ---

RecordWindow::Layers RecordWindow::LayersOf(Kind kind, const CutleryDef* def) {
    Layers layers;
    // The array has no initial values of its own. Filled with ones, it leaves a neutral result for
    // the early return below: base 0, no factor rows.
    layers.factors.fill(1);
    const SkillTreeSystem* tree = SkillTreeSystem::Instance;
    const UpgradeSystem* shop = UpgradeSystem::Instance;
    if (!def || !tree || !shop) return layers;
    const EffectTarget target = def->target;
    // The boon for a single tier counts only if this tier is the one it names. It joins the Boons
    // factor, while `golden` joins Nodes for gold and damage alike.
    const double golden = double(tree->GoldenPowerMultiplier()), single = def == BoonSystem::TopTierDef ? BoonSystem::TopTierMult : 1.0;
    if (kind == Kind::Gold) {
        layers.base = double(AddSat(shop->GoldPerLanding(def), tree->CutleryGoldFlat(target)));
        // The values are assigned by position, so their order must be that of Factor. Percentages
        // become factors first: 25 percent gives 1 + 25 / 100 = 1.25.
        layers.factors = {1 + double(tree->CutleryGoldPercent(target)) / 100, double(tree->GoldGainPercentFactor()), shop->GoldMultiplier(def),
                          double(tree->CutleryGoldMult(target)) * double(tree->GoldGainMultNodes()) * golden, double(tree->FinalMultiplier()),
                          HotTime::GoldMultiplier(), RelicSystem::GoldLayer, single * BoonSystem::GoldLayer, VoidPerks::GoldLayer};
    } else {
        layers.base = shop->DamagePerLanding(def) + tree->CutleryDamageFlat(target);
        layers.factors = {1 + double(tree->CutleryDamagePercent(target)) / 100, double(tree->AllDamagePercentFactor()), shop->DamageMultiplier(def),
                          double(tree->CutleryDamageMult(target)) * double(tree->AllDamageMultNodes()) * golden, double(tree->FinalMultiplier()),
                          HotTime::DamageMultiplier(), RelicSystem::DamageLayer, single * BoonSystem::DamageLayer, VoidPerks::DamageLayer};
    }
    return layers;
}

int RecordWindow::Layers::Rows() const {
    // One for the base, plus the factors that FillChain would show: with three factors other than
    // 1 the result is 4. Both use IsOne, so that the count and the rows agree.
    return 1 + int(std::count_if(factors.begin(), factors.end(), [](double factor) { return !IsOne(factor); }));
}

std::string RecordWindow::Times(double factor) {
    // The format follows the size: 2.5 goes through Plain, 250 gets at most one decimal, and 1500
    // is shortened.
    return "×" + (factor < 10 ? NumberFormat::Plain(factor) : factor < 1000 ? Text::Number(factor, "0.#") : NumberFormat::Short(factor));
}

// --- Widths ---

// Of "100%", which is wider in smooth letters.
float RecordWindow::PercentWidth() { return UiFonts::Readable(Loc::Lang()) ? 93 : 81; }

// For all that can be told there in this language, so that nothing moves from run to run.
std::array<float, RecordWindow::ColumnCount> RecordWindow::WidthsNeeded() const {
    // The label of the total serves as a ruler for all texts here, so it needs the letters of the
    // rows. FillChain fits it again afterwards.
    UiFonts::Apply(total.label, TextRole::Small);
    const auto widthOf = [&](const std::string& text) { return total.label->Measure(text).x; };
    float source = 0, tier = 0, factor = std::max(widthOf(Loc::T("record.per_landing")), widthOf(Loc::T("record.per_landing_gold")));
    for (const SourceLook& look : Sources) source = std::max(source, widthOf(WindowParts::Term(look.name)));
    for (const char* name : FactorNames)
        if (*name) factor = std::max(factor, widthOf(WindowParts::Term(name)));
    for (int i = 0; Table() && i < Table()->Count(); ++i) tier = std::max(tier, widthOf(Table()->Get(i)->Name()));
    // What a bar row needs besides its name: 36 for padding, 36 for the shortest bar and 81 or 93
    // for the percentage, so 153 or 165.
    const float besideName = 4 * Pad + ShortestBar + PercentWidth();
    // A sample number stands in for the value, so that the width doesn't depend on how far the run
    // has got. The last column must also hold its heading with the longest tier name.
    return {std::max(source + besideName, widthOf(headings[SourceColumn]->GetText())), tier + besideName,
            std::max(factor + widthOf("8.88e88") + AroundValue, widthOf(ChainHeading("")) + tier)};
}

// The bars of a column begin side by side, behind the longest name that has room.
void RecordWindow::FitNames(std::vector<BarRow>& rows, float columnWidth) {
    constexpr float shortest = 150;
    float width = 0;
    // Hidden rows may still hold names from an earlier fill and mustn't widen the slot.
    for (const BarRow& row : rows)
        if (row.root->ActiveSelf()) width = std::max(width, row.name->PreferredWidth());
    // The slot grows with the longest name until only the percentage and the shortest bar fit
    // beside it. In a column of 400 with a percentage of 81, that limit is 400 - 18 - 81 - 36 =
    // 265 before snapping.
    const float slot = Clamp(UiMotion::SnapUp(width + Pad), shortest,
                             UiMotion::SnapDown(columnWidth - 2 * Pad - PercentWidth() - ShortestBar)), room = slot - Pad;
    for (const BarRow& row : rows) {
        if (!row.root->ActiveSelf()) continue;
        row.name->GetNode().SetSizeDelta({room, 0});
        row.track->SetOffsetMin({slot + Pad, row.track->OffsetMin().y});
        // Only a name that is too long gets the finer letters; if that isn't enough, it is cut.
        if (row.name->PreferredWidth() > room) UiFonts::Apply(row.name, UiFonts::Fine());
        UiKit::Ellipsize(row.name, room);
    }
}

} // namespace Marrowvane
