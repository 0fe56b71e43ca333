/*
 * Owns the canvas of texels and the nodes that show it, and switches between two grids: one for
 * the ceremony, one for the void, with texels of another size. A switch swaps the buffer, then the
 * scale, the image's place, the debris and the broken grid, and tells the void last. Points kept
 * in texels hold just for the grid they were made on, so a switch has to convert them. Drawing
 * goes to the current buffer, and Upload sends that one or its magnified copy to the image.
 */
#include "transcend/stage/TranscendStage.h"

#include "engine/canvas/Pointer.h"
#include "engine/device/Device.h"
#include "kit/LinearBlend.h"
#include "kit/UiKit.h"
#include "kit/UiScale.h"
#include "platform/GameSettings.h"
#include "transcend/void/TranscendVoid.h"

namespace Marrowvane {
namespace {

constexpr float ToastHeight = 78;

// Tells the stage where its canvas was pressed.
class StagePress final : public Component {
public:
    TranscendStage* owner = nullptr;
    void PointerDown(PointerEvent& event) override {
        if (event.button != 0 || !owner || !owner->OnDown) return;
        // Calling a copy keeps the function alive even if the stage that holds the original goes
        // away during the call.
        const auto down = owner->OnDown;  // it may close the stage
        down(event.position);
    }
};

TexelPoint Scaled(TexelPoint p, float k) { return {RoundToInt(float(p.x) * k), RoundToInt(float(p.y) * k)}; }

} // namespace

TranscendStage::TranscendStage()
    : tb(std::make_unique<TexelBuffer>(TexelScene::ScreenColumns(), TexelScene::ScreenRows, "TranscendTexels")), px(TexelScene::ScreenPx()), ceremonyPx(px) {
    // The canvas gives the width here, so the buffer has to be made before this.
    origin = {GW() / 2, OriginRow};
    debrisMask.resize(std::size_t(std::max(1, GW() / StagePasses::Block * (GH() / StagePasses::Block))));
    BuildScene();
    BuildGrid(0, false);
}

TranscendStage::~TranscendStage() { Close(); }

void TranscendStage::Close() {
    if (root) Destroy(root);
}

void TranscendStage::BuildScene() {
    Canvas* canvas = Canvas::Make("TranscendStage", CanvasOrder);
    root = &canvas->GetNode();
    // Since the root survives loads, Close has to destroy it.
    root->KeepOverLoads();
    scaler = root->Get<CanvasScaler>();
    // One texel is Texel units of the canvas, so this scale makes it exactly px screen pixels.
    SetScale(px / Texel);

    Node* texels = Node::CreateRect("Texels", root);
    texels->Stretch();
    image = texels->Add<RawImage>();
    image->SetTexture(tb->Tex());
    // Presses pass through until SetBlocking turns them on; the texts and their group never take
    // them.
    image->takesPointers = false;
    texels->Add<StagePress>()->owner = this;

    uiRoot = Node::CreateRect("Ui", root);
    uiRoot->Stretch();
    uiGroup = uiRoot->Add<CanvasGroup>();
    uiGroup->blocksPointers = uiGroup->interactable = false;

    toast = MakeLabel(root, "Toast", TextRole::Body, TT::Paper, TextAnchor::MiddleCenter);
    UiKit::Hang(toast->GetNode(), {0.5f, 0}, {0, ToastHeight}, {1500, 42});
    toast->GetNode().SetActive(false);
}

void TranscendStage::SetScale(float factor) { scaler->SetConstant(factor); }

Label* TranscendStage::MakeLabel(Node* parent, std::string name, TextRole role, Color32 tone, TextAnchor anchor) {
    Node* node = Node::CreateRect(std::move(name), parent);
    auto* label = node->Add<Label>();
    UiFonts::Apply(label, role);
    label->SetColor(tone);
    label->SetAnchor(anchor);
    label->SetWrap(false);
    label->SetCut(false);
    label->takesPointers = false;
    const bool centred = anchor == TextAnchor::UpperCenter || anchor == TextAnchor::MiddleCenter;
    const bool right = anchor == TextAnchor::UpperRight || anchor == TextAnchor::MiddleRight;
    // Anchored at the top left, so positions count from that corner. The pivot alone aligns the
    // text: as wrapping and cutting are off, it may run beyond the nominal width of 10.
    node->SetAnchor({0, 1});
    node->SetPivot({centred ? 0.5f : right ? 1.f : 0.f, 1});
    node->SetSizeDelta({10, UiFonts::LineHeight(role)});
    return label;
}

// --- Presentation ---

void TranscendStage::Upload() {
    // The magnified copy is shown just while magnified is set and the copy exists. The texture is
    // changed before the upload, and only if it differs.
    TexelBuffer& shown = magnified && magnifiedTb ? *magnifiedTb : *tb;
    if (image->GetTexture() != shown.Tex()) image->SetTexture(shown.Tex());
    shown.Upload();
}

void TranscendStage::FillScreen() {
    // Restores the middle pivot and the stretching, which the void's grid replaces with a fixed
    // size hung from the top left.
    image->GetNode().SetPivot({0.5f, 0.5f});
    image->GetNode().Stretch();
}

Vec2 TranscendStage::TexelOnCanvas(Vec2 texel) const {
    constexpr float rounding = 0.01f;  // the last texels may hang over the screen's edge
    const Vec2 shown = image->GetNode().Size(), share{shown.x / float(GW() * Texel), shown.y / float(GH() * Texel)};
    if (std::abs(share.x - 1) < rounding && std::abs(share.y - 1) < rounding) return TexelToCanvas(texel);
    // When the image is stretched or squeezed, the place moves with it: at a share of 1.25, texel
    // 100 lands at 125. Rounding keeps texts on whole texels.
    return TexelToCanvas({Round(texel.x * share.x), Round(texel.y * share.y)});
}

float TranscendStage::LetterTexel() const {
    constexpr float rounding = 0.01f, most = 8;
    // An image at half its natural height gives 2, so letters of a fixed size cover twice as many
    // texels. The lower bound guards against an image without a height yet.
    const float texel = float(GH() * Texel) / std::max(image->GetNode().Size().y, 1.f);
    return std::abs(texel - 1) < rounding ? 1 : std::min(texel, most);
}

void TranscendStage::SetBlocking(bool on) { image->takesPointers = on; }

void TranscendStage::SetUiAlpha(float alpha) {
    uiGroup->SetAlpha(OverInk(InThirds(alpha)));
}

// Corrects an alpha by the luminance of paper and ink, so that faded texts match their look on the
// dark stage.
float TranscendStage::OverInk(float alpha) { return LinearBlend::Over(alpha, LinearBlend::Lum(TT::Paper), LinearBlend::Lum(TT::Ink)); }

void TranscendStage::Toast(std::string_view text, float seconds) {
    // A new toast replaces the one showing and starts its time anew.
    toast->SetText(text);
    toast->GetNode().SetActive(true);
    toastUntil = Time::Real() + double(seconds);
}

void TranscendStage::TickToast() {
    if (toast->GetNode().ActiveSelf() && Time::Real() >= toastUntil) toast->GetNode().SetActive(false);
}

bool TranscendStage::Flash() { return !GameSettings::ReduceFlashing(); }

void TranscendStage::Pop(TexelBuffer& to, int x, int y, int half, double since) {
    constexpr double StepSeconds = 0.06;
    if (since < 0) return;
    if (since < VoidState::FlashSeconds && Flash()) {
        // Turns a square into its negative; with a half of 5 it is 23 texels wide. Clear texels
        // count as ink and become paper. It is left out when flashing is reduced, and the rings
        // still run.
        const int reach = half + 6;
        for (int py = y - reach; py <= y + reach; ++py)
            for (int px = x - reach; px <= x + reach; ++px) {
                const Color32 there = to.Get(px, py);
                to.Plot(px, py, there.a == 0 || there == TT::Ink ? TT::Paper : TT::Ink);
            }
    }
    // Four rings of 0.06 seconds each, 3 texels wider every time, the last two dimmer.
    const int step = FloorToInt(since / StepSeconds);
    if (step <= 3) to.Ring(x, y, half + 3 * step + 3, step < 2 ? TT::Paper : TT::Mid);
}

// Screen rows count from the bottom, texel rows from the top. On a screen 1080 high, y = 1080
// becomes row 0.
Vec2 TranscendStage::ScreenToTexel(Vec2 screen) const { return Vec2{screen.x, float(Screen::Height()) - screen.y} / px; }

TexelPoint TranscendStage::TexelOf(Vec2 screen) const {
    const Vec2 at = ScreenToTexel(screen);
    // Rounds down rather than towards zero, so a press just left of the canvas gives -1 and not
    // column 0.
    return {FloorToInt(at.x), FloorToInt(at.y)};
}

// --- The pictures ---

void TranscendStage::SetTree(std::unique_ptr<TexelScene> picture, TexelPoint point) {
    tree = std::move(picture);
    centre = {Clamp(point.x, 0, GW() - 1), Clamp(point.y, 0, GH() - 1)};
}

// Passes index a field by the width of the canvas, so one of another size counts as none. The
// picture is not owned and must outlive its use here.
void TranscendStage::SetWorld(const TexelScene* picture) { world = picture && picture->W == GW() && picture->H == GH() ? picture : nullptr; }

// --- The grids ---

void TranscendStage::EnsureVoid() {
    if (theVoid) return;
    // This buffer exists only with the scaled layout; without it ComposeWorld does nothing.
    if (UiScale::Active()) worldTb = std::make_unique<TexelBuffer>(VoidTouchLayout::WorldW, VoidTouchLayout::WorldH, "TranscendWorld");
    theVoid = std::make_unique<TranscendVoid>(*this);
}

void TranscendStage::UseVoidGrid() {
    if (VoidGrid() || !UiScale::Active()) return;
    EnsureVoid();
    theVoid->MeasureForGrid();
    const VoidTouchLayout& layout = theVoid->Touch();
    // The ratio of the old texel size to the new, so it is taken before px changes. From 3 pixels
    // to 4 it is 0.75, and column 320 becomes 240.
    const float k = px / float(layout.scale);
    centre = Scaled(centre, k);
    if (introFrom) introFrom = Scaled(*introFrom, k);
    ShiftDebris(k);

    // From here until tb is filled again there is no current buffer, so nothing that draws or asks
    // for the canvas size may come between.
    ceremonyTb = std::move(tb);
    ceremonyOrigin = origin;
    // The buffer of an earlier visit is used again if the layout still has its size.
    if (!voidTb || voidTb->W != layout.screenWidth || voidTb->H != layout.screenHeight) {
        voidTb = std::make_unique<TexelBuffer>(layout.screenWidth, layout.screenHeight, "TranscendVoidTexels");
    }
    tb = std::move(voidTb);
    px = float(layout.scale);
    origin = theVoid->OriginOnScreen();

    // The last texels may hang over the screen's edge.
    SetScale(px / Texel);
    Node& texels = image->GetNode();
    UiKit::Hang(texels, {0, 1}, {0, 0}, {float(GW() * Texel), float(GH() * Texel)});
    // Raises the toast above the strip the layout keeps free at the bottom.
    toast->GetNode().SetAnchoredPosition({0, float(Texel * (GH() - layout.bottom)) + ToastHeight});
    // The same seed keeps the pattern of shifts; only the plates' borders follow the new size.
    BuildGrid(gridSeed, gridAligned);
    theVoid->OnGridChanged();
}

void TranscendStage::UseCeremonyGrid() {
    if (!VoidGrid()) return;
    const VoidTouchLayout& layout = theVoid->Touch();
    // Read while the void's grid is still in place, as OriginOnPlate converts it from that grid.
    const TexelPoint seen = theVoid->OriginOnScreen();
    voidTb = std::move(tb);
    tb = std::move(ceremonyTb);
    px = ceremonyPx;
    origin = VoidTouchLayout::OriginOnPlate(seen, layout.View(), layout.scale, Screen::Width(), Screen::Height(), GW(), GH(), ceremonyOrigin);

    SetScale(px / Texel);
    FillScreen();
    toast->GetNode().SetAnchoredPosition({0, ToastHeight});
    // A factor of 1 gives shifts of zero, so the pieces return to their own texels.
    ShiftDebris(1);
    BuildGrid(gridSeed, gridAligned);
    theVoid->OnGridChanged();
}

// Six plates, each with its lines shifted a little: the grid looks broken.
void TranscendStage::BuildGrid(int seed, bool aligned) {
    gridSeed = seed;
    gridAligned = aligned;
    // At 640 by 360 the columns part at 213 and 426 and the rows at 180. The last plate takes the
    // remainder, so no gap is left.
    const int columns[] = {0, GW() / 3, 2 * GW() / 3, GW()}, rows[] = {0, GH() / 2, GH()};
    // Noise from 0 to 1 gives shifts from -2 to 2 texels.
    const auto shift = [aligned](float noise) { return aligned ? 0 : RoundToInt((noise - 0.5f) * 4); };
    for (int row = 0; row < 2; ++row)
        for (int column = 0; column < 3; ++column)
            plates[std::size_t(row * 3 + column)] = {columns[column], columns[column + 1], rows[row], rows[row + 1],
                                                     shift(TT::H2(7 * seed + column, seed + 3 + row)), shift(TT::H2(seed + row, 11 + column)), true};
}

// Pieces keep their texels; each moves as a whole to where the other grid has its middle.
void TranscendStage::ShiftDebris(float k) {
    for (Debris& piece : debris) {
        if (piece.texels.empty()) continue;
        // Takes the middle one in the list as the anchor: at (300, 200) with k = 0.75 it goes to
        // (225, 150), a shift of (-75, -50). Scaling each texel instead would tear holes or merge
        // them.
        const TexelPoint middle = piece.texels[piece.texels.size() / 2], there = Scaled(middle, k);
        piece.shift = {there.x - middle.x, there.y - middle.y};
    }
}

void TranscendStage::ComposeWorld(const TexelRect& view, int panX, int panY, int z) {
    // Clipped first, because Compose writes wherever the view tells it to.
    if (worldTb) StagePasses::Compose(*worldTb, *tb, VoidTouchLayout::ClipToPlate(view, GW(), GH()), panX, panY, z);
}

void TranscendStage::Magnify(int x, int y, int z, float k) {
    if (!magnifiedTb) magnifiedTb = std::make_unique<TexelBuffer>(GW(), GH(), "TranscendTexelsZoom");
    // Goes into a second buffer, since enlarged texels are read from other places of the canvas,
    // which must still be unchanged.
    StagePasses::Magnify(*tb, *magnifiedTb, x, y, z, k);
}

} // namespace Marrowvane
