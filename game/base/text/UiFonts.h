#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Marrowvane {

class PixelOutline;

enum class TextRole { Hero, Title, Heading, Body, Label, Small, Caption, Number, Stamp, CompactBadge };

// Which font a text of a role has in the language of the moment, and how large it is. A font pixel always covers a whole
// number of canvas units, ordinarily 3. Measures named by a scale are in canvas units.
struct UiFonts {
    static constexpr int Texel = 3;

    // Roles. Phones may show larger texts: whoever reads a lot asks Read for the role to use.
    static TextRole Fine();                          // of fine print
    static int TextStep();                           // 0 normal, 1 large, 2 huge
    static TextRole Step(TextRole role, int step);
    static TextRole Read(TextRole role) { return Step(role, TextStep()); }

    // Measures in font pixels.
    static int Em(TextRole role);
    static int Ascent(TextRole role);
    static int Descent(TextRole role);
    // In canvas units.
    static int PixelOf(TextRole role, int scale = 1);
    static int Size(TextRole role, int scale = 1);
    static float LineHeight(TextRole role, int scale = 1);
    static float Baseline(TextRole role);  // of the first line, from the top of its label
    // The whole multiple of the em that comes nearest to a height on the screen.
    static int ScreenSize(TextRole role, float targetPx);

    static Font* Get(TextRole role);
    static Label* Apply(Label* text, TextRole role, int scale = 1);
    static Label* ApplyFor(Label* text, TextRole role, std::string_view languageCode, int scale = 1);  // as it would look in that language
    static PixelOutline* Outline(Label* text, Color color, TextRole role, int scale = 1, bool dropShadow = false);

    // Makes the glyphs of these texts ahead, so that no window stutters when it opens.
    static void Prewarm(std::span<const std::string> texts, float scaleFactor, std::span<const TextRole> roles);

    static bool Readable(std::string_view languageCode);  // smooth fonts in place of pixels
    static void StyleChanged();

    // For developers; unset in play.
    static inline std::optional<int> QaTextStep;
    static std::optional<bool> QaReadable();
    static void SetQaReadable(std::optional<bool> readable);
};

} // namespace Marrowvane
