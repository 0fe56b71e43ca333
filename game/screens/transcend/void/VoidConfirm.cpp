/*
 * Puts a question with two answers on a panel over a veil and calls back with the one picked. The
 * nodes are built at the first question; later ones only replace the words and lay the panel out
 * anew, since its width follows from them. While it is open, Tick follows the pointer and ends the
 * opening flash, and Press turns a point into an answer.
 */
#include "transcend/void/VoidConfirm.h"

#include "kit/Reading.h"
#include "text/Loc.h"
#include "transcend/stage/TranscendStage.h"

namespace Marrowvane {

constexpr int Texel = VoidShapes::Texel;

void VoidConfirm::Build() {
    root = Node::CreateRect("VoidConfirm", parent);
    root->Stretch();
    veilTexels = VoidShapes::MakeVeil();
    veil = VoidShapes::Picture(root, "Veil", veilTexels);
    panel = VoidShapes::Pinned(root, "Panel");
    frame.Make(panel);
    const auto centred = [&](const char* name, TextRole role, Color32 tone) {
        return TranscendStage::MakeLabel(panel, name, role, tone, TextAnchor::UpperCenter);
    };
    title = centred("Title", TextRole::Title, TT::Paper);
    ask = centred("Ask", TextRole::Body, TT::Mid);
    note = centred("Note", UiFonts::Fine(), TT::Mid);
    warning = centred("Warning", UiFonts::Fine(), TT::Mid);
    for (Button& button : buttons) {
        button.fill = VoidShapes::Fill(panel, "Fill", TT::Paper);
        button.rim.Make(panel, "Edge", TT::Mid);
        button.label = centred("Label", TextRole::Body, TT::Paper);
    }
    flash = VoidShapes::Fill(panel, "Flash", TT::Paper);
}

void VoidConfirm::Ask(Question what, const VoidRoom& room) {
    if (!root) Build();
    question = std::move(what);
    open = true;
    openedAt = Time::Real();
    hovered = -1;
    title->SetText(question.title);
    ask->SetText(question.ask);
    note->SetText(question.note);
    warning->SetText(question.warning);
    buttons[0].label->SetText(Loc::T("void.door.yes"));
    buttons[1].label->SetText(Loc::T("void.door.no"));
    // The texts must be set by now, since LayOut measures the labels to size the buttons and the
    // panel.
    LayOut(room);
    VoidShapes::Show(flash->GetNode(), TranscendStage::Flash());
    Paint();
    root->MoveToFront();
    VoidShapes::Show(*root, true);
}

void VoidConfirm::LayOut(const VoidRoom& room) {
    const bool touch = room.touch, warns = !question.warning.empty();
    constexpr int Least = 160, WarningHeight = 13;
    const int gap = touch ? 8 : 5, buttonH = touch ? 28 : 17;
    // Both buttons are as wide as the longer word needs: words of 30 and 50 give 62 on the
    // desktop, but 64 on touch, where that is the least.
    const int buttonW = std::max(std::max(VoidShapes::WidthOf(*buttons[0].label), VoidShapes::WidthOf(*buttons[1].label)) + 12, touch ? 64 : 56);
    int w = std::max({2 * buttonW + (touch ? 40 : 34), Least, VoidShapes::WidthOf(*title) + 24, VoidShapes::WidthOf(*ask) + 24,
                      VoidShapes::WidthOf(*note) + 24, VoidShapes::WidthOf(*warning) + 24});
    // Rounded up to even, 171 to 172, so that w / 2 is the exact middle from which both buttons
    // are placed.
    w += w % 2;
    const int h = (touch ? 95 : 78) + (warns ? WarningHeight : 0);
    const int x = room.safe.x + (room.safe.width - w) / 2, y = room.safe.y + (room.safe.height - h) / 2;

    VoidShapes::PlaceVeil(*veil, {0, 0, room.width, room.height}, room.height);
    VoidShapes::PlaceTexels(*panel, {x, y, w, h});
    frame.Place(0, 0, float(Texel * w), float(Texel * h));
    VoidShapes::PlaceTexels(flash->GetNode(), {0, 0, w, h});
    // Takes canvas units, not texels, hence the factor Texel in what is handed in; the distance
    // from the top becomes a negative y.
    const auto at = [](Label& label, float centre, float top) { label.GetNode().SetAnchoredPosition({centre, -top}); };
    const float middle = float(Texel * w) / 2, lower = touch ? 3 : 0;
    at(*title, middle, 18);
    at(*ask, middle, 75 + lower);
    at(*note, middle, 120 + lower);
    at(*warning, middle, 159 + lower);
    VoidShapes::Show(warning->GetNode(), warns);

    for (int i = 0; i < 2; ++i) {
        constexpr int FromBottom = 8, Finger = 36;
        Button& button = buttons[std::size_t(i)];
        // Relative to the panel, as the nodes need it; pic and hit add the panel's corner, because
        // the pointer comes in screen texels.
        const TexelRect own{w / 2 + (i == 0 ? -gap - buttonW : gap), h - buttonH - FromBottom, buttonW, buttonH};
        VoidShapes::PlaceTexels(button.fill->GetNode(), own);
        button.rim.PlaceTexels(own);
        at(*button.label, float(Texel * own.x) + float(Texel * own.width) / 2, float(Texel * VoidShapes::TopFor(TextRole::Body, own.y + buttonH / 2 + 5)));
        button.pic = button.hit = {x + own.x, y + own.y, own.width, own.height};
        if (!touch) continue;
        const int tall = std::max(Finger, buttonH);
        // Fingers get a larger area than the picture: 8 texels more on the outer side, and 36
        // tall, so a button of 28 is hit from 4 above it. The 16 texels between the two belong to
        // neither, and a press there declines.
        button.hit = {button.pic.x - (i == 0 ? gap : 0), button.pic.y - (tall - buttonH) / 2, buttonW + gap, tall};
    }
}

int VoidConfirm::ButtonAt(Vec2 point) const { return buttons[0].hit.Contains(point) ? 0 : buttons[1].hit.Contains(point) ? 1 : -1; }

void VoidConfirm::Tick(Vec2 pointer) {
    constexpr double FlashSeconds = 0.07;
    // Repaints only when the pointer changes button; −1 stands for neither.
    if (const int now = ButtonAt(pointer); now != hovered) {
        hovered = now;
        Paint();
    }
    if (Time::Real() - openedAt >= FlashSeconds) VoidShapes::Show(flash->GetNode(), false);
}

void VoidConfirm::Paint() {
    for (int i = 0; i < 2; ++i) {
        Button& button = buttons[std::size_t(i)];
        const bool on = i == hovered;
        VoidShapes::Show(button.fill->GetNode(), on);
        button.rim.SetTone(on ? TT::Paper : TT::Mid);
        button.label->SetColor(on ? TT::Ink : TT::Paper);
    }
}

void VoidConfirm::Press(Vec2 point, double pressed) {
    // A press that Reading::Stood turns down, given the times of opening and pressing, is dropped
    // and the question stays open.
    if (!Reading::Stood(openedAt, pressed)) return;
    if (ButtonAt(point) == 0) Answer(question.yes);
    else Decline();
}

void VoidConfirm::Answer(const std::function<void()>& answer) {
    open = false;
    VoidShapes::Show(*root, false);
    // Closed first and called through a copy, because the callback may ask the next question at
    // once: Ask then overwrites `question`, which owns the very function `answer` refers to. An
    // empty one is skipped.
    if (const auto say = answer) say();
}

} // namespace Marrowvane
