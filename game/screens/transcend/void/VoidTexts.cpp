#include "transcend/void/VoidTexts.h"

#include "engine/core/Ease.h"
#include "kit/UiKit.h"
#include "progression/VoidDoors.h"
#include "progression/VoidPerks.h"
#include "text/NumberFormat.h"
#include "transcend/stage/TranscendStage.h"
#include "transcend/void/VoidShapes.h"
#include "transcend/void/VoidWords.h"

namespace Marrowvane {
namespace {

using Board = TranscendBoard;

constexpr int Texel = VoidShapes::Texel;
constexpr float CardGap = 6;  // between a door's name and its status

bool IsWorldText(std::string_view key) { return key.starts_with("trunk.") || key.starts_with("node.") || key.starts_with("gate."); }

float Width(Label* label) { return label->PreferredWidth() / Texel; }
float Written(Label* label, const std::string& words) { return label->SetText(words), Width(label); }

std::string HowItStands(const Board::DoorDef& door, const VoidDoor& state, const std::string& clearedIn) {
    if (!state.open) return VoidWords::DoorAppears(door);
    if (state.chosen) return Loc::T("void.card.next");
    if (!clearedIn.empty()) return Loc::F("void.card.cleared", clearedIn);
    return state.ready ? Loc::T("void.card.ready") : "";
}

// A long line gets narrower by wrapping; what doesn't fit is cut.
void FitLine(Label* label, TextRole role, float texels) {
    const float width = std::floor(texels) * Texel, line = UiFonts::LineHeight(role);
    const bool fits = label->PreferredWidth() <= width;
    label->SetWrap(!fits);
    label->SetCut(!fits);
    label->GetNode().SetSizeDelta(fits ? Vec2{10, line} : Vec2{width, line * 1.5f});
}

} // namespace

VoidTexts::VoidTexts(TranscendStage& stage, VoidState& state, VoidMap& map) : st(stage), s(state), map(map) {
    if (map.touch) MakeClips();
}

// --- Single texts ---

Label* VoidTexts::Text(const std::string& key, TextRole role, TextAnchor anchor) {
    Ref<Label>& label = texts[key];
    if (label) return label;
    const bool ofWorld = IsWorldText(key);
    Node* parent = st.UiRoot();
    if (map.touch && ofWorld) parent = viewBody.Get();
    else if (map.touch && key.starts_with("shop.")) parent = panelBody.Get();
    if (map.touch && role == TextRole::Caption && !ofWorld) role = UiFonts::Fine();
    label = TranscendStage::MakeLabel(parent, key, role, TT::Paper, anchor);
    const bool middle = anchor == TextAnchor::MiddleLeft || anchor == TextAnchor::MiddleCenter || anchor == TextAnchor::MiddleRight;
    if (middle) label->GetNode().SetPivot({label->GetNode().Pivot().x, 0.5f});
    return label;
}

void VoidTexts::Hide(std::string_view keys) {
    for (auto at = texts.lower_bound(keys); at != texts.end() && at->first.starts_with(keys); ++at) VoidShapes::Show(at->second->GetNode(), false);
}

// --- All of them ---

void VoidTexts::Update(bool on) {
    constexpr double Every = 0.1;
    if (!on) {
        if (shown) Hide("");
        shown = false;
        map.inkBacks.clear();
        map.nameBacks.clear();
        return;
    }
    if (shown && !s.textsDirty && s.now < nextAt) {
        if (map.touch) FollowView();
        return;
    }
    s.textsDirty = false;
    shown = true;
    nextAt = s.now + Every;
    map.inkBacks.clear();
    labels.clear();
    for (const Board::TrunkDef& node : Board::Trunk) node.gate ? LabelGate(node) : LabelTrunk(node);
    if (const auto row = s.rise.LabelRow(s.now); row && TranscendSystem::Gate())
        PutOnInk("trunk.record", fmt::format("L{}", s.rise.Record()), TT::Paper, float(map.TX + 24), float(*row), TextAnchor::MiddleLeft);
    for (const Board::BranchDef& branch : Board::Branches) LabelBranch(branch);
    for (const auto& [key, label] : texts)
        if (IsWorldText(key) && std::ranges::none_of(labels, [&](const TreeLabel& put) { return put.text == label; }))
            VoidShapes::Show(label->GetNode(), false);
    map.touch ? UpdateTouchReadings() : UpdateReadings();
    UpdateCards();
    UpdateShop();
    PlaceLabels();
}

// --- Readings ---

void VoidTexts::UpdateReadings() {
    const bool zoomed = map.zoom == 2;
    const int x = map.ShopX(), right = map.W - (map.Folded() ? 21 : 12);  // beside the shop's tab
    Label *stars = Text("hud.stars", TextRole::Title, TextAnchor::UpperRight), *dust = Text("hud.dust", TextRole::Body),
          *cycle = Text("hud.cycle", TextRole::Caption);
    Set(stars, fmt::format("★ {}", TranscendSystem::Stars()), TT::Paper, {float(right), 6});
    Set(dust, NumberFormat::Short(TranscendSystem::DustShown(ShownDust())), TT::Paper, map.DustTextAt());
    const int starsW = VoidShapes::WidthOf(*stars), dustW = VoidShapes::WidthOf(*dust);
    map.stars = {right - starsW - 2, 3, starsW + 6, 18};
    map.dust = {x - 2, 5, dustW + 14, 17};
    UpdateGains(float(right - starsW - 5), float(x + dustW + 15), 11);

    Set(cycle, VoidWords::CycleTimes(), TT::Mid, {16, 6}, !zoomed);
    if (16 + VoidShapes::WidthOf(*cycle) > map.HomewardPic().x - 4) cycle->SetText(VoidWords::LastCycle());  // a squarer screen; its tip tells all
    map.cycle = zoomed ? TexelRect() : TexelRect{12, 3, VoidShapes::WidthOf(*cycle) + 8, 14};
    if (map.Folded()) map.readings = {x - 6, 3, right - x + 10, 22};
}

// What the last transcend brought, for a moment beside the sums.
void VoidTexts::UpdateGains(float starsRight, float dustLeft, float y) {
    constexpr double Seconds = 2.4;
    const TranscendSave& state = TranscendSystem::State;
    const bool on = s.gainAt && s.now - *s.gainAt < Seconds && (state.gainStars > 0 || state.gainDust > 0) && (!map.touch || map.layout.PanelShown());
    if (!on) return Hide("hud.gain.");
    Set(Text("hud.gain.stars", TextRole::Caption, TextAnchor::UpperRight), fmt::format("+{}", state.gainStars), TT::Mid, {starsRight, y});
    Label *dust = Text("hud.gain.dust", TextRole::Caption),
          *summary = Text("hud.gain.summary", TextRole::Caption, map.touch ? TextAnchor::UpperRight : TextAnchor::UpperLeft);
    Set(summary, s.summaryLine, TT::Paper, map.touch ? TexelPoint{map.layout.PanelX() - 6, map.layout.top + 6} : map.SummaryAt(), !s.summaryLine.empty());
    Set(dust, "+" + NumberFormat::Short(TranscendSystem::DustShown(state.gainDust)), TT::Mid, {dustLeft, y}, s.summaryLine.empty() && !s.settleShown);
}

// The counter rolls up to what there is.
double VoidTexts::ShownDust() {
    constexpr double Seconds = 0.6;
    if (!s.rollFrom) return TranscendSystem::Dust();
    const float u = s.rollAt ? Time::Share(s.now, *s.rollAt, Seconds) : 0;
    if (s.rollAt && u < 1) s.textsDirty = true;
    return *s.rollFrom + (TranscendSystem::Dust() - *s.rollFrom) * double(Ease::OutCubic(u));
}

// --- Doors ---

void VoidTexts::UpdateCards() {
    if (map.touch ? !map.layout.drawer : map.Folded() && !map.leftOpen) return Hide("card.");
    std::array<Card, Board::Doors.size()> cards;
    for (int i = 0; i < int(cards.size()); ++i) cards[std::size_t(i)] = CardOf(i);
    const CardLook look = LookOfAll(cards);
    for (const Card& card : cards) {
        NameCard(card, look);
        TellReward(card, look);
    }
}

Label* VoidTexts::CardText(int card, std::string_view name, TextRole role, TextAnchor anchor) {
    return Text(fmt::format("card.{}.{}", card, name), role, anchor);
}

VoidTexts::Card VoidTexts::CardOf(int i) {
    const Board::DoorDef& door = Board::Doors[std::size_t(i)];
    const VoidDoor state(door);
    const TexelRect r = map.CardPic(i);
    Card card{i, r.x + (state.ready ? s.Sway() : 0), r.y, float(r.width - 6), state.open};
    const DoorRecord* record = VoidDoors::RecordOf(door.id);
    if (state.cleared && record && record->clear > 0) card.time = VoidWords::Clock(record->clear);
    card.status = HowItStands(door, state, card.time);
    card.name = state.open ? VoidWords::DoorName(door) : std::string(VoidWords::Unknown(door));
    card.reward = VoidWords::Veiled(door) ? "???" : VoidWords::DoorReward(door);
    card.nameLeft = 11 + Written(CardText(i, "roman", TextRole::Title), std::string(door.roman));
    card.rewardLeft = std::max(29.f, std::ceil(Written(CardText(i, "reward", TextRole::Caption), Loc::T("void.card.reward"))) + 13);
    return card;
}

// Where name and status have no room together, the names get smaller, then the status shorter. A reward is as large as it
// fits, with its heading where that has room. What one card can't have, none has: they stand below each other.
VoidTexts::CardLook VoidTexts::LookOfAll(std::span<const Card> cards) {
    CardLook look;
    for (const Card& card : cards) {
        const auto width = [&](const char* name, TextRole role, const std::string& words) {
            return CardText(card.index, name, role)->Measure(words).x / Texel;
        };
        const float room = card.right - card.nameLeft - CardGap - CardText(card.index, "status", TextRole::Caption,
                                                                           TextAnchor::UpperRight)->Measure(card.status).x / Texel;
        look.largeNames &= !card.open || width("name", TextRole::Body, card.name) <= room;
        look.wholeStatus &= !card.open || card.time.empty() || width("nameSmall", TextRole::Caption, card.name) <= room;
        look.largeRewards &= width("rewardLarge", TextRole::Body, card.reward) + card.rewardLeft <= card.right;
        look.headings &= width("rewardSmall", TextRole::Caption, card.reward) + card.rewardLeft <= card.right;
    }
    return look;
}

// The name of a closed one isn't told anyway.
void VoidTexts::NameCard(const Card& card, const CardLook& look) {
    constexpr int Line = 16;
    const int small = VoidShapes::TopFor(UiFonts::Fine(), Line);
    const Color32 tone = card.open ? TT::Paper : TT::Deep;
    Label *roman = CardText(card.index, "roman", TextRole::Title), *name = CardText(card.index, "name", TextRole::Body),
          *smallName = CardText(card.index, "nameSmall", TextRole::Caption),
          *status = CardText(card.index, "status", TextRole::Caption, TextAnchor::UpperRight);
    Set(roman, roman->GetText(), tone, card.At(6, VoidShapes::TopFor(TextRole::Title, Line)));
    Set(status, look.wholeStatus || card.time.empty() ? card.status : card.time, card.open ? TT::Paper : TT::Mid, card.At(card.right, small));
    const bool fits = card.open || Written(name, card.name) + card.nameLeft + CardGap + Width(status) <= card.right;
    Set(name, card.name, tone, card.At(card.nameLeft, VoidShapes::TopFor(TextRole::Body, Line)), look.largeNames && fits);
    const bool narrow = !look.largeNames && fits && Written(smallName, card.name) + card.nameLeft + CardGap + Width(status) > card.right;
    if (narrow) UiFonts::Apply(smallName, TextRole::Label);
    Set(smallName, card.name, tone, card.At(card.nameLeft, narrow ? VoidShapes::TopFor(TextRole::Label, Line) : small), !look.largeNames && fits);
}

void VoidTexts::TellReward(const Card& card, const CardLook& look) {
    constexpr int Line = 31, Left = 9;
    const int small = VoidShapes::TopFor(UiFonts::Fine(), Line);
    const Color32 tone = card.open ? TT::Ink : TT::Deep;
    Label *heading = CardText(card.index, "reward", TextRole::Caption), *large = CardText(card.index, "rewardLarge", TextRole::Body),
          *compact = CardText(card.index, "rewardSmall", TextRole::Caption);
    Set(heading, heading->GetText(), tone, card.At(Left, small), look.headings);
    Set(large, card.reward, tone, card.At(card.rewardLeft, VoidShapes::TopFor(TextRole::Body, Line)), look.largeRewards);
    const float left = look.headings ? card.rewardLeft : Left;
    Set(compact, card.reward, tone, card.At(left, small), !look.largeRewards);
    if (!look.largeRewards) UiKit::Ellipsize(compact, Texel * (card.right - left));
}

// --- The shop ---

int VoidTexts::NameRow() { return VoidShapes::TopFor(TextRole::Body, 15); }
int VoidTexts::EffectRow() { return VoidShapes::TopFor(UiFonts::Fine(), 27); }

void VoidTexts::UpdateShop() {
    if (map.touch ? !map.layout.PanelShown() : map.Folded() && !map.rightOpen) return Hide("shop.");
    if (!map.touch) {
        Set(Text("shop.title", TextRole::Body), Loc::T("void.shop.title"), TT::Paper, {float(map.ShopX()), float(VoidShapes::TopFor(TextRole::Body, 68))});
    }
    const int scroll = map.touch ? map.layout.scroll : 0;
    for (int i = 0; i < int(VoidPerks::Shelves.size()); ++i) {
        const VoidPerks::Shelf& shelf = VoidPerks::Shelves[std::size_t(i)];
        Label* lock = Text(fmt::format("shop.lock.{}", shelf.id), TextRole::Caption);
        const Board::TrunkDef* node = Board::TrunkById(shelf.trunk);
        Set(lock, VoidWords::ShopLock(node), TT::Mid,
            TexelPoint{map.ShopX() + 6, map.ShelfPic(i).y + scroll + (map.touch ? 6 : 7)}, !VoidMap::ShelfOpen(i));
    }
    UpdatePower();
}

void VoidTexts::UpdatePower() {
    const VoidPerks::Item& item = VoidMap::Power();
    if (!item.Open()) return Hide("shop.power.");
    Label *name = Text("shop.power.name", TextRole::Body), *effect = Text("shop.power.effect", TextRole::Caption),
          *cost = Text("shop.power.cost", TextRole::Caption, TextAnchor::UpperRight),
          *level = Text("shop.power.level", TextRole::Caption, TextAnchor::UpperRight);
    const TexelRect r = map.PicOf(item);
    const int left = r.x + 6, right = r.Right() - 6, top = r.y + (map.touch ? map.layout.scroll : 0);
    const bool flash = s.Flashes(item.id);
    const Color32 bright = flash ? TT::Ink : TT::Paper, dim = flash ? TT::Ink : TT::Mid;
    Set(name, Loc::T("void.shop.power.name"), bright, TexelPoint{left, top + NameRow()});
    Set(cost, VoidPerks::Maxed(item) ? Loc::T("void.shop.max") : NumberFormat::Short(VoidPerks::Cost(item)), VoidPerks::CanBuy(item) ? bright : dim, TexelPoint{right, top + 4});
    Set(level, Loc::F("void.shop.lv", VoidPerks::Level(item)), dim, TexelPoint{right, top + EffectRow()});
    map.powerCostW = VoidShapes::WidthOf(*cost);
    FitLine(name, TextRole::Body, float(r.width - 20) - Width(cost));
    // Where the words have no room, the amount says enough.
    const float room = float(r.width - 15) - Width(level);
    std::string words = VoidWords::ShopEffect(item);
    if (effect->Measure(words).x / Texel > room) {
        const int owned = VoidPerks::Level(item);
        words = "×" + NumberFormat::Short(std::pow(item.value, owned));
        if (owned == 0) words += " → ×" + NumberFormat::Short(item.value);
    }
    Set(effect, words, dim, TexelPoint{left, top + EffectRow()});
    FitLine(effect, UiFonts::Fine(), room);
}

} // namespace Marrowvane
