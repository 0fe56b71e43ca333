// Everything that windows are made of, side by side: to look at after every change, and as a picture test.

#include "Scenes.h"
#include "hud/HudTip.h"
#include "kit/AutoSwitch.h"
#include "kit/ClickFirstScrollRect.h"
#include "kit/CounterText.h"
#include "kit/Mulberry.h"
#include "kit/PixelSprites.h"
#include "kit/RunningBorder.h"
#include "kit/TexelArt.h"
#include "kit/UiHush.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"

namespace Marrowvane {
namespace {

constexpr float ColumnWidth = 540, Gap = 24;

Node* Column(Node* parent, int index, std::string_view title) {
    Node* panel = UiKit::MakePanel(parent, std::string(title), ColumnWidth, {36, 36, 30, 36}, 12);
    panel->SetAnchoredPosition({float(index - 1) * (ColumnWidth + Gap), 0});
    UiKit::MakeLine(panel, title, TextRole::Title, TextAnchor::MiddleCenter, UiKit::TitleInk);
    UiKit::MakeRule(panel);
    return panel;
}

// A counter that always has somewhere to roll to.
class Rolling final : public Component {
public:
    void Update() override {
        auto* counter = Get<CounterText>();
        if (counter->Shown() != counter->Target()) return;
        value = value > 1e12 ? 15 : value * 37;
        counter->Set(value);
    }
private:
    double value = 15;
};

// A tip beside its button for as long as it is hovered.
class Tipped final : public Component {
public:
    void PointerEnter(PointerEvent&) override { HudTip::Show(this, &GetNode(), HudTip::Side::Right, "Jam pot", "Hold it to begin anew.\nThe jam stays."); }
    void PointerExit(PointerEvent&) override { HudTip::Hide(this); }
};

// What effects draw into a pixel layer.
class Painter final : public Component {
public:
    void Created() override { layer = TexelLayer::Create(&GetNode(), "Texels", TexelLayer::Kind::Overlay, 20); }
    void LateUpdate() override {
        if (!layer->Begin()) return;
        const float t = float(Repeat(Time::Real(), 2.0)) / 2;
        const Vec2 at{float(layer->Width()) / 2, float(layer->Height()) - 26};
        TexelArt::Ring(*layer, at.x, at.y, 10 + 14 * t, 5 + 7 * t, 2, {255, 214, 92}, 1 - t);
        TexelArt::Blob(*layer, at.x, at.y, 8, 5, {226, 74, 74}, 0.7f);
        Mulberry chance(7);
        for (const auto& cell : TexelArt::Raster(TexelArt::BoltPath({at.x - 60, at.y}, {at.x - 20, at.y}, 0.25f, 3, [&] { return chance.Next(); })))
            layer->Put(cell.x, cell.y, TexelArt::Mix({255, 255, 255}, {110, 170, 255}, cell.f));
    }
private:
    Ref<TexelLayer> layer;
};

void FillControls(Node* panel) {
    static bool on = true, off = false;
    const auto row = [&](float height) { return UiKit::MakeRow(panel, "Row", height, 12); };
    Node* buttons = row(72);
    UiKit::MakeButton(buttons, "Buy", [] {}, UiKit::ButtonKind::Primary)->GetNode().Add<Tipped>();
    UiKit::MakeButton(buttons, "Later", [] {}, UiKit::ButtonKind::Neutral);
    UiKit::MakeButton(buttons, "Delete", [] {}, UiKit::ButtonKind::Danger);
    Node* more = row(60);
    UiKit::MakeButton(more, "Sold out", [] {}, UiKit::ButtonKind::Primary, TextRole::Body)->SetInteractable(false);
    Button* gone = UiKit::MakeButton(more, "Dissolve", {}, UiKit::ButtonKind::Neutral, TextRole::Body);
    gone->OnClick.Add(gone, [gone] { DitherDissolve::Run(&gone->GetNode(), 0.6f); });
    Node* switches = row(54);
    AutoSwitch::Create(switches, "On", "Auto-buy", TextRole::Small, {240, 54}, [] { return on; }, [](bool v) { on = v; })->Border()->Running = true;
    AutoSwitch::Create(switches, "Off", "Upgrades", TextRole::Small, {240, 54}, [] { return off; }, [](bool v) { off = v; });
    UiKit::MakeRule(panel);
    for (auto [text, role, ink] : {std::tuple{"Heading  1.5K", TextRole::Heading, UiKit::TitleInk}, {"Body, short and warm", TextRole::Body, UiKit::BodyInk},
                                   {"Small print 0123456789", TextRole::Small, UiKit::DimInk}, {"한글도 또렷하게", TextRole::Body, UiKit::BodyInk}})
        UiKit::MakeLine(panel, text, role, TextAnchor::MiddleLeft, ink);
    Label* counter = UiKit::MakeLine(panel, "", TextRole::Number, TextAnchor::MiddleCenter, UiKit::GoldInk);
    counter->GetNode().Add<CounterText>()->SetPrefix("Gold ");
    counter->GetNode().Add<Rolling>();
    UiFonts::Outline(UiKit::MakeLine(panel, "+12.5K", TextRole::Hero, TextAnchor::MiddleCenter, UiKit::GoldInk), {0.1f, 0.05f, 0.05f}, TextRole::Hero);
}

void FillPictures(Node* panel) {
    auto* grid = Node::CreateRect("Pictures", panel)->Add<GridLayout>();
    grid->cell = {66, 66};
    grid->columns = 7;
    for (Sprite* sprite : {PixelSprites::Plate(), PixelSprites::PlateFlat(), PixelSprites::Inset(), PixelSprites::Socket(), PixelSprites::SocketDashed(),
                           PixelSprites::Plus(), PixelSprites::KeyCap(), PixelSprites::KeyCapDown(), PixelSprites::MouseBody(), PixelSprites::MouseLeft(),
                           PixelSprites::MouseWheel(), PixelSprites::Frame1(), PixelSprites::Dot(), PixelSprites::Pill(), PixelSprites::ArrowRight(),
                           PixelSprites::ArrowDown(), PixelSprites::Pause(), PixelSprites::Lock(), PixelSprites::Cross(), PixelSprites::Check(),
                           PixelSprites::Bracket(), PixelSprites::TailDown(), PixelSprites::TailUp(), PixelSprites::Pip(), PixelSprites::PipEmpty(),
                           UiSprites::SkinCoin(), UiSprites::Circle(), PixelRays::Get()}) {
        Node* box = Node::CreateRect("Box", &grid->GetNode());
        box->SetSizeDelta({60, 60});
        Image* art = PixelIcon::Art(box);
        art->SetSprite(sprite);
        art->GetNode().SetSizeDelta(sprite ? sprite->PixelRect().Size() * (sprite->PixelRect().width > 40 ? 0.5f : 3.f) : Vec2{});
    }
    UiKit::MakeRule(panel);
    Node* plates = UiKit::MakeRow(panel, "Plates", 90, 12);
    for (Sprite* skin : {UiSprites::SkinPanelInset(), UiSprites::SkinHeading()})
        UiSprites::Paint(UiKit::MakeImage(plates, "Plate", nullptr, {}), skin, PixelSprites::Inset(), UiKit::RowColor);
    UiSprites::Paint(UiKit::MakeImage(plates, "Pixel plate", nullptr, {}), nullptr, PixelSprites::Plate(), PixelSprites::PlateTint({0.35f, 0.6f, 0.45f}));
    UiSprites::Paint(UiKit::MakeImage(plates, "Socket", nullptr, {}), nullptr, PixelSprites::Socket(), {0.8f, 0.5f, 0.4f});
}

void FillList(Node* panel) {
    Node* list = Node::CreateRect("List", panel);
    list->Add<LayoutElement>()->preferredHeight = 480;
    UiSprites::Paint(list->Add<Image>(), UiSprites::SkinPanelInset(), PixelSprites::Inset(), UiKit::RowColor);
    Node* viewport = Node::CreateRect("Viewport", list);
    viewport->Stretch(12, 12, 12, 12);
    viewport->Add<RectClip>();
    Node* content = Node::CreateRect("Content", viewport);
    content->SetAnchors({0, 1}, {1, 1});
    content->SetPivot({0.5f, 1});
    content->SetSizeDelta({0, 0});
    auto* layout = content->Add<LinearLayout>();
    layout->spacing = 6;
    layout->expandWidth = true;
    content->Add<FitToContent>()->height = true;
    for (int i = 1; i <= 20; ++i) {
        Button* button = UiKit::MakeButton(content, "Row " + std::to_string(i), [] {}, UiKit::ButtonKind::Neutral, TextRole::Body);
        auto* element = button->GetNode().Get<LayoutElement>();
        element->preferredHeight = 60;
        element->Changed();
    }
    auto* scroll = list->Add<ClickFirstScrollRect>();
    scroll->viewport = viewport;
    scroll->content = content;
    scroll->EnableTouchInertia();
}

} // namespace

void BuildGalleryScene() {
    AddMainCamera();
    Node* host = Node::CreateRect("Gallery");
    UiKit::MakeOverlayCanvas(host, 0, true);
    Image* ground = UiKit::MakeImage(host, "Ground", PixelSprites::GridDot(), {1, 1, 1, 0.15f});
    ground->SetType(Image::Type::Tiled);
    ground->GetNode().Stretch();
    FillControls(Column(host, 0, "Controls"));
    FillPictures(Column(host, 1, "Pictures"));
    FillList(Column(host, 2, "List"));
    Node::Create("Painter")->Add<Painter>();
}

} // namespace Marrowvane
