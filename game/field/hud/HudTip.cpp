/*
 * Keeps one shared tip beside whatever status display asked last. The static calls forward to a
 * single instance, which the first request creates. A request either waits in `pending` or stands
 * in `shown`, and its owner decides whose Hide and IsShowing it answers to. Revealing moves it
 * from the one to the other, fills the two lines and unfolds the plate; Place then works in canvas
 * units, dividing world rectangles by Scale().
 */
#include "hud/HudTip.h"

#include "engine/canvas/Layout.h"
#include "engine/device/Device.h"
#include "kit/KeepClear.h"
#include "kit/Reading.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "platform/Moment.h"
#include "text/Loc.h"

namespace Marrowvane {

namespace {
constexpr float Gap = 6, ScreenMargin = 6, Widest = 840;  // a wider one would lie on the shop
} // namespace

void HudTip::Show(Object* owner, Node* anchor, Side side, std::string_view title, std::string_view body, Node* edge, bool atOnce) {
    if (!owner || !anchor) return;
    // An owner that keeps asking while covered takes its own tip down by asking; other owners'
    // tips stay.
    if (Moment::Covered()) return Hide(owner);
    if (!Instance) Node::Create("HudTip")->Add<HudTip>();
    Instance->ShowNow({owner, anchor, edge, side, std::string(title), std::string(body), atOnce});
}

void HudTip::Hide(Object* owner) {
    if (!Instance || !owner) return;
    if (Instance->pending.owner.Get() == owner) Instance->pending = {};
    if (Instance->shown.owner.Get() == owner) Instance->Leave();
}

bool HudTip::IsShowing(Object* owner) {
    if (!Instance || !owner) return false;
    // A tip that is closing no longer counts as showing, while one that still waits already does.
    return Instance->pending.owner.Get() == owner || (Instance->shown.owner.Get() == owner && Instance->plate.Open() && !Instance->plate.Closing());
}

void HudTip::Created() {
    // A second instance removes its own node before it builds anything, so `Instance` keeps
    // pointing at the first.
    if (Instance) return Destroy(&GetNode());
    Instance = this;
    BuildPlate();
    panel->SetAnchor({0, 0});
    panel->SetPivot({0, 0.5f});
    auto* fit = panel->Add<FitToContent>();
    fit->width = fit->height = true;
    titleText = AddLine("Title", UiFonts::Read(TextRole::Heading), Color::White());
    bodyText = AddLine("Body", UiFonts::Read(TextRole::Small), BodyInk);

    std::vector<std::string> warm = Loc::TextsWithPrefix("tree.ascend.");
    for (std::string& line : Loc::TextsWithPrefix("tree.hud_tip")) warm.push_back(std::move(line));
    warm.push_back("0123456789.,+-%() KMBTQaQiSxSpOcNoDc");
    UiFonts::Prewarm(warm, Scale(), std::array{UiFonts::Read(TextRole::Heading), UiFonts::Read(TextRole::Small)});
}

void HudTip::ShowNow(Request request) {
    // With the plate open, the same owner gets its text replaced in place, and layout runs again
    // only if a line changed, so repeated calls while hovering stay cheap. Another owner, or a
    // plate that is already closing, is answered at once without a wait.
    if (plate.Open()) {
        if (shown.owner.Same(request.owner) && !plate.Closing()) {
            pending = {};
            left = left && Reading::Lasts();  // a new touch takes it up again
            shown = request;
            if (SetLines(request)) {
                Layout::Now(panel);
                Place();
            }
            return;
        }
        return Reveal(request);
    }
    if (UiMotion::Off() || request.atOnce) return Reveal(request);
    // Repeated requests from the owner that already waits just replace the stored text; Rest()
    // runs when the owner changes.
    if (!pending.owner.Same(request.owner)) Rest();
    pending = std::move(request);
}

void HudTip::Reveal(const Request& request) {
    // The anchor may have gone while the request waited.
    if (!request.anchor) return;
    shown = request;
    pending = {};
    SetLines(shown);
    Unfold();
}

bool HudTip::SetLines(const Request& request) {
    // Both lines are set before the results are joined: with the calls inside the `||`, a changed
    // title would leave the old body standing.
    const bool title = UiKit::SetLine(titleText, request.title), body = UiKit::SetLine(bodyText, request.body);
    return title || body;
}

void HudTip::HideNow() {
    shown = pending = {};
    plate.Hide();
}

void HudTip::FitWidth(float room) {
    Label* const lines[] = {titleText, bodyText};
    const auto capAt = [&](float cap) {
        for (Label* line : lines) {
            const bool wraps = cap > 0 && line->PreferredWidth() > cap;
            line->SetWrap(wraps);
            auto* element = line->GetNode().GetOrAdd<LayoutElement>();
            element->preferredWidth = wraps ? line->PreferredWidth(cap) : -1;
            element->Changed();
        }
        Layout::Now(panel);
    };
    // The first pass lifts any wrapping left from an earlier text, so that the natural width is
    // measured; a second pass wraps if that is wider than the room.
    capAt(0);
    if (panel->Size().x <= room) return;
    const float cap = UiMotion::SnapDown(room - 2 * SidePadding);
    if (cap > 0) capAt(cap);
}

// On the wished side where it fits, else on the other; in the middle of the anchor's height, or lower where it would hide what
// must stay readable; always inside the safe area.
void HudTip::Place() {
    placedFor = Screen::Size();
    const float k = Scale();
    const Rect anchor = shown.anchor->WorldRect(), extent = shown.edge ? shown.edge->WorldRect() : anchor;
    const float left = UiScale::LeftCanvas() + ScreenMargin, right = placedFor.x / k - UiScale::RightCanvas() - ScreenMargin;
    FitWidth(std::min(right - left, Widest));

    const float fromRight = extent.Right() / k + Gap, fromLeft = extent.Left() / k - Gap;
    const auto fitsRight = [&] { return fromRight + panel->Size().x <= right; };
    const auto fitsLeft = [&] { return fromLeft - panel->Size().x >= left; };
    if (!fitsRight() && !fitsLeft()) {
        const float room = std::max(right - fromRight, fromLeft - left);
        // Too narrow a column is worse than overlapping the anchor. With 900 units between the
        // margins, a side with 320 free wraps the tip to 320; with 280, under a third, it keeps
        // its width and is clamped to the screen.
        if (room >= (right - left) / 3) FitWidth(room);
    }
    // The fits are asked again because FitWidth may have changed the size. Where neither side
    // fits, the wished one wins.
    const bool onLeft = shown.side == Side::Left ? fitsLeft() || !fitsRight() : fitsLeft() && !fitsRight();
    const Vec2 size = panel->Size();
    const float wished = onLeft ? fromLeft - size.x : fromRight, x = Clamp(wished, left, std::max(left, right - size.x));
    // Clamp returns an unclamped value unchanged, so the comparison is exact. Hung by its right
    // edge, the tip keeps its gap to the anchor when its width changes.
    const bool byRightEdge = onLeft && x == wished;

    const float low = UiScale::BottomCanvas() + ScreenMargin + size.y / 2;
    // For a tip taller than the safe area `high` falls back to `low`, which keeps its lower edge
    // inside.
    const float high = std::max(low, placedFor.y / k - UiScale::TopCanvas() - ScreenMargin - size.y / 2);
    float y = Clamp(anchor.Centre().y / k, low, high);
    free->SetEnabled(false);  // of itself
    if (const auto hidden = KeepClear::Under(Rect{x * k, (y - size.y / 2) * k, size.x * k, size.y * k}, KeepClear::Where::Field)) {
        // The centre goes half a height and a gap below what was hidden: with its bottom at 400
        // and a tip 60 high, 400 − 6 − 30 = 364.
        y = std::max(low, hidden->Bottom() / k - Gap - size.y / 2);
    }
    free->SetEnabled(true);
    panel->SetPivot({byRightEdge ? 1.f : 0.f, 0.5f});
    panel->SetAnchoredPosition({Round(byRightEdge ? fromLeft : x), Round(y)});
}

} // namespace Marrowvane
