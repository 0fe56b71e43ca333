// How a row finds room for its texts: they come in many languages, and the row is as wide as the panel.

#include "engine/canvas/Layout.h"
#include "hud/PurchaseRow.h"
#include "hud/PurchaseRowLayout.h"
#include "kit/CounterText.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"
#include "platform/Platform.h"

namespace Marrowvane {

using namespace RowLayout;

namespace {

float WidthIn(const Label& text, std::string_view other) { return other.empty() ? 0 : std::ceil(text.Measure(other).x); }

std::string Times(std::string_view number) { return "×" + std::string(number); }

// What a text takes when it is written, with the even digits of a counter.
float WrittenWidth(Label& text, CounterText& counter) {
    const float even = counter.EnabledSelf() ? counter.PreferredWidth() : -1;
    return Round(even > 0 ? even : text.PreferredWidth());
}

// On the baseline of the second line; only a price with a tail moves up where the tail would leave the row.
float PriceTopFor(TextRole role, std::string_view worst) {
    return worst.find_first_of("pqgyj") != worst.npos ? Line2Top(role) : Line2Baseline - UiFonts::Baseline(role);
}

void SetRight(Node& node, float x) {
    if (std::abs(node.OffsetMax().x - x) > 0.5f) node.SetOffsetMax({x, node.OffsetMax().y});
}

void MoveTo(Node& node, Vec2 place) {
    if ((node.AnchoredPosition() - place).SqrLength() > 1e-6f) node.SetAnchoredPosition(place);
}

} // namespace

// What a count takes in letters of this size, which it then has.
float PurchaseRow::CountRoom(TextRole role, std::string_view text) {
    SetCountRole(role);
    return std::ceil(countCounter->WidthOf(text));
}

void PurchaseRow::ShowCap(bool shown) {
    if (std::exchange(capShown, shown) != shown) countCounter->SetSuffix(shown ? cached.countSuffix : "");
}

void PurchaseRow::SetTitleRole(TextRole role) {
    if (role == titleRole) return;
    titleRole = role;
    UiFonts::Apply(titleText, role);
    const float top = TitleTop(role);
    Node& node = titleText->GetNode();
    node.SetOffsetMin({node.OffsetMin().x, -top - UiFonts::LineHeight(role)});
    node.SetOffsetMax({node.OffsetMax().x, -top});
}

void PurchaseRow::SetPriceRole(TextRole role) {
    if (role == priceRole) return;
    priceRole = role;
    UiFonts::Apply(priceText, role);
}

void PurchaseRow::FitTitle() {
    fitDirty = false;
    const float width = GetNode().Size().x;
    if (width <= 0) {
        fitDirty = true;
        return;
    }
    SetTitleRole(TextRole::Label);
    const float wanted = titleText->PreferredWidth();
    float room = width - countRight - titleLeft;
    if (ShopCountRow()) {
        // The count stands beside the title, or opens the second line when the title needs its room.
        const bool below = CountRoom(TextRole::Caption, countWorst) > room - wanted - 2 * Gap;
        if (std::exchange(countOnLine2, below) != below) line2Dirty = true;
        PlaceCount(below ? sideRole : countRole);
        if (!below) {
            ShowCap(true);
            room -= CountRoom(countRole, countWorst) + Gap;
        } else if (!autoImage->GetNode().ActiveSelf()) {
            room = width - titleLeft - Pad;
        }
    } else if (countText->GetNode().ActiveSelf() && !countWorst.empty()) {
        room -= CountRoom(countRole, countWorst) + Gap;
    }
    SetRight(titleText->GetNode(), titleLeft + std::max(room, 0.f) - width);
    if (wanted <= room) return;

    SetTitleRole(TextRole::Small);
    const float small = titleText->PreferredWidth();
    if (small <= room) return;
    if (!Platform::IsMobile()) SetTitleRole(UiFonts::Fine());
    else if (small > wanted) SetTitleRole(TextRole::Label);
}

void PurchaseRow::SetCountRole(TextRole role) {
    if (role == countRole) return;
    countRole = role;
    UiFonts::Apply(countText, role);
    countCounter->Refont();
}

void PurchaseRow::SetSideRole(TextRole role) {
    if (role == sideRole) return;
    sideRole = role;
    UiFonts::Apply(multText, role);
    UiFonts::Apply(valueText, role);
    Node& value = valueText->GetNode();
    value.SetOffsetMin({value.OffsetMin().x, -Line2Top(role) - UiFonts::LineHeight(role) - 12});
    value.SetOffsetMax({value.OffsetMax().x, -Line2Top(role)});
    if (countOnLine2) PlaceCount(role);
}

void PurchaseRow::PlaceCount(TextRole role) {
    SetCountRole(role);
    const float height = UiFonts::LineHeight(countRole);
    Node& node = countText->GetNode();
    countText->SetAnchor(countOnLine2 ? TextAnchor::UpperLeft : TextAnchor::UpperRight);
    if (!countOnLine2) return PlaceRight(node, countRight, TitleTop(countRole), CountWidth, height);
    UiKit::Hang(node, {0, 1}, {titleLeft, -Line2Top(countRole)}, {CountWidth, height});
}

// The price stands beside a count, or beside what the track gives. Letters become smaller before anything is left out: first
// the coin, then the most that there can be, then the number that a click buys, at last the value.
void PurchaseRow::FitLine2() {
    line2Dirty = false;
    const float width = GetNode().Size().x;
    if (width <= 0) {
        line2Dirty = true;
        return;
    }
    if (unlockProduct) return FitExplanation();
    const bool countHere = countOnLine2 && countText->GetNode().ActiveSelf(), keepValue = countHere || valueText->GetText().empty();
    const bool mult = cached.buyCount > 1 || cached.alwaysMult;
    const float room = width - titleLeft - Pad;
    // High letters would touch the title above the count; where there are no others, it has no stroke.
    const TextRole before = priceRole, fine = countHere && Line2Top(UiFonts::Fine()) < TitleBaseline ? TextRole::Caption : UiFonts::Fine();
    const std::string_view capped = countWorst, count = capped.substr(0, capped.find('/'));
    const bool cap = !countHere || Line2Top(TextRole::Caption) >= TitleBaseline;
    struct Way { bool mult, coin, cap; };
    const Way ways[] = {{mult, true, cap}, {mult, false, cap}, {mult, true, !countHere}, {mult, false, !countHere},
                        {false, true, cap}, {false, true, !countHere}};
    const auto fits = [&](const Way& way, TextRole priceSize, TextRole sideSize) {
        SetPriceRole(priceSize);
        SetSideRole(sideSize);
        const float digits = priceCounter->EnabledSelf() ? std::ceil(priceCounter->WidthOf(priceWorst)) : WidthIn(*priceText, priceWorst);
        const float price = (coinShown ? Gap + Coin : 0) + digits;
        float left = 0;
        if (countHere) left = CountRoom(sideSize, way.cap ? capped : count);
        else if (!keepValue) left = WidthIn(*valueText, Eights(valueText->GetText()));
        const float times = way.mult ? WidthIn(*multText, Times(Eights(std::to_string(cached.buyCount)))) + BeforePrice() : 0;
        return (left > 0 ? left + 2 * Gap : 0) + times + price <= room;
    };
    bool found = false;
    for (const Way& way : ways) {
        if (found) break;
        multAllowed = way.mult;
        coinShown = way.coin && !cached.priceIsWord;
        found = fits(way, TextRole::Small, fine) || fits(way, TextRole::Small, TextRole::Caption) || fits(way, TextRole::Caption, TextRole::Caption);
        if (countHere) ShowCap(way.cap);
    }
    if (const bool shown = keepValue || found; valueText->EnabledSelf() != shown) valueText->SetEnabled(shown);
    if (priceRole != before && priceCounter->EnabledSelf()) priceCounter->Refont();

    const float top = PriceTopFor(priceRole, priceWorst);
    if (priceRole != before || std::abs(priceText->GetNode().AnchoredPosition().y + top) > 0.5f)
        PlaceRight(priceText->GetNode(), Pad, top, 180, UiFonts::LineHeight(priceRole));
    PlacePriceGroup();
}

// A product that says in a line or two what it is: the row grows by them, and the price stands below.
void PurchaseRow::FitExplanation() {
    SetRight(valueText->GetNode(), -Pad);
    coinShown = true;
    const float top = std::max(Line2Top(sideRole), TitleTop(titleRole) + UiFonts::LineHeight(titleRole)), height = valueText->PreferredHeight();
    Node& text = valueText->GetNode();
    text.SetOffsetMin({text.OffsetMin().x, -top - height});
    text.SetOffsetMax({text.OffsetMax().x, -top});
    if (const float down = top + height - Line2Top(sideRole); down != priceDown) {
        priceDown = down;
        auto* element = Get<LayoutElement>();
        element->minHeight = element->preferredHeight = Height + down;
        element->Changed();
    }
    PlaceRight(priceText->GetNode(), Pad, PriceTopFor(priceRole, priceWorst) + priceDown, 180, UiFonts::LineHeight(priceRole));
    PlacePriceGroup();
}

// From the right: price, coin, "×" number, and the value takes what is left.
void PurchaseRow::PlacePriceGroup() {
    float x = Pad + WrittenWidth(*priceText, *priceCounter);
    Node& coinNode = coin->GetNode();
    if (coinNode.ActiveSelf() != coinShown) coinNode.SetActive(coinShown);

    bool mult = false;
    if (!cached.priceIsWord) {
        const float inset = UiSprites::SkinCoin() ? 0 : 3;
        MoveTo(coinNode, {-(x + Gap + inset), -(CoinTop + inset + priceDown)});
        if (coinShown) x += Gap + Coin;
        mult = multAllowed && (cached.buyCount > 1 || cached.alwaysMult);
        if (mult) multText->SetText(Times(std::to_string(cached.buyCount)));
    }
    if (multText->GetNode().ActiveSelf() != mult) multText->GetNode().SetActive(mult);
    if (mult) {
        x += BeforePrice();
        MoveTo(multText->GetNode(), {-x, -Line2Top(sideRole)});
        x += Round(multText->PreferredWidth());
    }
    if (!unlockProduct) SetRight(valueText->GetNode(), -(x + Gap));
}

} // namespace Marrowvane
