#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "text/Hearing.h"
#include "text/Topic.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

// The one speech bubble through which the hamster speaks. It types its line, points its tail at whoever talks and keeps
// itself on the screen. A talk has several lines and waits for the player at each; a tip goes by itself and lets every press
// through.
class DiVirDialog final : public Component {
public:
    static inline Ref<DiVirDialog> Instance;
    static constexpr int SortingOrder = 56;

    // Lines are keys of texts. Without an anchor the hamster's face stands beside them.
    static void Talk(Node* anchor, std::vector<std::string> keys, std::function<void()> onDone, bool portrait);
    struct TipLook {
        bool portrait = false, overCover = false;  // with the hamster's face; also above the tree
        Topic topic = {};
    };
    // False when it can't be said now. It stays longer when it couldn't be read in that time; `heard` is called once it could.
    // One that had to go before, also because its moment was over, wasn't said, and whoever wanted it says it again.
    static bool Tip(Node* anchor, std::string_view key, float seconds, TipLook look, std::function<void()> heard = {});
    static void Hide();  // a talk that is cut short isn't done

    static bool Talking() { return Instance && Instance->talking; }
    static bool Visible() { return Instance && Instance->open; }  // also while a window hides it
    static bool SpeechVisible() { return Visible() && Instance->bubble->Active(); }
    static Rect SpeechPlace() { return SpeechVisible() ? Instance->bubble->WorldRect() : Rect(); }  // on the screen
    static std::string_view CurrentKey() { return Visible() ? std::string_view(Instance->lines[Instance->line]) : std::string_view(); }
    static inline double LastShownAt = Time::LongAgo;  // when the last line of anyone was put up
    static void ResetStatics() { LastShownAt = Time::LongAgo; }

    void Created() override;
    void Update() override;
    void LateUpdate() override;

private:
    struct Showing {
        Ref<Node> anchor;
        std::vector<std::string> keys;
        bool talk;
        float seconds;
        std::function<void()> onDone;  // for a tip: once it could be read
        TipLook look;
    };
    static DiVirDialog& Ensure();
    void Begin(Showing showing);
    void Advance();
    void Close(bool finished);
    void CloseTip() { if (!talking) Close(false); }

    // A line.
    void ShowLine();
    void Reveal();
    void Listen();
    bool GivesWay();
    void Cover(bool covered);

    // Building.
    void Build();
    void BuildPortrait();
    Node* AddTail(const char* name, Sprite* sprite, Color color);

    // Where it stands.
    struct Place {
        Vec2 at;  // the middle of its lower edge
        Node* tail = nullptr;
    };
    Rect AnchorBox() const;
    Rect Room() const;
    Place Choose(const Rect& box, Vec2 size) const;
    std::optional<Rect> Hidden(const Rect& place, bool vitalOnly = false) const;
    float ClearFromAbove(Rect place) const;
    float ClearFromBelow(const Rect& place) const;
    void PutInPlace();

    Ref<Canvas> canvas;
    Ref<Node> clickCatcher, bubble, portraitHolder, more;
    Ref<Node> tailDown, tailUp, tailLeft;
    Ref<LinearLayout> layout;
    Ref<LayoutElement> textSize;
    Ref<Image> portrait;
    Ref<Label> body;

    Ref<Node> anchor;
    std::vector<std::string> lines;
    std::size_t line = 0;
    std::function<void()> onDone;
    bool open = false, talking = false, overCover = false, usePortrait = false;
    Topic topic;
    Vec2 pointerAt;
    double hideAt = Time::LongAgo, revealStart = 0, restedAt = 0;
    Hearing hearing;
    int length = 0, shown = -1;  // characters of the line
};

} // namespace Marrowvane
