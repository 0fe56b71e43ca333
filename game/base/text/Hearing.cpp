#include "text/Hearing.h"

#include "engine/core/Text.h"
#include "platform/Moment.h"

namespace Marrowvane {

// A character of Korean, Chinese or Japanese tells as much as two letters.
float Hearing::Seconds(std::string_view text) {
    constexpr float ToNotice = 1, LettersPerSecond = 15;
    constexpr char32_t FirstOfEast = 0x2E80;
    int letters = 0;
    for (std::size_t at = 0; at < text.size();) {
        const bool colour = text.substr(at).starts_with("<color=") || text.substr(at).starts_with("</color>");
        if (const auto end = colour ? text.find('>', at) : text.npos; end != text.npos) at = end + 1;
        else letters += Engine::Text::Next(text, at) < FirstOfEast ? 1 : 2;
    }
    return letters == 0 ? 0 : ToNotice + float(letters) / LettersPerSecond;
}

void Hearing::Seen(float seconds) {
    if (!Moment::Is(Moment::Minimised)) left -= seconds;  // else nobody read it
}

} // namespace Marrowvane
