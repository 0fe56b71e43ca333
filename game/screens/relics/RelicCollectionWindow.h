#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"

#include <array>

namespace Marrowvane {

class CodexPage;
class GachaPage;
class RelicSystem;

// The relics and their ticket machine: a window over the game with a page for each. Game time stands still while it is open.
class RelicCollectionWindow final : public Component {
public:
    static inline Ref<RelicCollectionWindow> Instance;
    static bool IsOpen() { return isOpen; }
    static bool Available();  // there is a garden or a relic

    void Open(int relic);     // at a relic, or at −1 none
    void OpenGacha();
    void Close();
    void SelectTab(bool gacha);  // not while a pull is shown
    void Refresh();

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    // Built when it is first opened.
    void Build();
    void BuildHeader();
    void BuildTabs();
    void PrewarmGlyphs() const;
    void Fit();  // into the screen

    void Listen(RelicSystem* relics);
    void OnScreenChanged();
    void SwingIn();

    static inline Fresh<bool> isOpen{false};
    Ref<Canvas> canvas;
    Ref<Node> root, panel;
    Ref<CanvasGroup> group;
    Ref<Label> count, message;
    Ref<CodexPage> codex;
    Ref<GachaPage> gacha;
    struct Tab {
        Ref<Image> plate;
        Ref<Label> label;
    };
    std::array<Tab, 2> tabs;  // the collection, the machine
    Ref<RelicSystem> heard;
    bool buildFailed = false;
    double openedAt = Time::LongAgo;
    float fitScale = 1;
};

} // namespace Marrowvane
