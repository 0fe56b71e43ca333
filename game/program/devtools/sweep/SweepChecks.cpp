// What no player should see.

#include "devtools/sweep/Sweep.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "kit/UiMotion.h"
#include "kit/UiScale.h"
#include "kit/UiSprites.h"
#include "text/Loc.h"

#include <algorithm>
#include <span>
#include <unordered_map>

#include <fmt/format.h>

namespace Marrowvane {
namespace {

using Sight = Stage::Sight;

constexpr float Slack = 2;  // pixels that nobody misses

// Parts that the player scrolls without a scroll view: the void's tree and its shop on phones.
constexpr std::string_view Scrolled[] = {"WorldClip", "PanelClip"};

// What passes over the field for a moment.
constexpr std::string_view Passing[] = {"MergeLabels", "ZoneChip0", "ZoneChip1", "ZoneChip2", "DepthDrawerLayer", "DustGreeting"};

// Where a list is cut, as by its view.
constexpr std::string_view Cutting[] = {"ListEnd"};

// Whose numbers stand on the corners of their icons.
constexpr std::string_view Counted[] = {"BoonTray"};

std::string PathOf(const Node& node);

struct Look {
    const SweepView& view;
    std::vector<Sight> sights;  // the lowest first; nothing of what lies below a window's veil
    std::vector<SweepFinding>& findings;

    bool Free(const Node& node) const { return Under(node, view.free) || Under(node, Passing); }
    // Whether the upper one lies on the lower one without a fault: in such a window, on what is in none, or around this one.
    bool MayCover(const Node& upper, const Node& lower) const {
        if (Free(upper) || Under(upper, Cutting)) return true;
        const Node *window = Under(upper, view.over), *other = Under(lower, view.over);
        return window && window != other && (!other || window->IsUnder(other));
    }
    static const Node* Under(const Node& node, std::span<const std::string_view> names) {
        for (const Node* at = &node; at; at = at->Parent())
            for (std::string_view name : names)
                if (name.ends_with('.') ? at->name.starts_with(name) : at->name == name) return at;
        return nullptr;
    }
    void Report(const Node& node, Rect place, std::string fault) const {
        findings.push_back({std::move(fault), PathOf(node), {}, place});
    }
};

Label* TextOf(const Sight& sight) { return sight.graphic.Is<Label>() ? static_cast<Label*>(&sight.graphic) : nullptr; }
Image* PictureOf(const Sight& sight) { return sight.graphic.Is<Image>() ? static_cast<Image*>(&sight.graphic) : nullptr; }
Rect ScreenRect() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }
std::string Short(const Label& label) { return label.GetText().size() < 80 ? label.GetText() : label.GetText().substr(0, 80); }

bool Within(const Rect& inner, const Rect& outer, float slack = Slack) {
    return inner.Left() >= outer.Left() - slack && inner.Right() <= outer.Right() + slack && inner.Bottom() >= outer.Bottom() - slack
        && inner.Top() <= outer.Top() + slack;
}
Rect Shared(const Rect& a, const Rect& b) {
    const float left = std::max(a.Left(), b.Left()), bottom = std::max(a.Bottom(), b.Bottom());
    return {left, bottom, std::max(std::min(a.Right(), b.Right()) - left, 0.f), std::max(std::min(a.Top(), b.Top()) - bottom, 0.f)};
}
bool Readable(const Sight& sight) { return sight.alpha > 0.3f && sight.graphic.InheritedAlpha() > 0.3f; }

// An opaque picture, as far as anybody can tell. What two things share may be wider than each by a rounding.
bool Hides(const Sight& sight, const Rect& place) {
    const Image* picture = PictureOf(sight);
    if (!picture || sight.alpha * picture->GetColor().a < 0.85f || !Within(place, sight.seen, 0.1f)) return false;
    Vec2 local;
    return ScreenToLocal(picture->GetNode(), place.Centre(), local) && picture->CoversAt(local);
}

// --- Texts ---

// On the narrowest fields the longest names of fruit may end with "...".
bool MayBeShortened(const Node& node) {
    constexpr std::string_view names[] = {"LevelBar"};
    return Screen::Width() < 1.5f * float(Screen::Height()) && Look::Under(node, names);
}

void FindCutTexts(const Look& look) {
    for (const Sight& sight : look.sights) {
        const Label* text = TextOf(sight);
        if (!text || !Readable(sight) || look.Free(text->GetNode())) continue;
        if ((text->GetText().ends_with("…") || text->GetText().ends_with("...")) && !text->Wraps() && !MayBeShortened(text->GetNode())) look.Report(text->GetNode(), sight.whole, "shortened: " + Short(*text));
        // A list cuts what will be scrolled.
        bool scrolls = Look::Under(text->GetNode(), Scrolled);
        for (const Node* at = &text->GetNode(); at; at = at->Parent()) scrolls = scrolls || at->Get<ScrollView>();
        if (!scrolls && !Within(sight.whole, sight.seen)) look.Report(text->GetNode(), sight.whole, "cut off: " + Short(*text));
    }
}

// A plate is the nearest picture around a text. What a list cuts for now is looked at where it is whole.
void FindTextsBesideTheirPlate(const Look& look) {
    for (const Sight& sight : look.sights) {
        const Label* text = TextOf(sight);
        if (!text || !Readable(sight) || look.Free(text->GetNode()) || !Within(sight.whole, sight.seen)) continue;
        const Node* plate = nullptr;
        for (const Node* at = &text->GetNode(); at && !plate; at = at->Parent()) {
            const Image* picture = at->Get<Image>();
            if (picture && picture->ActiveAndEnabled() && picture->GetColor().a > 0.05f && at->WorldRect().Contains(sight.whole.Centre())) plate = at;
        }
        if (plate && !Within(sight.whole, plate->WorldRect()))
            look.Report(text->GetNode(), sight.whole, fmt::format("leaves \"{}\": {}", plate->name, Short(*text)));
    }
}

void FindTextsOutsideTheSafeArea(const Look& look) {
    for (const Sight& sight : look.sights)
        if (const Label* text = TextOf(sight); text && Readable(sight) && !look.Free(text->GetNode()) && !Within(sight.seen, Screen::SafeArea()))
            look.Report(text->GetNode(), sight.whole, "outside the safe area: " + Short(*text));
}

void FindTextsOnTexts(const Look& look) {
    const auto& all = look.sights;
    for (std::size_t i = 0; i < all.size(); ++i) {
        const Label* lower = TextOf(all[i]);
        if (!lower || !Readable(all[i]) || look.Free(lower->GetNode())) continue;
        for (std::size_t j = i + 1; j < all.size(); ++j) {
            const Label* upper = TextOf(all[j]);
            if (!upper || !Readable(all[j]) || look.MayCover(upper->GetNode(), lower->GetNode())) continue;
            const Rect both = Shared(all[i].seen, all[j].seen);
            const bool shadow = upper->GetText() == lower->GetText() && (all[i].whole.Centre() - all[j].whole.Centre()).Length() < 0.5f * all[i].whole.height;
            if (both.width <= Slack || both.height <= Slack || shadow) continue;
            const auto between = std::span(all).subspan(i + 1, j - i - 1);
            if (std::ranges::none_of(between, [&](const Sight& sight) { return Hides(sight, both); }))
                look.Report(upper->GetNode(), both, fmt::format("on another text: {} | {}", Short(*upper), Short(*lower)));
        }
    }
}

// By a plate above it; one that hides it wholly is no fault.
void FindHalfHiddenTexts(const Look& look) {
    const auto& all = look.sights;
    const float touch = UiMotion::Texel * UiScale::ScreenPerCanvas() + 1;  // a picture's rim
    for (std::size_t i = 0; i < all.size(); ++i) {
        const Label* text = TextOf(all[i]);
        if (!text || !Readable(all[i]) || look.Free(text->GetNode())) continue;
        const Rect& letters = all[i].seen;
        const Sight* half = nullptr;
        bool hidden = false;
        for (const Sight& above : std::span(all).subspan(i + 1)) {
            const Rect both = Shared(letters, above.seen);
            if (both.width <= touch || both.height <= touch || !Hides(above, both)) continue;
            hidden = hidden || Within(letters, above.seen, 0);
            if (!look.MayCover(above.graphic.GetNode(), text->GetNode())) half = &above;
        }
        if (half && !hidden) look.Report(text->GetNode(), letters, fmt::format("hidden in part by {}: {}", half->graphic.GetNode().name, Short(*text)));
    }
}

// --- Lines and numbers ---

struct Line {
    std::u32string signs;
    bool ends = false;  // its paragraph

    explicit Line(std::string_view text) {
        for (std::size_t at = 0; at < text.size();) signs += Text::Next(text, at);
        ends = signs.ends_with(U'\n');
    }
    static bool IsLetter(char32_t c) { return Text::IsLetterOrDigit(c); }
    static bool IsHangul(char32_t c) { return c >= 0xAC00 && c < 0xD7B0; }
    static bool NeedsSpaces(char32_t c) { return c < 0x1200 || IsHangul(c); }  // between words, unlike Chinese and Japanese
    bool GoesOnIn(const Line& next) const {
        return !signs.empty() && !next.signs.empty() && IsLetter(signs.back()) && IsLetter(next.signs.front()) && NeedsSpaces(signs.back()) && NeedsSpaces(next.signs.front());
    }
    // One sign of East Asia, or a word of two letters. An amount or a sign such as "→" says enough by itself.
    bool SaysNothing() const {
        const auto letters = std::ranges::count_if(signs, IsLetter);
        return letters > 0 && letters <= (signs.front() < 0x1200 ? 2 : 1) && std::ranges::none_of(signs, [](char32_t c) { return c >= '0' && c <= '9'; });
    }
};

void FindBadLines(const Look& look) {
    for (const Sight& sight : look.sights) {
        Label* text = TextOf(sight);
        if (!text || !text->Wraps() || !Readable(sight) || look.Free(text->GetNode())) continue;
        const std::vector<std::string> written = text->Lines();
        const std::vector<Line> lines(written.begin(), written.end());
        bool cut = false, lonely = false;
        for (std::size_t i = 0; i + 1 < lines.size(); ++i) {
            if (lines[i].ends) continue;
            cut |= lines[i].GoesOnIn(lines[i + 1]);
            lonely |= (i + 2 == lines.size() || lines[i + 1].ends) && lines[i + 1].SaysNothing();
        }
        if (cut) look.Report(text->GetNode(), sight.whole, "cuts a word: " + Short(*text));
        if (lonely) look.Report(text->GetNode(), sight.whole, "ends in a lonely line: " + Short(*text));
    }
}

// All languages have the point, and a comma between thousands.
void FindForeignNumbers(const Look& look) {
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    for (const Sight& sight : look.sights) {
        const Label* text = TextOf(sight);
        if (!text || !Readable(sight)) continue;
        const std::string& all = text->GetText();
        for (std::size_t at = all.find(',', 1); at != all.npos; at = all.find(',', at + 1)) {
            const std::size_t digits = std::size_t(std::ranges::find_if_not(all.begin() + std::ptrdiff_t(at) + 1, all.end(), isDigit) - all.begin()) - at - 1;
            if (isDigit(all[at - 1]) && digits > 0 && digits != 3) look.Report(text->GetNode(), sight.whole, "a comma for the decimal point: " + Short(*text));
        }
    }
}

// "20 s" stays together: in languages that write a space there, it is one that doesn't break. A line can end there on some screens only.
void FindUnitsApart(const Look& look) {
    const std::string unit = Loc::F("tree.unit.sec", 0).substr(1);
    const std::string_view letters = std::string_view(unit).substr(unit.starts_with("\u00A0") ? 2 : unit.starts_with(' ') ? 1 : 0);
    if (letters.size() == unit.size()) return;
    const std::string apart = " " + std::string(letters);
    for (const Sight& sight : look.sights) {
        const Label* text = TextOf(sight);
        if (!text || !Readable(sight)) continue;
        const std::string& all = text->GetText();
        for (std::size_t at = all.find(apart, 1); at != all.npos; at = all.find(apart, at + 1)) {
            std::size_t behind = at + apart.size();
            const bool ends = behind >= all.size() || !Text::IsLetterOrDigit(Text::Next(all, behind));
            if (all[at - 1] >= '0' && all[at - 1] <= '9' && ends) look.Report(text->GetNode(), sight.whole, "a number may lose its unit: " + Short(*text));
        }
    }
}

// --- On pictures ---

// What a panel holds within its wooden frame; none for other pictures.
std::optional<Rect> InsideFrame(const Sight& sight) {
    constexpr float FrameUnits = 12;
    const Image* panel = PictureOf(sight);
    if (!panel || !panel->GetSprite() || panel->GetSprite() != UiSprites::SkinPanel()) return {};
    const Rect place = panel->GetNode().WorldRect();
    const float frame = FrameUnits * panel->GetNode().WorldScale().x;
    return Rect{place.x + frame, place.y + frame, place.width - 2 * frame, place.height - 2 * frame};
}

// Asks of all that lies on a picture whether it's wrong there, unless a plate between them hides the place that they share.
template <class Wrong> void FindOnPicture(const Look& look, std::size_t picture, const std::string& fault, const Wrong& wrong) {
    const auto& all = look.sights;
    for (std::size_t i = picture + 1; i < all.size(); ++i) {
        const Sight& upper = all[i];
        const Rect both = Shared(all[picture].seen, upper.seen);
        if (both.width <= Slack || both.height <= Slack || !wrong(upper, both) || look.MayCover(upper.graphic.GetNode(), all[picture].graphic.GetNode())) continue;
        if (std::ranges::any_of(std::span(all).subspan(picture + 1, i - picture - 1), [&](const Sight& between) { return Hides(between, both); })) continue;
        const Label* text = TextOf(upper);
        look.Report(upper.graphic.GetNode(), upper.seen, text ? fmt::format("{}: {}", fault, Short(*text)) : fault);
    }
}

// Across the edge of a picture that is no plate of its own, such as a bar beside it. An accent may touch what stands above.
void FindTextsAcrossPictures(const Look& look) {
    const float accent = UiMotion::Texel * UiScale::ScreenPerCanvas() + 1;
    for (std::size_t i = 0; i < look.sights.size(); ++i) {
        const Sight& sight = look.sights[i];
        const Node& node = sight.graphic.GetNode();
        const Image* picture = PictureOf(sight);
        if (!picture || sight.alpha * picture->GetColor().a < 0.5f || InsideFrame(sight) || look.Free(node) || Look::Under(node, Counted)) continue;
        FindOnPicture(look, i, "across the edge of " + node.name, [&](const Sight& text, const Rect& both) {
            return TextOf(text) && Readable(text) && both.height > accent && !Within(text.seen, sight.seen, accent) && !text.graphic.GetNode().IsUnder(&node) && Hides(sight, both);
        });
    }
}

// On the wood around a panel: letters, also those of a neighbour, and the panel's own icons. What is nearly as large as the panel
// belongs to its ground.
void FindThingsOnFrames(const Look& look) {
    for (std::size_t i = 0; i < look.sights.size(); ++i) {
        const auto inside = InsideFrame(look.sights[i]);
        if (!inside) continue;
        const Node& panel = look.sights[i].graphic.GetNode();
        FindOnPicture(look, i, "on the frame of " + panel.name, [&](const Sight& text, const Rect&) { return TextOf(text) && Readable(text) && !Within(text.seen, *inside); });
        FindOnPicture(look, i, "a picture on the frame of " + panel.name, [&](const Sight& sight, const Rect&) {
            const Image* icon = PictureOf(sight);
            return icon && icon->GetSprite() && icon->GetNode().IsUnder(&panel) && sight.alpha * icon->GetColor().a >= 0.3f && !InsideFrame(sight)
                && sight.seen.width <= 0.8f * inside->width && sight.seen.height <= 0.8f * inside->height && !Within(sight.seen, *inside);
        });
    }
}

// --- Buttons ---

void FindCoveredButtons(const Look& look) {
    constexpr float Steps[] = {0.08f, 0.5f, 0.92f};
    std::unordered_map<const Node*, std::size_t> depth;
    for (std::size_t i = 0; i < look.sights.size(); ++i) depth[&look.sights[i].graphic.GetNode()] = i;
    for (const Sight& sight : look.sights) {
        Node& node = sight.graphic.GetNode();
        const Button* button = node.Get<Button>();
        if (!button || !button->Interactable() || look.Free(node) || !sight.graphic.takesPointers || Within(ScreenRect(), sight.seen)) continue;
        int free = 0, covered = 0;
        const Node* above = nullptr;
        for (const float x : Steps)
            for (const float y : Steps)
                Stage::HitsAt({sight.seen.x + sight.seen.width * x, sight.seen.y + sight.seen.height * y}, [&](Node& hit) {
                    const auto place = depth.find(&hit);
                    const bool below = place != depth.end() && place->second < depth[&node];  // it takes no hits there itself
                    if (hit.IsUnder(&node)) ++free;
                    else if (!below && !look.MayCover(hit, node)) {
                        ++covered;
                        above = &hit;
                    }
                    return false;
                });
        if (free > 0 && covered > 1) look.Report(node, sight.seen, fmt::format("a button is covered in part by {}", above->name));
    }
}

// --- Pictures ---

void FindStretchedPictures(const Look& look) {
    for (const Sight& sight : look.sights) {
        const Image* image = PictureOf(sight);
        if (!image || !image->GetSprite() || image->GetType() != Image::Type::Simple || image->KeepsAspect() || look.Free(image->GetNode())) continue;
        const Vec2 size = image->GetSprite()->PixelRect().Size(), place = image->GetNode().Size();
        if (size.x < 5 || size.y < 5) continue;  // a plain colour
        const float across = place.x / size.x, up = place.y / size.y;
        if (std::abs(across - up) > 0.02f * std::max(across, up)) {
            look.Report(image->GetNode(), sight.seen, fmt::format("stretched {:.2f} by {:.2f}", across, up));
        }
    }
}

// What nearly fills the screen is meant to fill it.
void FindShortGrounds(const Look& look) {
    const Rect screen = ScreenRect();
    for (const Sight& sight : look.sights) {
        if (TextOf(sight) || look.Free(sight.graphic.GetNode())) continue;
        const float across = sight.seen.width / screen.width, up = sight.seen.height / screen.height;
        if (std::max(across, up) > 0.999f && std::min(across, up) > 0.8f && !Within(screen, sight.seen)) {
            look.Report(sight.graphic.GetNode(), sight.seen, "ends before the screen does");
        }
    }
}

constexpr void (*Checks[])(const Look& look) = {
    FindCutTexts, FindTextsBesideTheirPlate, FindTextsOutsideTheSafeArea, FindTextsOnTexts, FindHalfHiddenTexts, FindBadLines, FindForeignNumbers, FindUnitsApart,
    FindTextsAcrossPictures, FindThingsOnFrames, FindCoveredButtons, FindStretchedPictures, FindShortGrounds,
};

// What can be seen now, but for what lies below the veil of a window.
std::vector<Sight> Sights() {
    std::vector<Sight> sights;
    Stage::ForVisible([&](const Sight& sight) {
        if (sight.graphic.takesPointers && !TextOf(sight) && Within(ScreenRect(), sight.seen) && sight.alpha > 0.2f) sights.clear();
        sights.push_back(sight);
    });
    return sights;
}

std::string PathOf(const Node& node) {
    std::string path = node.name;
    for (const Node* at = node.Parent(); at; at = at->Parent()) path = at->name + "/" + path;
    return path;
}

} // namespace

std::vector<SweepFinding> CheckScreen(const SweepView& view) {
    std::vector<SweepFinding> findings;
    const Look look{view, Sights(), findings};
    for (const auto check : Checks) check(look);
    return findings;
}

SweepPlaces PlacesNow(const SweepView& view) {
    SweepPlaces places;
    std::vector<SweepFinding> none;
    const Look look{view, Sights(), none};
    const Rect screen = ScreenRect();
    for (const Sight& sight : look.sights) {
        const Node& node = sight.graphic.GetNode();
        const bool ground = sight.seen.width > screen.width / 2 && sight.seen.height > screen.height / 2;
        if (look.Free(node) || Look::Under(node, view.passing) || !(TextOf(sight) || node.Get<Button>() || ground)) continue;
        std::string path = PathOf(node);
        while (places.contains(path)) path += "'";
        places[path] = {node.WorldRect(), TextOf(sight) ? TextOf(sight)->GetText() : std::string()};
    }
    return places;
}

// A text that says something else may well stand elsewhere.
std::vector<SweepFinding> ComparePlaces(const SweepPlaces& wanted, const SweepPlaces& seen) {
    const float allowed = 2 * UiMotion::Texel * UiScale::ScreenPerCanvas() + 1;  // so far cards and marks move while they wait
    std::vector<SweepFinding> findings;
    for (const auto& [path, place] : wanted) {
        const auto found = seen.find(path);
        if (found == seen.end()) {
            findings.push_back({"gone after the screen changed", path, {}, place.at});
            continue;
        }
        const auto& [now, text] = found->second;
        if (text != place.text || (Within(now, place.at, allowed) && Within(place.at, now, allowed))) continue;
        findings.push_back({fmt::format("stands at {:.0f},{:.0f} {:.0f}x{:.0f} after the screen changed", now.x, now.y, now.width,
                                        now.height), path, {}, place.at});
    }
    return findings;
}

} // namespace Marrowvane
