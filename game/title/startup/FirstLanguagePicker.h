#pragma once
#include "engine/canvas/Graphic.h"
#include "game/Engine.h"

#include <string>
#include <vector>

namespace Marrowvane {

// Asks for a language before any was ever chosen: each in its own name and letters. The notice follows.
class FirstLanguagePicker final : public Component {
public:
    static constexpr int CanvasOrder = 32505, Columns = 3;
    static constexpr float PanelWidth = 1140, MobileGap = 9, MobileScreenMargin = 12, ButtonHeight = 66;

    static bool Needed();
    static bool Showing() { return instance; }
    static void Init();
    static float MobileRowHeight(int lines, float gap);  // so that all of them fit on the screen

    const std::string& Chosen() const { return chosen; }
    void Pick(const std::string& code);
    void Confirm();

    void Created() override { instance = this; }
    void Start() override;
    void Destroyed() override;

private:
    void Build();
    void Rebuild();
    void MakeLanguageRow(Node* parent, const std::string& code, float height);

    static inline Ref<FirstLanguagePicker> instance;
    struct Pip { std::string code; Ref<Image> pick; };
    std::vector<Pip> pips;
    std::string chosen;
};

} // namespace Marrowvane
