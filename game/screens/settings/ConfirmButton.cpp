#include "settings/ConfirmButton.h"

#include "kit/Reading.h"
#include "text/Loc.h"

namespace Marrowvane {

ConfirmButton* ConfirmButton::Create(Node* parent, std::string key, UiKit::ButtonKind kind, TextRole role, std::function<void()> confirmed) {
    Button* button = UiKit::MakeButton(parent, Loc::T(key), {}, kind, role);
    auto* confirm = button->GetNode().Add<ConfirmButton>();
    confirm->key = std::move(key);
    confirm->kind = kind;
    confirm->confirmed = std::move(confirmed);
    confirm->plate = button->GetNode().Get<Image>();
    confirm->label = button->GetNode().InChildren<Label>(true);
    button->OnClick.Add(confirm, &ConfirmButton::Press);
    return confirm;
}

void ConfirmButton::Press() {
    if (until) {
        if (!Reading::Stood(*until - double(Seconds))) return;
        Disarm();
        confirmed();
        return;
    }
    until = Time::Real() + double(Seconds);
    UiKit::PaintButton(plate, UiKit::ButtonKind::Danger);
    plate->SetColor(UiKit::DangerArmed);
    const std::string_view asked = question ? question() : std::string_view();
    label->SetText(Loc::T(asked.empty() ? key + ".confirm" : asked));
    label->SetColor(Color::White());
    OnAsked();
}

void ConfirmButton::Disarm() {
    if (!until) return;
    until.reset();
    if (!plate || !label) return;
    UiKit::PaintButton(plate, kind);
    label->SetText(Loc::T(key));
    label->SetColor(UiKit::LabelInk(kind));
    OnDisarmed();
}

// It doesn't take the question away from under a finger that has come to answer it.
void ConfirmButton::Update() {
    if (Asking() && Time::Real() >= *until && !GetNode().Get<Button>()->Held()) Disarm();
}

} // namespace Marrowvane
