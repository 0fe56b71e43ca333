/*
 * Rolls a number on a logarithmic scale and evens out its digits. Set moves the spring's target,
 * Update turns the spring's value back into a whole number, and Write formats it and touches the
 * label only if the text differs. MeasureDigits finds the widest digit for the label's font and
 * size. Modify shifts the glyphs by that measure while PreferredWidth and WidthOf add the same
 * room, so these have to change together.
 */
#include "kit/CounterText.h"

#include "engine/core/Text.h"
#include "platform/GameSettings.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {
// On this scale each tenfold takes about the same way. From 0 to 999 the spring runs from 0 to
// 6.91, and halfway it shows 31.
float Logarithmic(double value) { return float(std::log(std::max(0.0, value) + 1)); }
bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
} // namespace

void CounterText::Jump(double value) {
    target = shown = value;
    known = true;
    roll = UiSpring(SpringPreset::Roll, Logarithmic(value));
    Write(false);
}

void CounterText::Set(double value) {
    if (!known) return Jump(value);
    if (value == target) return;
    target = value;
    // The spring is redirected, not replaced, so a new target in the middle of a roll goes on from
    // where it is.
    roll.Preset = value < shown ? SpringPreset::Snap : SpringPreset::Roll;
    roll.Target = Logarithmic(value);
}

void CounterText::SetPrefix(std::string_view value) {
    if (prefix == value) return;
    prefix = value;
    writtenLength = -1;
    if (known) Write(false);
}

void CounterText::SetSuffix(std::string_view value) {
    if (suffix == value) return;
    suffix = value;
    writtenLength = -1;
    if (known) Write(false);
}

void CounterText::Refont() {
    MeasureDigits();
    if (label) label->MarkLayout();
    MarkDirty();
}

void CounterText::Update() {
    if (!known || (shown == target && roll.Resting())) return;
    roll.Step(UiMotion::FrameStep());
    double next = target;
    if (!roll.Resting()) {
        next = Round(std::max(0.0, std::exp(double(roll.Value)) - 1));
        // The spring may overshoot or still move the old way; the number on the screen neither
        // passes its target nor turns back.
        next = target >= shown ? std::min(std::max(next, shown), target) : std::max(std::min(next, shown), target);
    }
    if (next == shown) return;
    shown = next;
    Write(shown != target);
}

void CounterText::Write(bool rolling) {
    if (!label) label = GetNode().Get<Label>();
    if (!label) return;
    MeasureDigits();
    bool trimmed = false;
    const int length = NumberFormat::Short(shown, buffer, trimmed);
    // A rolling number that is shorter for a moment would make its neighbours jump.
    if (rolling && trimmed) return;
    // After a writtenLength of -1 this can't match, so the label is written and Written fires even
    // for the same text.
    if (length == writtenLength && std::equal(buffer.begin(), buffer.begin() + length, written.begin())) return;
    written = buffer;
    writtenLength = length;
    const std::string_view number(written.data(), std::size_t(length));
    if (prefix.empty() && suffix.empty()) label->SetText(number);
    else label->SetText(prefix + std::string(number) + suffix);
    Written();
}

void CounterText::MeasureDigits() {
    if (!label || !label->GetFont() || Measured()) return;
    advFont = label->GetFont();
    advSize = label->Size();
    digitSlot = 0;
    for (int digit = 0; digit < 10; ++digit) {
        digitAdvance[std::size_t(digit)] = advFont->Advance(char32_t('0' + digit), advSize);
        digitSlot = std::max(digitSlot, digitAdvance[std::size_t(digit)]);
    }
}

// Layouts give the text the room of its widened digits.
float CounterText::PreferredWidth() {
    if (!Measured() || digitSlot <= 0) return -1;
    return Widened(label->PreferredWidth(), label->GetText());
}

float CounterText::WidthOf(std::string_view other) {
    if (!label) label = GetNode().Get<Label>();
    MeasureDigits();
    return Widened(label->Measure(other).x, other);
}

float CounterText::Widened(float width, std::string_view text) const {
    // Bytes are enough: in UTF-8 no part of a longer character looks like a digit.
    for (const char c : text)
        if (IsDigit(char32_t(c))) width += digitSlot - digitAdvance[std::size_t(c - '0')];
    return width;
}

void CounterText::Modify(MeshBuilder& mesh) {
    if (!Measured() || digitSlot <= 0 || mesh.VertexCount() < 4) return;
    const std::string& text = label->GetText();
    static std::vector<char32_t> visible;
    visible.clear();
    for (std::size_t at = 0; at < text.size();) {
        const char32_t c = Text::Next(text, at);
        if (!Text::IsWhite(c)) visible.push_back(c);
    }
    // The indices below count on four vertices for each visible character, so a mesh of another
    // size stays as it is.
    if (mesh.vertices.size() != visible.size() * 4) return;

    float extra = 0;
    for (std::size_t i = 0; i < visible.size(); ++i) {
        // Half of the missing width goes before the digit, the rest after it. With a slot of 10,
        // two digits of 6 move by 2 and 6 before snapping, and extra ends at 8.
        const float missing = IsDigit(visible[i]) ? std::max(0.f, digitSlot - digitAdvance[visible[i] - '0']) : 0;
        const float move = extra + UiMotion::SnapDown(missing * 0.5f);
        for (std::size_t corner = 0; corner < 4; ++corner) mesh.vertices[i * 4 + corner].position.x += move;
        extra += missing;
    }
    const int column = int(label->Anchor()) % 3;  // left, centre, right
    // The text has grown to the right. Centred text goes back by half of that and right-aligned
    // text by all of it, so by 4 or 8 where extra is 8.
    const float back = column == 0 ? 0 : column == 1 ? UiMotion::SnapDown(extra * 0.5f) : extra;
    if (back != 0)
        for (Vertex& v : mesh.vertices) v.position.x -= back;
}

void CounterText::Enabled() {
    MeshEffect::Enabled();
    writtenLength = -1;
    GameSettings::OnChanged.Add(this, &CounterText::SettingsChanged);
}

void CounterText::Disabled() {
    MeshEffect::Disabled();
    GameSettings::OnChanged.Remove(this, &CounterText::SettingsChanged);
}

void CounterText::SettingsChanged() {
    writtenLength = -1;
    if (known && ActiveAndEnabled()) Write(false);
}

} // namespace Marrowvane
