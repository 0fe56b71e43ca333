/*
 * Builds and paints the keys that choose how many levels one click buys. Build makes three keys,
 * or on mobile a single chip with a dot for each mode. A click only raises OnPicked; the listener
 * has to call Show, which stores the mode and repaints.
 */
#include "hud/BulkSelector.h"

#include "engine/canvas/Layout.h"
#include "hud/PanelBar.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "platform/Platform.h"

namespace Marrowvane {

namespace {

struct Mode {
    int mode;
    const char* label;
    float width;
};
// The order must match IndexOf, which Show and Next use as an index into this table.
constexpr std::array Modes{Mode{BulkSelector::One, "×1", 96}, Mode{BulkSelector::Five, "×5", 96}, Mode{BulkSelector::Max, "MAX", 99}};
constexpr float BarHeight = 54, ChipHeight = 57;
constexpr Color DotOff{0.12f, 0.08f, 0.03f, 0.28f};

} // namespace

BulkSelector* BulkSelector::Build(Node* panel) {
    const bool chip = Platform::IsMobile();
    auto* selector = PanelBar::Make(panel, "BulkBar", chip ? ChipHeight : BarHeight, chip)->Add<BulkSelector>();
    if (chip) selector->BuildChip();
    else
        for (std::size_t i = 0; i < Modes.size(); ++i) {
            const int mode = Modes[i].mode;
            const auto pick = [selector, mode] { selector->OnPicked(mode); };
            selector->keys[i] = PanelBar::AddKey(&selector->GetNode(), Modes[i].label, Modes[i].label, TextRole::Label, Modes[i].width, pick).image;
        }
    return selector;
}

void BulkSelector::BuildChip() {
    const PanelBar::Key chip = PanelBar::AddKey(&GetNode(), "BulkChip", Modes[0].label, TextRole::Stamp, 0, [this] { Next(); });
    keys[0] = chip.image;
    chipText = chip.text;
    chip.image->hitPadding = {0, -6, 0, -3};
    // The dots hang 54, 39 and 24 units left of the key's right edge, 9 wide with gaps of 6.
    for (int i = 0; i < 3; ++i) {
        Image* dot = UiKit::MakeImage(&chip.image->GetNode(), "Dot" + std::to_string(i), PixelSprites::Solid(), DotOff);
        UiKit::Hang(dot->GetNode(), {1, 0}, {-24 - float(2 - i) * 15, 27}, {9, 9});
        dots[std::size_t(i)] = dot;
    }
    chip.button->GetNode().Get<PressFeel>()->Collect();
}

// The keys fill the row, in the proportion of their widths.
void BulkSelector::ShareWidth() {
    const float gaps = Get<LinearLayout>()->spacing * float(Modes.size() - 1);
    float room = GetNode().Size().x - gaps, wanted = 0;
    for (const Mode& mode : Modes) wanted += mode.width;
    // Each key takes its share of the room still left, so what rounding cuts off goes to the later
    // keys. With 291 units of room they get 96, 96 and 99. The loop ends at a missing key, as the
    // bar may change size before all are built.
    for (std::size_t i = 0; i < Modes.size() && keys[i]; ++i) {
        const float width = UiMotion::SnapDown(room * Modes[i].width / wanted);
        auto* element = keys[i]->GetNode().Get<LayoutElement>();
        if (element->preferredWidth != width) {
            element->minWidth = element->preferredWidth = width;
            element->Changed();
        }
        room -= width;
        wanted -= Modes[i].width;
    }
}

// From MAX it wraps round to ×1. The step starts from the mode last shown, so without a Show the
// next click picks the same one again.
void BulkSelector::Next() { OnPicked(Modes[std::size_t(IndexOf(shown) + 1) % Modes.size()].mode); }

void BulkSelector::Show(int mode) {
    shown = mode;
    const int index = IndexOf(mode);
    if (!IsChip()) {
        for (int i = 0; i < 3; ++i) PanelBar::Paint(keys[std::size_t(i)], i == index);
        return;
    }
    PanelBar::Paint(keys[0], true);
    chipText->SetText(Modes[std::size_t(index)].label);
    // An odd remainder would put centred text on half a unit: 55 left over gives 27.5 on each
    // side. Taking 3 off at the left leaves 52, so the text starts at 3 + 26 = 29.
    const bool odd = RoundToInt(GetNode().Size().x - chipText->PreferredWidth()) % 2 != 0;
    chipText->GetNode().SetOffsetMin({odd ? 3.f : 0.f, chipText->GetNode().OffsetMin().y});
    for (int i = 0; i < 3; ++i) dots[std::size_t(i)]->SetColor(i == index ? PanelBar::Ink : DotOff);
}

} // namespace Marrowvane
