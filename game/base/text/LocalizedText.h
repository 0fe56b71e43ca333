#pragma once

#include "Engine.h"

#include <string>

namespace Marrowvane {

// Gives the label on its node the text of a key, once. A change of language loads the scene anew.
class LocalizedText final : public Component {
public:
    std::string key;
    void Created() override { Apply(); }
    void Apply();
    void Fields(auto& f) { f("key", key); }
};

} // namespace Marrowvane
