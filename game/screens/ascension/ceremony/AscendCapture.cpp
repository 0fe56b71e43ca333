/*
 * Splits the last picture of a run into parts over two calls. Take draws the world twice, without
 * the cutlery and with nothing else, asks for both pictures to be read back, and meanwhile
 * collects boxes for the pieces, panels, interface and companion. Finish waits for the pictures if
 * it must and hands everything to AscendLayers, which fills shell and ids. If Take had no frame,
 * target or camera, there are no readings, and Finish does nothing. Boxes are in pixels of the
 * screen from its upper left corner, whereas the camera and the canvas count upwards from the
 * bottom.
 */
#include "ascension/ceremony/AscendCapture.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Stage.h"
#include "engine/device/Device.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"
#include "companion/HamsterCompanion.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutleryShadowBatch.h"
#include "hud/KitchenStripController.h"
#include "hud/RightPanelController.h"
#include "minions/MiniFruitController.h"

namespace Marrowvane {

namespace {

constexpr int CutleryLayer = 31;  // of the cameras; nothing else uses it
constexpr int PieceMargin = 2, MostUiPieces = 250;
constexpr float LargestUiPiece = 0.045f;  // as a share of the screen
constexpr const char* NameplateName = "DiVirNameplate";

// The pieces stand in a layer of their own as long as this lives, and each one casts its shadow by itself.
class CutleryApart {
public:
    CutleryApart() { CutleryShadowBatch::Suspend(); }
    ~CutleryApart() {
        for (const auto& [node, layer] : moved) node->layer = layer;
        CutleryShadowBatch::Resume();
    }
    void Add(const Renderer& renderer) {
        Node& node = renderer.GetNode();
        // Several renderers may share a node. Noting it a second time would record CutleryLayer as
        // its old layer, and the destructor would then leave it there.
        if (node.layer == CutleryLayer) return;
        moved.emplace_back(&node, node.layer);
        node.layer = CutleryLayer;
    }

private:
    std::vector<std::pair<Node*, int>> moved;
};

Texture* CreateLikeScreen(int width, int height) {
    Texture* made = Texture::CreateTarget(width, height);
    if (made) made->likeScreen = true;
    return made;
}

} // namespace

void AscendCapture::Take(Texture* frame) {
    startTime = Time::Real();
    cover = frame;
    width = frame ? frame->Width() : Screen::Width();
    height = frame ? frame->Height() : Screen::Height();
    pot.Read({float(width), float(height)});
    if (!frame) return;
    DrawWorld();
    FindShells();
    // The order matters: FindUiPieces and FindCompanion look their nodes up in seen, and
    // FindCompanion needs the companionArt that FindUiPieces sets.
    FindSeen();
    FindUiPieces();
    FindCompanion();
    seen.clear();
}

// --- The world ---

void AscendCapture::DrawWorld() {
    // The coarse size is used where it divides both sides evenly, so that one pixel of the world
    // covers a whole block of the screen: 1920 x 1080 with 4 gives 480 x 270, but 1366 x 768 stays
    // as it is.
    const int divisor = std::max(1, Camera::worldDivisor), coarse = width % divisor == 0 && height % divisor == 0 ? divisor : 1;
    field = CreateLikeScreen(width / coarse, height / coarse);
    cutlery = CreateLikeScreen(width / coarse, height / coarse);
    Camera* camera = Camera::Main();
    if (!field || !cutlery || !camera) return;
    field->name = "AscendField";
    cutlery->name = "AscendCut";

    // Has to live until both pictures are rendered; at the end of the method it puts the nodes
    // back into their layers.
    CutleryApart apart;
    const auto add = [&](const Component* piece) {
        if (!piece || !piece->ActiveAndEnabled()) return;
        Rect bounds;
        bool any = false;
        for (const Renderer* renderer : piece->GetNode().AllInChildren<Renderer>(true)) {
            // Renderers that are switched off change their layer too, but don't widen the bounds.
            apart.Add(*renderer);
            if (!renderer->ActiveAndEnabled()) continue;
            const Rect own = renderer->WorldBounds();
            bounds = any ? bounds.With(own) : own;
            any = true;
        }
        const Vec2 low = camera->WorldToScreen(bounds.Min()), high = camera->WorldToScreen(bounds.Max());
        // Turned over to count from the top: on 1080 rows, a piece from 100 to 200 above the
        // bottom gets top 878 and bottom 982, margins included.
        const int left = FloorToInt(low.x) - PieceMargin, top = height - CeilToInt(high.y) - PieceMargin;
        const int right = CeilToInt(high.x) + PieceMargin, bottom = height - FloorToInt(low.y) + PieceMargin;
        if (any && right >= 0 && bottom >= 0 && left <= width && top <= height) pieces.push_back({left, top, right - left, bottom - top});
    };
    for (const CutleryInstance* piece : CutleryInstance::Active) add(piece);
    for (const MiniFruitController* minion : MiniFruitController::All) add(minion);

    // The camera is the game's own, so whatever the two renderings change is kept here and put
    // back after them.
    const Ref<Texture> target = camera->target;
    const std::uint32_t layers = camera->layers;
    const Color background = camera->background;
    const Camera::Clear clear = camera->clear;
    camera->layers = layers & ~(1u << CutleryLayer);
    camera->target = field.Get();
    camera->Render();
    camera->layers = 1u << CutleryLayer;
    // A clear background leaves the pixels without cutlery transparent.
    camera->background = Color::Clear();
    camera->clear = Camera::Clear::Color;
    camera->target = cutlery.Get();
    camera->Render();
    camera->target = target;
    camera->layers = layers;
    camera->background = background;
    camera->clear = clear;

    fieldRead = Picture::ReadLater(*field);
    cutleryRead = Picture::ReadLater(*cutlery);
}

// --- The interface ---

PixelBox AscendCapture::BoxOf(const Rect& on) const {
    // Rounded outwards, so that a pixel touched in part is inside: 10.4 to 20.2 becomes left 10
    // and width 11.
    const int left = FloorToInt(on.Left()), top = FloorToInt(float(height) - on.Top());
    return {left, top, CeilToInt(on.Right()) - left, CeilToInt(float(height) - on.Bottom()) - top};
}

void AscendCapture::FindShells() {
    const auto add = [&](const Component* panel) {
        if (!panel || !panel->GetNode().Active()) return;
        if (const PixelBox box = BoxOf(panel->GetNode().WorldRect()); !box.Empty()) shells.push_back(box);
    };
    add(FindFirst<KitchenStripController>());
    add(RightPanelController::Instance);
}

// What each node and all below it cover together. A text may be wider than its rectangle, and a bar's words stand around it.
// Clear pictures that only take presses cover nothing.
void AscendCapture::FindSeen() {
    constexpr float faintest = 0.02f;
    Stage::ForVisible([&](const Stage::Sight& sight) {
        if (sight.alpha * sight.graphic.GetColor().a <= faintest) return;
        // Each ancestor grows by what is seen, up to the root. A node that is missing from the map
        // therefore shows nothing, and neither does anything below it.
        for (const Node* node = &sight.graphic.GetNode(); node; node = node->Parent()) {
            const auto [found, isNew] = seen.try_emplace(node, sight.seen);
            if (!isNew) found->second = found->second.With(sight.seen);
        }
    });
}

void AscendCapture::FindUiPieces() {
    if (const HamsterCompanion* companion = HamsterCompanion::Instance) companionArt = companion->ArtRoot();
    const auto* strip = FindFirst<KitchenStripController>();
    const Canvas* host = strip ? strip->HostCanvas() : nullptr;
    const Canvas* main = host ? host->Root() : nullptr;
    if (main) CollectUi(main->GetNode());
    // A strip under the main canvas has been reached by the walk above; a second walk would list
    // its pieces twice.
    if (strip && !(main && strip->GetNode().IsUnder(&main->GetNode()))) CollectUi(strip->GetNode());
}

// Whatever is small enough is a piece by itself.
void AscendCapture::CollectUi(const Node& node) {
    const auto found = seen.find(&node);
    if (found == seen.end()) return;
    // Of the companion, the nameplate alone can become a piece of the interface; FindCompanion
    // takes the rest.
    if (&node == companionArt.Get()) {
        if (const Node* plate = node.Find(NameplateName)) CollectUi(*plate);
        return;
    }
    const PixelBox box = BoxOf(found->second);
    // On 1920 x 1080 the limit is 93312 pixels: 300 x 300 is one piece, 320 x 300 is divided into
    // its children.
    const bool tooLarge = float(box.width) * float(box.height) > LargestUiPiece * float(width) * float(height);
    // A node that holds the companion is divided however small it is, or the hamster would become
    // part of a piece. A node that is too large and has no children adds nothing.
    if (!tooLarge && !(companionArt && companionArt->IsUnder(&node))) return AddUiPiece(box);
    for (int i = 0; i < node.ChildCount(); ++i) CollectUi(*node.Child(i));
}

void AscendCapture::AddUiPiece(const PixelBox& box) {
    if (!box.Empty() && int(uiPieces.size()) < MostUiPieces) uiPieces.push_back(box);
}

void AscendCapture::FindCompanion() {
    if (!companionArt) return;
    const Node* plate = companionArt->Find(NameplateName);
    // A hamster that is away from home is part of the table.
    const Node* away = HamsterCompanion::Instance->AtHome() ? nullptr : HamsterCompanion::Instance->HamsterRect();
    for (const Graphic* graphic : companionArt->AllInChildren<Graphic>())
        if (const Node& node = graphic->GetNode();
            seen.contains(&node) && !(plate && node.IsUnder(plate)) && !(away && node.IsUnder(away)))
            AddCompanion(*graphic);
}

// Its rows of opaque texels, as they lie on the screen.
void AscendCapture::AddCompanion(const Graphic& graphic) {
    const auto* image = dynamic_cast<const Image*>(&graphic);
    const Texture* texture = graphic.MainTexture();
    const Node& node = graphic.GetNode();
    // Without readable texels the whole rectangle counts as opaque.
    if (!texture || !texture->Readable()) return companionPixels.push_back(BoxOf(node.WorldRect()));
    const Rect texels = image && image->GetSprite() ? image->GetSprite()->PixelRect() : Rect{0, 0, float(texture->Width()), float(texture->Height())};
    const Rect place = node.LocalRect();
    const auto onScreen = [&](int column, int row) {
        return node.ToWorld(place.Min() + Vec2{place.width * float(column) / texels.width, place.height * float(row) / texels.height});
    };
    for (int row = 0; row < int(texels.height); ++row)
        for (int column = 0; column < int(texels.width);) {
            const auto opaque = [&](int at) { return at < int(texels.width) && texture->Pixel(int(texels.x) + at, int(texels.y) + row).a != 0; };
            // Finds the next run: with the texels clear, opaque, opaque, clear, from is 1 and
            // column stops at 3, which gives one box two texels wide. The bound in opaque keeps
            // the run inside the sprite.
            const int from = column++;
            if (!opaque(from)) continue;
            while (opaque(column)) ++column;
            // Two opposite corners; a mirrored node swaps them, hence the min and max below.
            const Vec2 a = onScreen(from, row), b = onScreen(column, row + 1);
            // The 0.01 absorbs rounding errors: an edge at 99.998 counts as 100, where plain
            // rounding down would take in a column of pixels that isn't covered.
            const int left = FloorToInt(std::min(a.x, b.x) + 0.01f), top = FloorToInt(float(height) - std::max(a.y, b.y) + 0.01f);
            companionPixels.push_back({left, top, CeilToInt(std::max(a.x, b.x) - 0.01f) - left, CeilToInt(float(height) - std::min(a.y, b.y) - 0.01f) - top});
        }
}

// --- Taking it apart ---

void AscendCapture::Finish() {
    if (!fieldRead || !cutleryRead) return;
    if (!fieldRead->done || !cutleryRead->done) Picture::FinishReadings();
    // A reading that failed is replaced by reading the target directly, which is why both targets
    // are kept until now.
    const auto pixelsOf = [](const Picture::Reading& reading, const Texture& target) { return reading.failed ? target.ReadBack() : reading.pixels; };
    const std::vector<Color32> world = pixelsOf(*fieldRead, *field), pieceColors = pixelsOf(*cutleryRead, *cutlery);
    // The pixels are held in vectors of their own by now. Without readings, another call returns
    // at once.
    fieldRead = cutleryRead = nullptr;

    shell = Texture::Create(width, height);
    ids = Texture::Create(width, height);
    shell->name = "AscendShell";
    ids->name = "AscendIds";
    // The layers work in the pixels of cover, shell and ids themselves, so Apply has to follow
    // when they are done. The last number is how many pixels of the screen one of the world spans.
    AscendLayers layers{width, height, cover->Pixels(), world, pieceColors, shell->Pixels(), ids->Pixels(), width / field->Width()};
    layers.FindUi(shells);
    layers.EraseCompanion(companionPixels, shells);
    layers.NumberPieces(pieces, uiPieces);
    layers.FillHoles(uiPieces);
    layers.Tighten(pieces, uiPieces);
    rest = layers.Unclaimed(shells);
    for (Texture* texture : {shell.Get(), ids.Get()}) texture->Apply(true);
    cover->Apply();
}

} // namespace Marrowvane
