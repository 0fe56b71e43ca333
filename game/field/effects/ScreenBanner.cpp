/*
 * Shows a title with an optional subtitle on a plate, moved by springs and snapped to whole
 * texels. Build makes the nodes once; Show sets the texts, has Fit choose sizes and place, and
 * restarts the motion; Step then carries it through rise, stay and exit until Hide. Fit can run
 * again while a banner stands, because it changes the resting place in base and leaves time and
 * springs alone.
 */
#include "effects/ScreenBanner.h"

#include "engine/device/Device.h"
#include "effects/ScreenField.h"
#include "kit/KeepClear.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"

namespace Marrowvane {

namespace {

constexpr double LiteWindow = 10;  // seconds after another banner
constexpr float LiteFontScreen = 0.042f, SubtitleMaxEms = 24, PlateMargin = 12;  // in texels, both sides together
constexpr float RiseSeconds = 0.3f, HoldSeconds = 1, LiteRiseSeconds = 0.15f, LiteHoldSeconds = 0.6f;
constexpr float RiseTexels = 4, LiteRiseTexels = 2, ExitLiftTexels = 2;
constexpr Color PlateInk{0.06f, 0.05f, 0.05f, 0.55f}, StripInk{0, 0, 0, 0.15f};

// An even number of pixels, so that the middle lies between two.
float Even(float pixels) { return 2 * Round(pixels / 2); }

// To the nearest multiple of a texel: with a texel of 3, 4.6 pixels become 6 and 4.4 become 3.
float SnapTo(float texel, float pixels) { return texel * std::floor(pixels / texel + 0.5f); }

} // namespace

void ScreenBanner::Build(Node* canvas) {
    root = Node::CreateRect("Banner", canvas);
    root->SetAnchor({0, 0});
    root->SetSizeDelta({});
    group = root->Add<CanvasGroup>();
    group->blocksPointers = group->interactable = false;
    strip = &UiKit::MakeImage(root, "Strip", PixelSprites::Solid(), StripInk)->GetNode();
    Image* plateImage = UiKit::MakeImage(root, "Plate", PixelSprites::PlateFlat(), PlateInk);
    plateImage->SetType(Image::Type::Sliced);
    plate = &plateImage->GetNode();
    plateMotion = plate->Add<MotionOffset>();
    const auto line = [&](const char* name, TextRole role, Color color, Ref<PixelOutline>& rim) {
        Label* text = UiKit::MakeText(root, {}, role, TextAnchor::MiddleCenter, color);
        text->GetNode().name = name;
        rim = text->GetNode().Add<PixelOutline>();
        return text;
    };
    title = line("Title", TextRole::Hero, ink, titleRim);
    sub = line("Sub", TextRole::Body, Color::White(), subRim);
    root->SetActive(false);
}

bool ScreenBanner::Show(std::string_view titleText, std::string_view subtitle, bool important, float seconds) {
    const double now = Time::Real();
    // Has to be read before shownAt is overwritten, and set before Fit, which sizes by it. A
    // banner 6 seconds after the last one is small, one 12 seconds after is not.
    lite = !important && now - shownAt < LiteWindow;
    shownAt = now;
    // However short the wish, a small banner stays 0.75 seconds and a full one 1.3.
    stays = std::max(seconds, lite ? LiteRiseSeconds + LiteHoldSeconds : RiseSeconds + HoldSeconds);
    title->SetText(titleText);
    sub->SetText(subtitle);
    const bool fits = Fit();

    // Starts below its resting place: with a texel of 3, a full banner rises by 12 pixels and a
    // small one by 6.
    const float from = UiMotion::Off() ? 0 : -texel * (lite ? LiteRiseTexels : RiseTexels);
    rise = UiSpring(lite ? SpringPreset::Snap : SpringPreset::Chew, from);
    rise.Target = 0;
    // Starts opaque. Step leaves this spring alone until the banner leaves, so there is no fading
    // in.
    fade = UiSpring(SpringPreset::Snap, 1);
    lift = UiSpring(SpringPreset::Snap);
    elapsed = 0;
    leaving = false;
    shownFrame = Time::Frame();
    root->SetActive(true);
    // Puts it in place before it is first drawn. The root must be active by now, or Step returns
    // at once.
    Step(0);
    return fits;
}

bool ScreenBanner::Fit() {
    texel = ScreenField::Texel();
    // Room measures from base.x and in texels, so both are set before the texts are written.
    base = {ScreenField::Now().centre, Round(float(Screen::Height()) * (1 - fromTop))};
    const float height = UiScale::RefHeight();
    const float titleSize = Write(*title, *titleRim, TextRole::Hero, (lite ? LiteFontScreen : fontScreen) * height);
    const float subSize = Write(*sub, *subRim, TextRole::Body, subFontScreen * height);
    // At a size of 32 a subtitle may be 768 pixels wide, or less if the room is smaller. A dropped
    // one stays away until Show sets the text again.
    const bool fits = sub->PreferredWidth() <= std::min(subSize * SubtitleMaxEms, Room());
    if (!fits) sub->SetText({});
    sub->GetNode().SetActive(!sub->GetText().empty());
    LayOut(titleSize, subSize, texel);
    // The plate's size and position come from LayOut, so this can't move above it.
    const Rect place = Rect::Around(base + plate->AnchoredPosition(), plate->Size()).Grown(2 * texel);
    const auto read = KeepClear::Under(place, KeepClear::Where::Field);  // the level's bar above it stays readable
    // Moves down by the overlap, if the middle of what is there lies above the plate's top: a
    // plate top at 900 over a lower edge at 880 gives 20 pixels.
    if (read && read->Centre().y > place.Top()) base.y = Round(base.y - (place.Top() - read->Bottom()));
    return fits;
}

Rect ScreenBanner::Zone() const {
    constexpr float above = 0.06f, below = 0.2f;  // of the screen's height
    const ScreenField field = ScreenField::Now();
    const float height = UiScale::RefHeight(), line = float(Screen::Height()) * (1 - fromTop);
    // On a screen 1000 pixels high, with the same reference height, the line is at 760 and the
    // zone reaches from 560 to 820.
    return {field.centre - field.width / 2, line - below * height, field.width, (above + below) * height};
}

// Side panels stay free.
float ScreenBanner::Room() const {
    // The text is centred on base.x, so the nearer edge decides for both sides. With 300 pixels to
    // the left, 400 to the right and a texel of 3, 600 less 36 remain.
    const Rect& field = PlayfieldBounds::VisibleFieldFrac;
    const float screen = float(Screen::Width()), side = std::min(base.x - field.Left() * screen, field.Right() * screen - base.x);
    return 2 * side - PlateMargin * texel;
}

// In the whole multiple of the font that comes nearest to a height on the screen, and fits.
float ScreenBanner::Write(Label& text, PixelOutline& rim, TextRole role, float height) {
    const auto em = float(UiFonts::Em(role));
    float size = float(UiFonts::ScreenSize(role, height));
    text.SetFont(UiFonts::Get(role));
    text.SetSize(size);
    // Gives up one em at a time and measures again, say from 48 to 32 with an em of 16. At a
    // single em it stops, even if the text is still too wide; Fit then drops a subtitle, but a
    // title stays.
    for (; size > em && text.PreferredWidth() > Room(); text.SetSize(size)) size -= em;
    rim.Configure(outline, std::floor(size / em));
    return size;
}

void ScreenBanner::LayOut(float titleSize, float subSize, float unit) {
    const float rimTitle = std::floor(titleSize / float(UiFonts::Em(TextRole::Hero))), rimSub = std::floor(subSize / float(UiFonts::Em(TextRole::Body)));
    // The second term wins once the subtitle is larger than 0.6 of the title. Sizes of 64 and 32
    // give 64; 48 and 48 give 62.
    const float gap = std::max(Round(titleSize), Round(titleSize * 0.55f + subSize * 0.75f));
    const Vec2 titleBox{Round(float(Screen::Width()) * 0.7f), 2 * rimTitle + std::ceil(titleSize * 1.4f)},
        subBox{titleBox.x, 2 * rimSub + std::ceil(subSize * 1.3334f)};
    title->GetNode().SetSizeDelta(titleBox);
    sub->GetNode().SetSizeDelta(subBox);
    sub->GetNode().SetAnchoredPosition({0, -gap - unit});

    const bool two = sub->GetNode().ActiveSelf();
    const float width = std::max(title->PreferredWidth(), two ? sub->PreferredWidth() : 0), top = titleBox.y / 2;
    // Measured from the title's middle, which is the root's origin. A title box of 100, a gap of
    // 64, a unit of 3 and a subtitle box of 50 reach from 50 down to -92, so the plate is 142 high
    // around -21.
    const float bottom = two ? -gap - unit - subBox.y / 2 : -titleBox.y / 2;
    const Vec2 size{Even(width + PlateMargin * unit), Even(top - bottom)}, middle{0, Round((top + bottom) / 2)};
    plate->SetSizeDelta(size);
    plate->SetAnchoredPosition(middle);
    plate->Get<Image>()->SetPixelMultiplier(UiMotion::Texel / unit);
    strip->SetActive(!lite);
    strip->SetSizeDelta({Even(ScreenField::Now().width), size.y + 8 * unit});
    strip->SetAnchoredPosition(middle);
}

void ScreenBanner::Step(float dt) {
    if (!Shown()) return;
    // A long frame counts as a thirtieth of a second, so a hitch doesn't eat up the time for
    // reading.
    dt = std::min(dt, 1 / 30.f);
    // Time and springs stand still in the frame of Show, however often Step is called in it.
    const bool first = shownFrame == Time::Frame();
    if (!first) {
        elapsed += dt;
        rise.Step(dt);
    }
    // In its first frame the plate is squashed.
    const float squash = first && !lite && !UiMotion::Off() ? texel : 0;
    plateMotion->Set({}, squash, 0, 2 * squash);

    // Leave comes through here as well, by raising elapsed. The flag lets the targets be set once.
    if (!leaving && elapsed >= stays) {
        leaving = true;
        fade.Target = 0;
        lift.Target = UiMotion::Off() ? 0 : ExitLiftTexels * texel;
    }
    if (leaving && !first) {
        fade.Step(dt);
        lift.Step(dt);
        if (fade.Value <= 0.01f) return Hide();
    }
    Move();
}

void ScreenBanner::Move() {
    // Each spring is snapped by itself, so the banner moves in whole texels.
    const Vec2 place = base + Vec2{0, SnapTo(texel, rise.Value) + SnapTo(texel, lift.Value)};
    if (place != root->AnchoredPosition()) root->SetAnchoredPosition(place);
    group->SetAlpha(Clamp01(fade.Value));
}

void ScreenBanner::Hide() {
    if (root) root->SetActive(false);
}

} // namespace Marrowvane
