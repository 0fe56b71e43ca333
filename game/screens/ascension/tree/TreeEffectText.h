#pragma once

#include "Engine.h"

#include <string>
#include <string_view>

namespace Marrowvane {

struct TreeNodeDef;

// The line that says what a node does: what it is worth now and after the next rank. Where the game uses a live value (a
// chance with its cap, a count), that is told, not the node's own share of it.
struct TreeEffectText {
    static std::string EffectDelta(const TreeNodeDef& node, int level);
    static std::string EffectLine(const TreeNodeDef& node);  // what one rank adds
    static std::string EffectLabel(const TreeNodeDef& node, std::string_view target);
    static std::string TargetName(std::string_view target);  // of a cutlery tier
    static std::string SpecialLabel(std::string_view key);   // empty when it is none
};

} // namespace Marrowvane
