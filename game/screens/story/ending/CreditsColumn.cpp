/*
 * Stacks the rows of the credits from the top down and works out how far the column has to rise. A
 * running y counts downwards and becomes a negative position on each line. Once all lines hang,
 * their places are read back to find a stop that cuts none of them.
 */
#include "story/ending/CreditsColumn.h"

#include "kit/TT.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "story/ending/CreditsData.h"
#include "story/ending/EndingCreditsPlay.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr float WidthShare = 0.6f, Gap = 54, AfterLine = 12, BeforeHeading = 30, AfterTitle = 60;
constexpr int AuthorCharacters = 48;

float RestingPlace(const Node& column, float height) {
    // The stop puts the column's end in the middle of the screen. With a height of 2000 and a
    // screen of 600 the upper edge lies at 1700. A line from 1680 to 1720 would be cut there, so
    // the column rises to 2320 instead of 2300.
    const float screen = UiScale::CanvasHeight(), edge = height - screen / 2;  // of the screen, in the column
    for (const Node* line : column.Children()) {
        const float top = -line->AnchoredPosition().y, bottom = top + line->Size().y;
        if (top < edge && edge < bottom) return bottom + screen;
    }
    return edge + screen;
}

} // namespace

float CreditsColumn::Build(Node* column, EndingCreditsPlay& play) {
    const float width = UiMotion::SnapDown(WidthShare * UiScale::CanvasWidth());  // the hamster needs the rest
    float y = 0;
    const auto add = [&](std::string_view text, TextRole role, Color color, float after = AfterLine) {
        Label* line = UiKit::MakeText(column, text, role, TextAnchor::UpperCenter, color);
        line->GetNode().name = "Line";
        line->SetWrap(true);
        // The height depends on how the text wraps at this width, so wrapping must be on before it
        // is measured.
        const float height = line->PreferredHeight(width);
        UiKit::Hang(line->GetNode(), {0.5f, 1}, {0, -y}, {width, height});
        y += height + after;
    };
    for (const auto& [kind, text] : CreditsData::Lines()) {
        if (kind == "#gap") {
            y += Gap;
        } else if (kind == "#title") {
            // The logo answers its lower edge. If that isn't below y, no room was taken, and the
            // title is written as text instead.
            const float below = play.BuildLogo(column, y);
            if (below > y) y = below + AfterTitle;
            else add(text, TextRole::Hero, TT::Paper, AfterTitle);
        } else if (kind == "#sound_cc") {
            for (const std::string& authors : CreditsData::AuthorLines(AuthorCharacters)) add(authors, TextRole::Body, TT::Paper);
        } else if (kind == "#thanks") {
            add(Loc::T(text), TextRole::Heading, TT::Paper);
        } else if (kind.empty() || kind.starts_with('#')) {
            // Rows with an unknown # mark land here too and show their second text as it is
            // written.
            add(text, TextRole::Body, TT::Paper);
        } else {
            y += BeforeHeading;
            add(Loc::T(kind), TextRole::Heading, TT::Mid);
        }
    }
    return RestingPlace(*column, y);
}

} // namespace Marrowvane
