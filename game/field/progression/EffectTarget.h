#pragma once

#include <string>
#include <string_view>

namespace Marrowvane {

// What an effect is for: a tier of cutlery, a special, a fruit, or nothing in particular.
// A name becomes a small number once; whoever asks often keeps the target (a CutleryDef has its own).
class EffectTarget {
public:
    constexpr EffectTarget() = default;
    EffectTarget(std::string_view name);
    EffectTarget(const char* name) : EffectTarget(std::string_view(name)) {}
    EffectTarget(const std::string& name) : EffectTarget(std::string_view(name)) {}

    constexpr int Index() const { return index; }  // 0 for nothing in particular
    static int Count();
    constexpr bool operator==(const EffectTarget&) const = default;

private:
    int index = 0;
};

} // namespace Marrowvane
