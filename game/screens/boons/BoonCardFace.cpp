// What stands on a card.

#include "boons/BoonCard.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "platform/Platform.h"
#include "progression/BoonSystem.h"
#include "text/Glossary.h"

namespace Marrowvane {

namespace {
constexpr Color PlateColor{0.1f, 0.145f, 0.16f, 0.96f}, TitleInk{1, 0.95f, 0.86f}, DescriptionInk{0.74f, 0.77f, 0.76f},
    KeyPlate{0.86f, 0.83f, 0.76f}, KeyInk{0.12f, 0.12f, 0.13f};
constexpr float Margin = 12, InnerWidth = 306, TitleWidth = 249, Slack = 3;
constexpr float BodyTop = 60, BodyBottom = 138, FootTop = 141, RarityBottom = 6;
constexpr int MostEffectLines = 3;

// By its upper left corner, from the card's.
void Place(Node& node, float x, float y, Vec2 size) { UiKit::Hang(node, {0, 1}, {x, -y}, size); }
} // namespace

BoonCard* BoonCard::Create(Node* layer, const std::string& label, const Rays& rays) {
    Node* node = Node::CreateRect("Card" + label, layer);
    auto* card = node->Add<BoonCard>();
    card->rays = rays;
    card->Build(label);
    node->SetActive(false);
    return card;
}

void BoonCard::Build(const std::string& label) {
    Node* node = &GetNode();
    UiKit::Hang(*node, {0.5f, 0}, {}, Size);
    group = node->Add<CanvasGroup>();
    plate = node->Add<Image>();
    plate->SetSprite(PixelSprites::PlateFlat());
    plate->SetType(Image::Type::Sliced);
    plate->SetColor(PlateColor);
    button = node->Add<Button>();
    button->OnClick.Add(this, &BoonCard::Chosen);

    const auto image = [&](const char* name, Sprite* sprite, float x, float y, Vec2 size) {
        Image* made = UiKit::MakeImage(node, name, sprite, Color::White());
        Place(made->GetNode(), x, y, size);
        return made;
    };
    const auto text = [&](const char* name, TextRole role, TextAnchor anchor, Color ink) {
        Label* made = UiKit::MakeText(node, {}, role, anchor, ink);
        made->GetNode().name = name;
        return made;
    };
    glow = image("Hover", PixelSprites::Solid(), 3, 3, {324, 174});
    glow->SetRenderAlpha(0);
    band = image("Band", PixelSprites::Solid(), 3, 3, {324, 6});
    shine = image("Shine", PixelSprites::Solid(), 3, 3, {36, 6});
    shine->SetRenderAlpha(0.85f);
    shine->SetEnabled(false);
    iconBox = Node::CreateRect("Icon", node);
    Place(*iconBox, Margin, Margin, {48, 48});
    corner = image("Corner", nullptr, 9, 36, {24, 24});

    title = text("Title", TextRole::Heading, TextAnchor::MiddleLeft, TitleInk);
    Place(title->GetNode(), 69, 15, {TitleWidth + Slack, UiFonts::LineHeight(TextRole::Heading)});
    effect = text("Effect", TextRole::Small, TextAnchor::UpperLeft, UiKit::EffectInk);
    effect->SetWrap(true);
    effect->SetCut(true);
    description = text("Desc", TextRole::Small, TextAnchor::UpperLeft, DescriptionInk);
    description->SetColorTags(true);
    rarity = text("Rarity", UiFonts::Fine(), TextAnchor::LowerRight, Color::White());
    UiKit::Hang(rarity->GetNode(), {1, 0}, {-Margin, RarityBottom}, {120, UiFonts::LineHeight(UiFonts::Fine())});
    if (!Platform::IsMobile()) BuildKey(label);
}

// The number that picks it.
void BoonCard::BuildKey(const std::string& label) {
    constexpr float size = 33;
    Image* key = UiKit::MakePlate(&GetNode(), "Key", PixelSprites::Pill(), KeyPlate);
    Place(key->GetNode(), Margin, FootTop, {size, size});
    Label* digit = UiKit::MakeText(&key->GetNode(), label, TextRole::Caption, TextAnchor::UpperLeft, KeyInk);
    UiFonts::ApplyFor(digit, TextRole::Caption, "en");  // whose digits fill the key
    const float width = std::ceil(digit->PreferredWidth()), height = digit->LineHeight();
    Place(digit->GetNode(), std::max(0.f, UiMotion::SnapDown((size - width) / 2)), UiMotion::Snap((size - height) / 2), {width + Slack, height});
}

void BoonCard::Fill(const BoonDef& card) {
    def = &card;
    const Color ink = BoonSystem::RarityColor(card.rarity);
    band->SetColor(ink);
    PixelIcon::Fit(iconBox, BoonSystem::Icon(&card), 3);
    Sprite* badge = nullptr;
    corner->SetEnabled(BoonSystem::TryCorner(&card, badge));
    corner->SetSprite(badge);

    title->SetText(card.Name());
    FitTitle(true);
    rarity->SetText(BoonSystem::RarityName(card.rarity));
    rarity->SetColor(ink);
    FillBody(BoonSystem::EffectLine(&card));
}

void BoonCard::FitTitle(bool large) {
    for (TextRole role : {TextRole::Heading, TextRole::Label, TextRole::Small, TextRole::Caption}) {
        if (role == TextRole::Heading && !large) continue;
        UiFonts::Apply(title, role);
        titleLarge = role == TextRole::Heading;
        if (title->PreferredWidth() <= TitleWidth) break;
    }
}

void BoonCard::NarrowTitle() {
    if (titleLarge) FitTitle(false);
}

void BoonCard::FillBody(const std::string& line) {
    effectLine = line;
    effect->SetText(line);
    const float height = FitEffect(), below = BodyTop + height;
    rarity->GetNode().SetActive(below <= BodyBottom + 2 * Slack);  // else only the band's colour tells it
    rarity->GetNode().SetAnchoredPosition({-Margin, RarityBottom});
    if (FitDescription(below) || height > UiFonts::LineHeight(TextRole::Small)) return;
    // High letters: the lines move together, if that makes room for all three.
    rarity->GetNode().SetAnchoredPosition({-Margin, RarityBottom - UiMotion::Texel});
    if (FitDescription(below - 2 * UiMotion::Texel)) effect->GetNode().SetAnchoredPosition({Margin, 2 * UiMotion::Texel - BodyTop});
    else rarity->GetNode().SetAnchoredPosition({-Margin, RarityBottom});
}

// In small letters, or in finer ones when that saves a line or the rarity below. Answers its height.
float BoonCard::FitEffect() {
    const auto linesIn = [&](TextRole role) {
        UiFonts::Apply(effect, role);
        return effect->LineCount(InnerWidth);
    };
    TextRole role = TextRole::Small;
    int lines = linesIn(role);
    const auto tooLow = [&] { return BodyTop + UiFonts::LineHeight(role) * float(lines) > BodyBottom + Slack; };
    if (lines > 1) {
        const int finer = linesIn(UiFonts::Fine());
        if (finer == 1 || tooLow()) {
            role = UiFonts::Fine();
            lines = finer;
        }
        if (tooLow()) {
            role = TextRole::Caption;
            lines = linesIn(role);
        }
    }
    UiFonts::Apply(effect, role);
    const float height = UiFonts::LineHeight(role) * float(std::min(lines, MostEffectLines));
    Place(effect->GetNode(), Margin, BodyTop, {InnerWidth + Slack, height + Slack});
    return height;
}

// One line in what is left below the effect, clear of the rarity. Its letters count there, not the space between lines.
bool BoonCard::FitDescription(float top) {
    description->GetNode().SetActive(true);
    description->SetText(def->Desc());
    const float rarityTop = Size.y - rarity->GetNode().AnchoredPosition().y
                            - (UiFonts::LineHeight(UiFonts::Fine()) + float(UiFonts::Size(UiFonts::Fine()))) / 2 - UiMotion::Texel;
    for (TextRole role : {TextRole::Small, TextRole::Caption}) {
        UiFonts::Apply(description, role);
        const float letters = float(UiFonts::Size(role)), line = UiFonts::LineHeight(role);
        const float y = std::min(top, UiMotion::SnapDown(std::min(BodyBottom, rarityTop) - (line + letters) / 2));
        if (letters > effect->Size() || y < top - 2 * UiMotion::Texel || description->PreferredWidth() > InnerWidth) continue;
        Place(description->GetNode(), Margin, y, {InnerWidth + Slack, line + Slack});
        description->SetText(Glossary::Mark(description->GetText()));
        return true;
    }
    description->GetNode().SetActive(false);
    return false;
}

void BoonCard::RefreshRoom() {
    if (!live || !BoonSystem::HasLimit(def->effect)) return;
    if (const std::string line = BoonSystem::EffectLine(def); line != effectLine) FillBody(line);
}

bool BoonCard::Legendary() const { return def && def->rarity == BoonRarity::Legendary; }

Sprite* BoonCard::IconSprite() const { return PixelIcon::Art(iconBox)->GetSprite(); }
Sprite* BoonCard::CornerSprite() const { return corner->EnabledSelf() ? corner->GetSprite() : nullptr; }
Vec2 BoonCard::IconOnScreen() const { return iconBox->WorldRect().Centre(); }
void BoonCard::HideIcon() {
    PixelIcon::Art(iconBox)->SetEnabled(false);
    corner->SetEnabled(false);
}

} // namespace Marrowvane
