#include "progression/EffectTarget.h"

#include <map>

namespace Marrowvane {

namespace {
// Every name that was ever asked for, with its number. Empty is 0.
std::map<std::string, int, std::less<>>& Names() {
    static std::map<std::string, int, std::less<>> names{{"", 0}};
    return names;
}
}

EffectTarget::EffectTarget(std::string_view name) {
    auto& names = Names();
    auto found = names.find(name);
    if (found == names.end()) found = names.emplace(name, int(names.size())).first;
    index = found->second;
}

int EffectTarget::Count() { return int(Names().size()); }

} // namespace Marrowvane
