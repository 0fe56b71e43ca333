#include "hud/PanelBar.h"

#include "engine/canvas/Layout.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiSprites.h"

namespace Marrowvane {

Node* PanelBar::Make(Node* panel, std::string name, float height, bool expandWidth) {
    Node* bar = Node::CreateRect(std::move(name), panel);
    auto* element = bar->Add<LayoutElement>();
    element->minHeight = element->preferredHeight = height;
    element->flexibleWidth = 1;
    element->flexibleHeight = 0;
    auto* row = bar->Add<LinearLayout>();
    row->direction = LinearLayout::Direction::Row;
    row->spacing = 3;
    row->expandWidth = expandWidth;
    row->expandHeight = true;
    return bar;
}

PanelBar::Key PanelBar::AddKey(Node* bar, std::string name, std::string_view label, TextRole role, float width, std::function<void()> onClick) {
    Node* node = Node::CreateRect(std::move(name), bar);
    if (width > 0) {
        auto* element = node->Add<LayoutElement>();
        element->minWidth = element->preferredWidth = width;
        element->flexibleWidth = 0;
    }
    auto* image = node->Add<Image>();
    Paint(image, false);
    auto* button = node->Add<Button>();
    button->target = image;
    button->tinted = true;
    button->OnClick.Add(button, std::move(onClick));

    // The label stands on the key's face, above its lip, and on whole texels.
    const bool stamp = role == TextRole::Stamp;
    Label* text = UiKit::MakeText(node, label, role, stamp ? TextAnchor::MiddleCenter : TextAnchor::UpperCenter, Ink);
    const auto odd = [](float units) { return RoundToInt(units) % 2 != 0; };
    if (stamp) text->GetNode().Stretch(width > 0 && odd(width - text->PreferredWidth()) ? 3 : 0, 3, 0, 0);
    else {
        const float top = UiFonts::Ascent(role) < UiFonts::Em(role) ? 0 : 3;  // such letters stand a texel lower
        text->GetNode().Stretch(odd(text->PreferredWidth() / 3) ? 0 : 3, 3 - top, 0, top);
    }
    PressFeel::Attach(node);
    return {button, image, text};
}

void PanelBar::Paint(Image* image, bool on) {
    constexpr Color On{0.95f, 0.8f, 0.4f}, Off{0.6f, 0.57f, 0.52f};
    if (!image) return;
    if (UiSprites::SkinButtonOn() && UiSprites::SkinButtonOff()) return UiSprites::PaintToggle(image, on, On, Off);
    image->SetSprite(PixelSprites::Plate());
    image->SetType(Image::Type::Sliced);
    image->SetPixelMultiplier(1);
    image->SetColor(on ? On : Off);
}

} // namespace Marrowvane
