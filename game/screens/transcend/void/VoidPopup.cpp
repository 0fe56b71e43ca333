#include "transcend/void/VoidPopup.h"

#include "kit/UiMotion.h"
#include "transcend/stage/TranscendStage.h"

namespace Marrowvane {
namespace {

constexpr float Texel = VoidShapes::Texel, DustSide = 7 * Texel;

Label* TermsLabel(Node* parent) {
    Label* label = TranscendStage::MakeLabel(parent, "Terms", UiFonts::Fine(), TT::Mid, TextAnchor::UpperLeft);
    label->SetColorTags(true);
    label->SetWrap(true);
    return label;
}

// Sets the box as wide as told and as high as its text; answers the height in whole texels.
float FillLabel(Label& label, const std::string& text, float x, float y, float width) {
    label.SetText(text);
    const float height = UiMotion::SnapUp(label.PreferredHeight(width));
    VoidShapes::Place(label.GetNode(), x, y, width, height);
    return height;
}

} // namespace

// --- The popup ---

VoidPopup::VoidPopup(Node* parent) : root(VoidShapes::Pinned(parent, "Popup")) {
    frame.MakeBack(root);
    band = VoidShapes::Fill(root, "Band", TT::Paper);
    goalRule = VoidShapes::Fill(root, "GoalRule", TT::Deep);
    rewardRule = VoidShapes::Fill(root, "RewardRule", TT::Deep);
    frame.MakeRim(root);
    body = VoidShapes::Pinned(root, "Body");
    termsRule = VoidShapes::Fill(body, "TermsRule", TT::Deep);
    terms = TermsLabel(body);

    dustGlyph = VoidShapes::DustGlyph();
    dust = VoidShapes::Picture(body, "Dust", dustGlyph);
    Hide();
}

Label* VoidPopup::LineText(std::size_t i) {
    while (texts.size() <= i) {
        texts.emplace_back(TranscendStage::MakeLabel(body, fmt::format("L{}", texts.size()), TextRole::Caption, TT::Paper, TextAnchor::UpperLeft));
    }
    return texts[i];
}

Vec2 VoidPopup::Fill(const Content& content, const std::string& termText) {
    constexpr float Pad = 15, SectionPad = 12, SectionGap = 6, LineGap = 3, DustIndent = 27, LeastSectioned = 300, WidestLine = 600;
    const bool sections = content.Sections();
    float y = sections ? SectionPad : Pad, widest = 0, goalY = 0, rewardY = 0, hintY = 0;
    VoidShapes::Show(dust->GetNode(), content.dust >= 0);
    for (std::size_t i = 0; i < content.lines.size(); ++i) {
        const Line& line = content.lines[i];
        const int index = int(i);
        if (sections && (index == content.goal || index == content.reward || index == content.hint)) {
            y = UiMotion::SnapUp(y + SectionGap);
            (index == content.goal ? goalY : index == content.reward ? rewardY : hintY) = y;
            y += SectionPad;
        }
        const TextRole role = line.role == TextRole::Caption ? UiFonts::Fine() : line.role;
        Label* text = LineText(i);
        VoidShapes::Show(text->GetNode(), true);
        UiFonts::Apply(text, role);
        text->SetText(line.text);
        text->SetColor(line.tone);
        text->SetWrap(false);
        const float indent = index == content.dust ? DustIndent : 0, length = text->PreferredWidth();
        const bool wraps = length > WidestLine;
        text->SetWrap(wraps);
        const bool one = !wraps && line.text.find('\n') == line.text.npos;
        const float height = one ? UiFonts::LineHeight(role) : UiMotion::SnapUp(text->PreferredHeight(WidestLine));
        VoidShapes::Place(text->GetNode(), Margin + indent, y, wraps ? WidestLine : 10, height);
        if (index == content.dust) PlaceDust(line, y + (height - DustSide) / 2);
        widest = std::max(widest, indent + std::min(length, WidestLine));
        y += height + LineGap;
    }
    for (std::size_t i = content.lines.size(); i < texts.size(); ++i) VoidShapes::Show(texts[i]->GetNode(), false);

    size = content.lines.empty() ? Vec2() : Vec2{UiMotion::SnapUp(widest + 2 * Margin), UiMotion::SnapUp(y + (sections ? SectionGap : SectionPad))};
    if (sections) size.x = std::max(size.x, LeastSectioned);
    const float bodyHeight = size.y;
    size.y += FillTerms(termText, size.x, size.y);

    frame.Place(0, 0, size.x, size.y);
    VoidShapes::Show(band->GetNode(), sections && content.band);
    VoidShapes::Place(band->GetNode(), 0, rewardY, size.x, (hintY > 0 ? hintY : bodyHeight) - rewardY);
    VoidShapes::Show(goalRule->GetNode(), sections);
    VoidShapes::Place(goalRule->GetNode(), 0, goalY, size.x, Texel);
    VoidShapes::Show(rewardRule->GetNode(), sections);
    VoidShapes::Place(rewardRule->GetNode(), 0, rewardY, size.x, Texel);
    root->SetSizeDelta(size);
    return size;
}

void VoidPopup::PlaceDust(const Line& line, float y) {
    dust->SetColor(line.tone);
    VoidShapes::Place(dust->GetNode(), Margin, Round(y / Texel) * Texel, DustSide, DustSide);
}

// Widens the box where the terms need it; answers how much higher they make it.
float VoidPopup::FillTerms(const std::string& text, float width, float y) {
    constexpr float Least = 450, Pad = 12;
    const bool on = !text.empty();
    VoidShapes::Show(terms->GetNode(), on);
    VoidShapes::Show(termsRule->GetNode(), on && y > 0);
    if (!on) return 0;
    size.x = std::max(width, Least + 2 * Margin);
    VoidShapes::Place(termsRule->GetNode(), Texel, y, size.x - 2 * Texel, Texel);
    return FillLabel(*terms, text, Margin, y + Pad, size.x - 2 * Margin) + 2 * Pad;
}

void VoidPopup::Show(Vec2 corner) {
    MoveTo(corner);
    root->MoveToFront();
    VoidShapes::Show(*root, true);
}

void VoidPopup::MoveTo(Vec2 corner) { root->SetAnchoredPosition({corner.x, -corner.y}); }

// --- The box of terms ---

VoidTermBox::VoidTermBox(Node* parent) : root(VoidShapes::Pinned(parent, "Glossary")) {
    HangAt(0);
    frame.Make(root);
    text = TermsLabel(root);
    Hide();
}

void VoidTermBox::HangAt(float top) {
    const float edge = top > 0 ? 1 : 0;
    root->SetAnchor({1, edge});
    root->SetPivot({1, edge});
    root->SetAnchoredPosition({-FromCorner, top > 0 ? -top : FromCorner});
}

void VoidTermBox::Show(const std::string& terms) {
    constexpr float Width = 408, PadX = 18, PadY = 15;
    VoidShapes::Show(*root, !terms.empty());
    if (terms.empty()) return;
    const float height = FillLabel(*text, terms, PadX, PadY, Width - 2 * PadX) + 2 * PadY;
    root->SetSizeDelta({Width, height});
    frame.Place(0, 0, Width, height);
    root->MoveToFront();
}

} // namespace Marrowvane
