#pragma once
#include "Engine.h"
#include "settings/LanguageList.h"

#include <string>

namespace Marrowvane {

class ClickFirstScrollRect;

// Asks for a language before any was ever chosen: each in its own name and letters. The notice follows.
class FirstLanguagePicker final : public Component {
public:
    static constexpr int CanvasOrder = 32505;

    static bool Needed();
    static bool Showing() { return instance; }
    static void Init();

    const std::string& Chosen() const { return chosen; }
    void Pick(const std::string& code);
    void Confirm();

    void Created() override { instance = this; }
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    void Build();
    void Press();  // of the button, or of a key in its place
    void Rebuild();
    void FitHeight();

    static inline Ref<FirstLanguagePicker> instance;
    double cameUp = Time::Real();
    Ref<Node> panel, view, lines;
    Ref<ClickFirstScrollRect> scroll;  // none while all of them fit
    LanguageList list;
    std::string chosen;
};

} // namespace Marrowvane
