// The title: where the game begins.

#include "game/Scenes.h"

#include "engine/core/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "game/title/art/TitleBackgroundFitter.h"
#include "game/title/art/TitleCutleryInteractor.h"
#include "game/title/art/TitleLayout.h"
#include "game/title/art/TitleLogoGlints.h"
#include "game/title/art/TitleLogoMotion.h"
#include "game/title/art/TitleLookController.h"
#include "game/title/art/TitleSparkleEmitter.h"
#include "game/title/menu/TitleSceneController.h"
#include "game/title/waves/TitleFruitWaves.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/text/Loc.h"
#include "game/ui/text/LocalizedText.h"

namespace Marrowvane {
namespace {

constexpr float Pixel = TitleSceneController::CanvasPerPixel;

// Of the title's large letters: as many canvas units a font pixel as leave the text room on its button.
void FitText(Label* label, float width) {
    // The font has to be set before the loop, since the width measured there depends on it.
    const TextRole role = TextRole::Heading;
    label->SetFont(UiFonts::Get(role));
    float pixel = Pixel;
    for (; pixel > 2; --pixel) {
        label->SetSize(pixel * float(UiFonts::Em(role)));
        if (label->PreferredWidth() <= width) break;
    }
    label->GetNode().Add<PixelOutline>()->Configure({0.16f, 0.06f, 0.1f}, pixel, {0, -pixel});
}

// A fully transparent image is the button itself and takes the pointer. The plate and then the
// text are its children, so the letters lie above the plate, and what is seen can move without
// moving the hit area. x is measured from the middle of the canvas's lower edge, and the button
// stands 20 units above that edge.
Button* MakeButton(Canvas* canvas, const char* name, const char* key, const char* plate, float x) {
    constexpr float y = 20, room = 50;
    auto* sprite = Assets::Load<Sprite>(plate);
    Image* hit = UiKit::MakeImage(&canvas->GetNode(), name, nullptr, {1, 1, 1, 0});
    hit->takesPointers = true;
    Node& node = hit->GetNode();
    node.SetAnchor({0.5f, 0});
    node.SetPivot({0.5f, 0});
    node.SetAnchoredPosition({x, y});
    Image* face = UiKit::MakeImage(&node, "Plate", sprite, Color::White());
    face->SetNativeSize();
    // The hit area copies the plate's native size, so SetNativeSize has to run before. FitText
    // below reads this width as well: a plate 400 units wide leaves 400 - 50 = 350 for the
    // letters.
    node.SetSizeDelta(face->GetNode().SizeDelta());
    Label* label = UiKit::MakeText(&node, Loc::T(key), TextRole::Heading, TextAnchor::MiddleCenter, UiKit::TitleInk);
    label->GetNode().Stretch(0, 4 * Pixel, 0, 0);  // the biscuit's edge stays free
    label->GetNode().Add<LocalizedText>()->key = key;
    FitText(label, node.SizeDelta().x - room);
    auto* button = node.Add<Button>();
    button->target = hit;
    return button;
}

void AddMenu() {
    // Start stands at 790, Options one pitch to its left at 475 and Quit at -790, the mirror image
    // of Start.
    constexpr float right = 790, pitch = 315;
    Canvas* canvas = Canvas::Make("Title Canvas", 10);
    canvas->GetNode().Get<CanvasScaler>()->SetWithScreen({1920, 1080}, 1);
    // The menu's buttons aren't assigned yet while Add runs, so the controller can't use them in
    // anything that happens during that call.
    auto* menu = Node::Create("Title Menu")->Add<TitleSceneController>();
    menu->startButton = MakeButton(canvas, "Start Button", "title.start", "Art/Title/start", right);
    menu->optionsButton = MakeButton(canvas, "Options Button", "title.options", "Art/Title/button", right - pitch);
    menu->quitButton = MakeButton(canvas, "Quit Button", "title.quit", "Art/Title/button", -right);
}

Node* AddLogo() {
    auto* logo = Node::Create("Logo")->Add<SpriteRenderer>();
    logo->SetSprite(Assets::Load<Sprite>("Art/Title/logo"));
    logo->SetOrder(20);
    logo->GetNode().SetPosition(TitleLayout::ToWorld(192, 66));
    logo->GetNode().Add<TitleLogoMotion>();
    // The glints hang on the logo's node, so they follow it when it moves.
    Node::Create("Glints", &logo->GetNode())->Add<TitleLogoGlints>();
    return &logo->GetNode();
}

void AddCutlery() {
    auto* field = Node::Create("Cutlery")->Add<TitleCutleryField>();
    // The order of the names is the order of cutlerySprites, so a new piece in the middle shifts
    // the index of those after it.
    for (const char* piece : {"fork", "spatula", "knife", "kunai", "machete", "chainsaw", "trident"}) {
        auto* texture = Assets::Load<Texture>(std::string("Art/Cutlery/") + piece);
        field->cutlerySprites.push_back(Sprite::Create(texture, {0.5f, 0.5f}, TitleLayout::PixelsPerUnit));
    }
    field->impactClip = Assets::Load<Clip>("Sfx/clink");
    field->GetNode().SetPosition({0, 0, 1});  // behind the sea, whose order it shares
    field->GetNode().Add<TitleCutleryInteractor>();
}

} // namespace

// The camera has to come first: the backdrop's fitter takes Camera::Main() once, in Created, and
// without one it would never fit itself to the view. The look controller is handed the backdrop,
// the logo and the waves as they are made.
void BuildTitleScene() {
    AddMainCamera();
    auto* look = Node::Create("Title Look")->Add<TitleLookController>();
    look->background = Node::Create("Backdrop")->Add<TitleBackgroundFitter>();
    look->logo = AddLogo();
    look->waves = Node::Create("Fruit Waves")->Add<TitleFruitWaves>();
    Node::Create("Sparkles")->Add<TitleSparkleEmitter>();
    AddCutlery();
    AddMenu();
}

} // namespace Marrowvane
