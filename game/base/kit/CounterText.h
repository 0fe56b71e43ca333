#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"

#include <array>

namespace Marrowvane {

// Turns the text on its node into a number that rolls to its target, in the short notation. Every digit takes the width of
// the widest one, so that nothing trembles while it rolls.
class CounterText final : public MeshEffect {
public:
    void Set(double value);   // rolls there; the first value shows at once
    void Jump(double value);
    void SetPrefix(std::string_view value);
    void SetSuffix(std::string_view value);
    void Refont();  // after the text's font or size was changed
    double Shown() const { return shown; }
    double Target() const { return target; }
    bool Known() const { return known; }
    Event<> Written;

    void Update() override;
    void Enabled() override;
    void Disabled() override;
    void Modify(MeshBuilder& mesh) override;
    float PreferredWidth() override;
    float WidthOf(std::string_view other);  // were it written here

private:
    void Write(bool rolling);
    void MeasureDigits();
    float Widened(float width, std::string_view text) const;
    bool Measured() const { return label && label->GetFont() && label->GetFont() == advFont.Get() && label->Size() == advSize; }
    void SettingsChanged();

    Ref<Label> label;
    std::string prefix, suffix;
    double target = 0, shown = 0;
    bool known = false;
    UiSpring roll{SpringPreset::Roll};  // over ln(value + 1)
    std::array<char, 16> buffer{}, written{};
    int writtenLength = -1;  // −1 forces the next write

    Ref<Font> advFont;
    float advSize = -1;
    std::array<float, 10> digitAdvance{};
    float digitSlot = 0;
};

} // namespace Marrowvane
