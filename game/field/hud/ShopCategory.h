#pragma once
#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "text/UiFonts.h"

#include <string>
#include <vector>

namespace Marrowvane {

class PurchaseRow;
struct CutleryDef;

// The upgrades of one tier of cutlery: a header that folds them away, their rows, and at the end what opens the next one.
class ShopCategory final : public Component {
public:
    static ShopCategory* Build(Node* page, const CutleryDef* def);

    const CutleryDef* Def() const { return def; }
    Node* Body() const { return body; }
    std::vector<Ref<PurchaseRow>> rows;

    // On phones, where few rows fit, a tier that buys its upgrades by itself is folded unless the player opened it.
    bool Collapsed() const { return fold == Fold::Closed || (fold == Fold::Free && buysAlone); }
    void Unfold();  // forgets that the player closed it

    Event<> OnFolded, OnAutoClicked;

    // What a pass of the panel tells it.
    bool NoteVisible(bool visible);  // answers whether it was visible in the pass before
    void Show(bool visible, bool animate);
    void ShowLock(const std::string& requirement);  // empty: nothing is locked
    void ShowFull(bool full);
    void ShowAuto(bool shown, bool on);
    void ShowBadge(int affordable);  // how many upgrades a folded one hides that can be paid

    void Update() override;

private:
    enum class Fold { Free, Closed, Open };  // what the player chose, as the preferences keep it
    void Choose(Fold choice);
    void BuildHeader();
    void BuildAutoToggle(float inset);
    void BuildBadge(float inset);
    void BuildLock();
    Label* LockText(std::string name, TextRole role, float top, Color color);
    void FitLock();
    void FitTitle();

    const CutleryDef* def = nullptr;
    Ref<Node> body, badge, lockRow, fullRow;
    Ref<Image> arrow, autoImage;
    Ref<Label> title, autoText, badgeText, lockText;
    Fold fold = Fold::Free;
    bool buysAlone = false, wasVisible = false, lockUnfit = false, titleUnfit = true;
    int autoShown = -1, badgeShown = -1;
    std::string lockShown;
    float titleBaseline = 0;
};

} // namespace Marrowvane
