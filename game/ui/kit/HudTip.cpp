/*
 * Shows one tip at a time beside a node, for the owner that asked last. A request from Show
 * normally waits in pending until the dwell is over; Reveal then moves it to shown, fills the
 * lines, lays the panel out and places it, in that order, since Place needs the finished size.
 * Update drops what has lost its owner or anchor, runs the opening and closing motion and places
 * the tip again when the screen's size changes. A negative closeStart means that the tip isn't
 * closing.
 */
#include "game/ui/kit/HudTip.h"

#include "engine/canvas/Layout.h"
#include "engine/device/Device.h"
#include "game/boons/BoonTip.h"
#include "game/run/AscensionSystem.h"
#include "game/ui/kit/PixelSprites.h"
#include "game/ui/kit/UiKit.h"
#include "game/ui/kit/UiMotion.h"
#include "game/ui/kit/UiScale.h"
#include "game/ui/text/Loc.h"

namespace Marrowvane {

namespace {
constexpr float Gap = 6, ScreenMargin = 6, Texel = UiMotion::Texel;
constexpr Padding PlatePadding{18, 18, 12, 12};
constexpr Color DialogBody{0.1f, 0.145f, 0.16f}, TitleInk{1, 1, 1}, BodyInk{0.84f, 0.81f, 0.74f};
constexpr double Dwell = 0.12, RevealSeconds = 0.08, TextDelay = 0.06, CloseSeconds = 0.05;
} // namespace

void HudTip::Show(Object* owner, Node* anchor, Side side, std::string_view title, std::string_view body, Node* edge) {
    if (!owner || !anchor) return;
    if (BoonTip::IsCovered()) return Hide(owner);
    // Adding the component has to run Created, which sets Instance, before the next line uses it.
    if (!Instance) Node::Create("HudTip")->Add<HudTip>();
    Instance->ShowNow({owner, anchor, edge, side, std::string(title), std::string(body)});
}

// Touches only the owner's own tip, so a late Hide from the node just left doesn't close the one
// its neighbour has opened since.
void HudTip::Hide(Object* owner) {
    if (!Instance || !owner) return;
    if (Instance->pending.owner.Get() == owner) Instance->pending = {};
    if (Instance->shown.owner.Get() == owner) Instance->BeginClose();
}

// A waiting request counts as showing, a closing tip doesn't.
bool HudTip::IsShowing(Object* owner) {
    if (!Instance || !owner) return false;
    return Instance->pending.owner.Get() == owner || (Instance->shown.owner.Get() == owner && Instance->Open() && Instance->closeStart < 0);
}

void HudTip::Created() {
    // A second tip removes itself and leaves the first in charge.
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &HudTip::HideNow);
    mainCanvas = UiKit::FindMainCanvas();
    GetNode().MakeRect();
    canvas = UiKit::MakeOverlayCanvas(&GetNode(), SortingOrder, false);

    Image* plate = UiKit::MakeImage(&GetNode(), "Plate", PixelSprites::PlateFlat(), DialogBody);
    plate->SetType(Image::Type::Sliced);
    panel = &plate->GetNode();
    // Anchored at the lower left corner, so Place can count in canvas units from there. The pivot
    // at half height makes the plate grow from its middle.
    panel->SetAnchor({0, 0});
    panel->SetPivot({0, 0.5f});
    auto* layout = panel->Add<LinearLayout>();
    layout->padding = PlatePadding;
    layout->spacing = 6;
    layout->expandWidth = true;
    auto* fit = panel->Add<FitToContent>();
    fit->width = fit->height = true;
    const auto line = [&](const char* name, TextRole role, Color ink) {
        Label* label = UiKit::MakeText(panel, "", role, TextAnchor::MiddleLeft, ink);
        label->GetNode().name = name;
        label->GetNode().SetActive(false);
        return label;
    };
    titleText = line("Title", UiFonts::Read(TextRole::Heading), TitleInk);
    bodyText = line("Body", UiFonts::Read(TextRole::Small), BodyInk);
    panel->SetActive(false);

    std::vector<std::string> warm = Loc::TextsWithPrefix("tree.ascend.");
    warm.push_back(Loc::T("tree.hud_tip"));
    warm.push_back("0123456789.,+-%() KMBTQaQiSxSpOcNoDc");
    UiFonts::Prewarm(warm, Scale(), std::array{UiFonts::Read(TextRole::Heading), UiFonts::Read(TextRole::Small)});
}

bool HudTip::Open() const { return panel && panel->ActiveSelf(); }

// Falls back to 1 rather than return zero or less, because Place divides by it.
float HudTip::Scale() const {
    const Canvas* of = mainCanvas ? mainCanvas.Get() : canvas.Get();
    const float scale = of ? of->ScaleFactor() : 1;
    return scale > 0 ? scale : 1;
}

void HudTip::ShowNow(Request request) {
    // An open tip answers without the dwell: the same owner gets its text swapped in place, while
    // another owner, or a tip already closing, gets a new Reveal.
    if (Open()) {
        if (shown.owner.Same(request.owner) && closeStart < 0) {
            pending = {};
            shown = request;
            if (SetLines(request)) {
                Layout::Now(panel);
                Place();
            }
            return;
        }
        return Reveal(request);
    }
    if (UiMotion::Off()) return Reveal(request);
    // Only a change of owner starts the clock, so an owner may call Show every frame and still get
    // its tip after 0.12 seconds.
    if (!pending.owner.Same(request.owner)) showAt = Time::Real() + Dwell;
    pending = std::move(request);
}

void HudTip::Reveal(const Request& request) {
    if (!request.anchor) return;
    const bool wasOpen = Open();
    shown = request;
    pending = {};
    closeStart = -1;
    SetLines(shown);
    panel->SetActive(true);
    SetHeight(1);
    Layout::Now(panel);
    Place();
    // A start of -10 puts the opening in the past, so going from one tip to the next shows the
    // plate at full height at once.
    revealStart = wasOpen ? -10 : Time::Real();
    ShowText(wasOpen || UiMotion::Off());
    UpdateMotion();
}

bool HudTip::SetLine(Label& line, std::string_view text) {
    // Equal flags mean that the line must be switched: it is hidden while there is text, or active
    // while there is none.
    const bool changed = line.GetNode().ActiveSelf() == text.empty() || line.GetText() != text;
    line.GetNode().SetActive(!text.empty());
    if (!text.empty()) line.SetText(text);
    return changed;
}

bool HudTip::SetLines(const Request& request) {
    // Both calls run before the or, which would otherwise skip the body once the title had
    // changed.
    const bool title = SetLine(*titleText, request.title), body = SetLine(*bodyText, request.body);
    return title || body;
}

void HudTip::Update() {
    const bool covered = BoonTip::IsCovered();
    // WasSet still holds for a request whose owner is gone, which tells it from an empty one.
    if (pending.owner.WasSet()) {
        if (covered || !pending.owner) pending = {};
        else if (Time::Real() >= showAt) Reveal(Request(pending));
    }
    if (!Open()) return;
    // With its anchor gone or inactive, the tip vanishes without the closing motion.
    if (covered || !shown.anchor || !shown.anchor->Active()) return HideNow();
    UpdateMotion();
    // UpdateMotion may just have hidden the tip and emptied shown, whose anchor Place needs.
    if (Open() && placedFor != Screen::Size()) Place();
}

void HudTip::UpdateMotion() {
    // Closing goes from full to half height, so 0.025 seconds in the factor is 0.75.
    if (closeStart >= 0) {
        const double t = (Time::Real() - closeStart) / CloseSeconds;
        if (t >= 1) HideNow();
        else SetHeight(float(1 - 0.5 * t));
        return;
    }
    const double since = Time::Real() - revealStart;
    // Opening runs from half to full height, 0.75 after 0.04 seconds; the text appears at 0.06,
    // shortly before the plate is full.
    SetHeight(since >= RevealSeconds || UiMotion::Off() ? 1 : float(0.5 + 0.5 * since / RevealSeconds));
    if (since >= TextDelay) ShowText(true);
}

// The plate grows and shrinks in whole texels.
void HudTip::SetHeight(float factor) {
    // At least one texel, which also keeps the division below from zero. Were a texel 3 units, a
    // plate 50 high at 0.5 would go from 25 down to 24, a scale of 0.48.
    const float h = std::max(panel->Size().y, Texel);
    panel->SetLocalScale({1, factor >= 1 ? 1 : std::max(Texel, std::floor(h * factor / Texel) * Texel) / h});
}

void HudTip::ShowText(bool show) {
    if (show == textShown) return;
    textShown = show;
    // Alpha instead of SetActive, so the unseen text still takes its room in the layout.
    for (Label* line : {titleText.Get(), bodyText.Get()}) line->SetRenderAlpha(show ? 1 : 0);
}

void HudTip::BeginClose() {
    if (!Open()) {
        shown = {};
        return;
    }
    if (UiMotion::Off()) return HideNow();
    // Repeated calls keep the first start and so can't draw out the closing.
    if (closeStart < 0) closeStart = Time::Real();
    ShowText(false);
}

void HudTip::HideNow() {
    shown = pending = {};
    closeStart = -1;
    if (panel) panel->SetActive(false);
}

void HudTip::FitWidth(float room) {
    Label* const lines[] = {titleText, bodyText};
    const auto capAt = [&](float cap) {
        for (Label* line : lines) {
            const bool wraps = cap > 0 && line->PreferredWidth() > cap;
            line->SetWrap(wraps);
            auto* element = line->GetNode().GetOrAdd<LayoutElement>();
            element->preferredWidth = wraps ? cap : -1;
            element->Changed();
        }
        Layout::Now(panel);
    };
    // Measures without a cap first; only a plate wider than room gets one. A room of 300 leaves
    // 300 - 18 - 18 = 264 for text, rounded down to whole texels, and lines within that stay
    // unwrapped.
    capAt(0);
    if (panel->Size().x <= room) return;
    const float cap = std::floor((room - PlatePadding.left - PlatePadding.right) / Texel) * Texel;
    if (cap > 0) capAt(cap);
}

// On the wished side where it fits, else on the other; in the middle of the anchor's height; always inside the safe area.
void HudTip::Place() {
    placedFor = Screen::Size();
    const float k = Scale();
    // Dividing by k turns these rectangles into canvas units. The edge, where given, sets the
    // distance to the side; the height comes from the anchor.
    const Rect anchor = shown.anchor->WorldRect(), extent = shown.edge ? shown.edge->WorldRect() : anchor;
    const float left = UiScale::LeftCanvas() + ScreenMargin, right = placedFor.x / k - UiScale::RightCanvas() - ScreenMargin;
    FitWidth(right - left);

    const float fromRight = extent.Right() / k + Gap, fromLeft = extent.Left() / k - Gap;
    const auto fitsRight = [&] { return fromRight + panel->Size().x <= right; };
    const auto fitsLeft = [&] { return fromLeft - panel->Size().x >= left; };
    // Where neither side fits, the plate is narrowed to the roomier one if that has a third of the
    // width. Between 6 and 606, with an anchor from 250 to 350, the right side has 250, more than
    // the 200 needed.
    if (!fitsRight() && !fitsLeft()) {
        const float room = std::max(right - fromRight, fromLeft - left);
        if (room >= (right - left) / 3) FitWidth(room);
    }
    // The wished side gives way only when the other one alone fits.
    const bool onLeft = shown.side == Side::Left ? fitsLeft() || !fitsRight() : fitsLeft() && !fitsRight();
    const Vec2 size = panel->Size();
    // The inner max keeps the range valid for a plate wider than the screen allows, which then
    // starts at left.
    const float wished = onLeft ? fromLeft - size.x : fromRight, x = Clamp(wished, left, std::max(left, right - size.x));
    const bool byRightEdge = onLeft && x == wished;

    const float low = UiScale::BottomCanvas() + ScreenMargin + size.y / 2;
    // For a plate that is too tall low wins, so its foot stays inside the area.
    const float high = std::max(low, placedFor.y / k - UiScale::TopCanvas() - ScreenMargin - size.y / 2);
    // On the left the plate is pinned by its right edge, which keeps the gap to the anchor if its
    // width changes. Once clamped, it is pinned by its left edge.
    panel->SetPivot({byRightEdge ? 1.f : 0.f, 0.5f});
    panel->SetAnchoredPosition({Round(byRightEdge ? fromLeft : x), Round(Clamp(anchor.Centre().y / k, low, high))});
}

} // namespace Marrowvane
