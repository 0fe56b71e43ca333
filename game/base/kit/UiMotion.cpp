#include "kit/UiMotion.h"

#include "engine/canvas/TextGraphic.h"
#include "engine/core/Ease.h"
#include "kit/UiSfx.h"
#include "platform/GameSettings.h"
#include "platform/IntensityDirector.h"

namespace Marrowvane {

namespace {
double protagonistUntil = Time::LongAgo;
bool Differ(Vec2 a, Vec2 b) { return (a - b).SqrLength() >= 1e-10f; }
} // namespace

bool UiMotion::Off() { return GameSettings::Motion() >= 2; }
bool UiMotion::Reduced() { return GameSettings::Motion() > 0; }
void UiMotion::ResetStatics() { protagonistUntil = Time::LongAgo; }

const UiMotion::Step& UiMotion::Coefficients(SpringPreset preset, float dt) {
    struct Spring {
        SpringPreset preset;
        float hz, zeta;
    };
    static constexpr Spring Springs[] = {{SpringPreset::Snap, 8, 1}, {SpringPreset::Pop, 5, 0.35f}, {SpringPreset::Chew, 4, 0.3f},
                                         {SpringPreset::Juice, 6, 0.18f}, {SpringPreset::Roll, 3, 1}, {SpringPreset::Glide, 2.5f, 1}};
    static_assert(Enum::InOrder(Springs, &Spring::preset), "a spring without its row, or in another's place");
    struct Known {
        float dt = -1;
        Step step;
    };
    static Known last[std::size(Springs)];
    Known& known = last[int(preset)];
    if (!Approximately(known.dt, dt)) known = {dt, Compute(Springs[int(preset)].hz * 6.2831855f, Springs[int(preset)].zeta, dt)};
    return known.step;
}

UiMotion::Step UiMotion::Compute(float w, float z, float dt) {
    if (dt <= 0) return {1, 0, 0, 1};
    if (z >= 0.9999f && z <= 1.0001f) {
        const float e = std::exp(-w * dt);
        return {e * (1 + w * dt), e * dt, -w * w * dt * e, e * (1 - w * dt)};
    }
    if (z < 1) {
        const float wd = w * std::sqrt(1 - z * z), e = std::exp(-z * w * dt), c = std::cos(wd * dt), s = std::sin(wd * dt);
        const float g = z * w * e * s / wd;
        return {e * c + g, e * s / wd, -e * s * wd - z * w * g, e * c - g};
    }
    const float wd = w * std::sqrt(z * z - 1), r1 = -z * w - wd, r2 = -z * w + wd;
    const float e1 = std::exp(r1 * dt), e2 = std::exp(r2 * dt), k = 1 / (2 * wd);
    return {k * (r2 * e1 - r1 * e2), k * (e2 - e1), k * r1 * r2 * (e1 - e2), k * (r2 * e2 - r1 * e1)};
}

void UiMotion::ClaimProtagonist(float seconds) { protagonistUntil = std::max(protagonistUntil, Time::Real() + double(seconds)); }

float UiMotion::Impulse(bool protagonist) {
    const float calm = 1 - 0.5f * Clamp01(IntensityDirector::Density());
    return !protagonist && Time::Real() < protagonistUntil ? calm * 0.5f : calm;
}

float UiSpring::Step(float dt) { return Step(dt, GameSettings::Motion()); }

float UiSpring::Step(float dt, int motion) {
    if (motion >= 2) {
        SnapToTarget();
        return Value;
    }
    const UiMotion::Step& c = UiMotion::Coefficients(motion == 0 ? Preset : SpringPreset::Snap, dt);
    const float away = Value - Target, speed = Velocity;
    Value = Target + away * c.pp + speed * c.pv;
    Velocity = away * c.vp + speed * c.vv;
    if (Resting()) SnapToTarget();
    return Value;
}

bool MotionOffset::IsText() const { return GetNode().Get<Label>() != nullptr; }

void MotionOffset::Set(Vec2 newOffset, float newTopInset, float newBrighten, float newSideOutset) {
    if (!Differ(newOffset, offset) && Approximately(newTopInset, topInset) && Approximately(newBrighten, brighten)
        && Approximately(newSideOutset, sideOutset)) return;
    offset = newOffset;
    topInset = newTopInset;
    brighten = newBrighten;
    sideOutset = newSideOutset;
    MarkDirty();
}

void MotionOffset::SetOuter(Vec2 value) {
    if (!Differ(value, outer)) return;
    outer = value;
    MarkDirty();
}

void MotionOffset::Modify(MeshBuilder& mesh) {
    const Vec2 move = offset + outer;
    if (mesh.vertices.empty() || (move.SqrLength() < 1e-10f && topInset == 0 && brighten <= 0 && sideOutset == 0)) return;
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    if (topInset != 0 || sideOutset != 0)
        for (const Vertex& v : mesh.vertices) {
            low = {std::min(low.x, v.position.x), std::min(low.y, v.position.y)};
            high = {std::max(high.x, v.position.x), std::max(high.y, v.position.y)};
        }
    const Vec2 centre = (low + high) / 2;
    for (Vertex& v : mesh.vertices) {
        if (v.position.x > centre.x) v.position.x += sideOutset;
        else if (v.position.x < centre.x) v.position.x -= sideOutset;
        if (v.position.y > centre.y) v.position.y -= topInset;
        v.position.x += move.x;
        v.position.y += move.y;
        if (brighten > 0) {
            const auto lit = [&](int c) { return int(float(c) + float(255 - c) * brighten); };
            v.color = {lit(v.color.r), lit(v.color.g), lit(v.color.b), v.color.a};
        }
    }
}

void ButtonFeel::PointerEnter(PointerEvent&) {
    hover = true;
    Retarget();
}

void ButtonFeel::PointerExit(PointerEvent&) {
    hover = pressed = false;
    Retarget();
}

void ButtonFeel::PointerDown(PointerEvent& event) {
    if (event.button != 0 || !Live()) return;
    pressed = true;
    Retarget();
    Land();
}

void ButtonFeel::PointerUp(PointerEvent& event) {
    if (event.button != 0) return;
    pressed = false;
    Retarget();
    if (!event.clicks || !Live()) return;
    Clicked();
    UiSfx::RequestClick();
}

PressFeel* PressFeel::Attach(Node* node, Node* visual) {
    auto* feel = node->GetOrAdd<PressFeel>();
    feel->visualRoot = visual ? visual : node;
    feel->Collect();
    return feel;
}

void PressFeel::Collect() {
    control = GetNode().Get<Control>();
    targets.clear();
    nested.clear();
    if (!visualRoot) return;
    for (Graphic* graphic : visualRoot->AllInChildren<Graphic>(true)) {
        auto* motion = graphic->GetNode().GetOrAdd<MotionOffset>();
        bool inner = false;
        for (Node* at = &graphic->GetNode(); at && !inner; at = at == visualRoot ? nullptr : at->Parent())
            inner = at != &GetNode() && (at->Get<Control>() || at->Get<PressFeel>());
        (inner ? nested : targets).push_back(motion);
    }
    collected = dirty = true;
}

void PressFeel::Retarget() {
    const bool live = Live(), down = live && pressed, over = live && hover && !pressed;
    glow.Target = over ? HoverBrighten : 0;
    lift.Target = (down ? -PressSinkTexels : over ? HoverLiftTexels : 0) * UiMotion::Texel;
    squash.Target = down ? PressSquashTexels * UiMotion::Texel : 0;
    dirty = true;
}

void PressFeel::Land() {
    lift.SnapToTarget();
    squash.SnapToTarget();
}

void PressFeel::Update() {
    if (hover && lift.Target != 0 && !Live()) Retarget();
    if (!dirty) return;
    const float dt = Time::RealDelta();
    lift.Step(dt);
    squash.Step(dt);
    glow.Step(dt);
    Apply();
    dirty = !(lift.Resting() && squash.Resting() && glow.Resting());
}

void PressFeel::Disabled() {
    hover = pressed = false;
    lift = squash = UiSpring(SpringPreset::Pop);
    glow = UiSpring(SpringPreset::Snap);
    Apply();
}

void PressFeel::Apply() {
    if (!collected) return;
    const Vec2 up{0, UiMotion::Snap(lift.Value)};
    const float inset = UiMotion::Snap(squash.Value), bright = Clamp01(glow.Value);
    for (const auto& target : targets)
        if (target) {
            const bool text = target->IsText();
            target->Set(up, text ? 0 : inset, text ? 0 : bright);
        }
    for (const auto& inner : nested)
        if (inner) inner->SetOuter(up);
}

void PopIn::Play() {
    start = Time::Real();
    GetNode().SetLocalScale(0.f);
}

void PopIn::Update() {
    const float t = float((Time::Real() - start) / double(seconds));
    if (t >= 1) {
        if (GetNode().LocalScale().x != 1) GetNode().SetLocalScale(1.f);
        return;
    }
    GetNode().SetLocalScale(std::max(0.f, Ease::OutBack(t)));
}

void SpringSlide::To(float targetX) {
    if (placed && ActiveAndEnabled()) {
        x.Target = targetX;
        return;
    }
    x = UiSpring(SpringPreset::Pop, targetX);
    placed = true;
    GetNode().SetAnchoredPosition({UiMotion::Snap(targetX), GetNode().AnchoredPosition().y});
}

void SpringSlide::Update() {
    if (x.Resting()) return;
    x.Step(Time::RealDelta());
    GetNode().SetAnchoredPosition({UiMotion::Snap(x.Value), GetNode().AnchoredPosition().y});
}

} // namespace Marrowvane
