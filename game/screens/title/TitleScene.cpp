// The title: where the game begins.

#include "Scenes.h"

#include "engine/core/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "effects/ScreenFx.h"
#include "kit/UiKit.h"
#include "text/Loc.h"
#include "text/LocalizedText.h"
#include "title/art/TitleBackgroundFitter.h"
#include "title/art/TitleCutleryInteractor.h"
#include "title/art/TitleLayout.h"
#include "title/art/TitleLogoGlints.h"
#include "title/art/TitleLogoMotion.h"
#include "title/art/TitleLookController.h"
#include "title/art/TitleSparkleEmitter.h"
#include "title/menu/TitleSceneController.h"
#include "title/waves/TitleFruitWaves.h"

namespace Marrowvane {
namespace {

constexpr float Pixel = TitleSceneController::CanvasPerPixel;

// The button is an unseen image that takes the pointer; the plate and the label hang below it and
// follow its size. The anchor and the pivot are at the middle of the lower edge, so y is the
// distance from the bottom of the canvas. Each button gets the same place here.
Button* MakeButton(Canvas* canvas, const char* name, const char* key, const char* plate) {
    constexpr float y = 20;
    auto* sprite = Assets::Load<Sprite>(plate);
    Image* hit = UiKit::MakeImage(&canvas->GetNode(), name, nullptr, {1, 1, 1, 0});
    hit->takesPointers = true;
    Node& node = hit->GetNode();
    node.SetAnchor({0.5f, 0});
    node.SetPivot({0.5f, 0});
    node.SetAnchoredPosition({0, y});
    Image* face = UiKit::MakeImage(&node, "Plate", sprite, Color::White());
    face->SetNativeSize();
    // The plate's natural size has to be handed to the parent before Stretch ties the plate to it.
    // From then on a change of the parent's width carries over to the plate, whose sliced type
    // keeps the corners in shape.
    node.SetSizeDelta(face->GetNode().SizeDelta());
    face->SetType(Image::Type::Sliced);  // narrow screens have narrower ones
    face->GetNode().Stretch();
    Label* label = UiKit::MakeText(&node, Loc::T(key), TextRole::Heading, TextAnchor::MiddleCenter, UiKit::TitleInk);
    label->GetNode().Stretch(0, 4 * Pixel, 0, 0);  // the biscuit's edge stays free
    // The label is made with today's wording, and the key stays with it so that the text can be
    // looked up again.
    label->GetNode().Add<LocalizedText>()->key = key;
    auto* button = node.Add<Button>();
    button->target = hit;
    return button;
}

// The buttons belong to the canvas, the controller sits on a node of its own and gets pointers to
// them. All three have to be set here, as nothing else in this function links the two.
void AddMenu() {
    Canvas* canvas = Canvas::Make("Title Canvas", 10);
    // Relies on Canvas::Make putting a CanvasScaler on the node, since the result is used at once.
    canvas->GetNode().Get<CanvasScaler>()->SetWithScreen({1920, 1080}, 1);
    auto* menu = Node::Create("Title Menu")->Add<TitleSceneController>();
    menu->startButton = MakeButton(canvas, "Start Button", "title.start", "Art/Title/start");
    menu->optionsButton = MakeButton(canvas, "Options Button", "title.options", "Art/Title/button");
    menu->quitButton = MakeButton(canvas, "Quit Button", "title.quit", "Art/Title/button");
    Node::Create("Screen Words")->Add<ScreenFx>();
}

// Returns the logo's node, which the look controller needs. The glints are its child, so they move
// along with it.
Node* AddLogo() {
    auto* logo = Node::Create("Logo")->Add<SpriteRenderer>();
    logo->SetSprite(Assets::Load<Sprite>("Art/Title/logo"));
    logo->SetOrder(20);
    logo->GetNode().SetPosition(TitleLayout::ToWorld(192, 66));
    logo->GetNode().Add<TitleLogoMotion>();
    Node::Create("Glints", &logo->GetNode())->Add<TitleLogoGlints>();
    return &logo->GetNode();
}

void AddCutlery() {
    auto* field = Node::Create("Cutlery")->Add<TitleCutleryField>();
    for (const char* piece : {"fork", "spatula", "knife", "kunai", "machete", "chainsaw", "trident"}) {
        // The sprites are cut from plain textures with the pivot in the middle, so a piece turns
        // about its centre. The names must match the files under Art/Cutlery.
        auto* texture = Assets::Load<Texture>(std::string("Art/Cutlery/") + piece);
        field->cutlerySprites.push_back(Sprite::Create(texture, {0.5f, 0.5f}, TitleLayout::PixelsPerUnit));
    }
    field->impactClip = Assets::Load<Clip>("Sfx/clink");
    field->GetNode().SetPosition({0, 0, 1});  // behind the sea, whose order it shares
    field->GetNode().Add<TitleCutleryInteractor>();
}

} // namespace

// Creates the title's nodes and links them by plain pointers. The look controller holds the
// backdrop, the logo and the waves; the sparkles, the cutlery and the menu get no link to it here.
void BuildTitleScene() {
    AddMainCamera();
    auto* look = Node::Create("Title Look")->Add<TitleLookController>();
    look->background = Node::Create("Backdrop")->Add<TitleBackgroundFitter>();
    look->logo = AddLogo();
    look->waves = Node::Create("Fruit Waves")->Add<TitleFruitWaves>();
    // Must come after the waves are made, or the backdrop would be given a pointer that isn't set
    // yet. Both now share the same waves.
    look->background->waves = look->waves;
    Node::Create("Sparkles")->Add<TitleSparkleEmitter>();
    AddCutlery();
    AddMenu();
}

} // namespace Marrowvane
