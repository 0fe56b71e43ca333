#pragma once

#include <string>

namespace Marrowvane {

// The text of a table row in the player's language, made anew only when the language tables were loaded again.
class CachedText {
public:
    template <class F> const std::string& Get(int languageVersion, F look) const {
        if (version != languageVersion) {
            text = look();
            version = languageVersion;
        }
        return text;
    }

private:
    mutable int version = -1;
    mutable std::string text;
};

} // namespace Marrowvane
