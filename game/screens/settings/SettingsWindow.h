#pragma once
#include "engine/canvas/Controls.h"
#include "engine/canvas/Layout.h"
#include "Engine.h"
#include "settings/CanvasWindow.h"
#include "text/UiFonts.h"

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Marrowvane {

class ClickFirstScrollRect;
class ConfirmButton;

// The settings: six pages of rows behind six tabs, one layout for phones and one for the desktop. The pause menu and the title
// open it, each over its own canvas.
class SettingsWindow final : public CanvasWindow<SettingsWindow> {
public:
    enum class Tab { Sound, Display, Graphics, Comfort, Language, DiVir };
    static constexpr int TabCount = 6;

    // Always on the page of sounds. None without a canvas.
    static SettingsWindow* Open(Canvas* canvas, std::function<void()> onClosed = {});
    void Show(Tab tab);
    Tab Shown() const { return shown; }
    void RefreshAll();  // every row shows its setting again

    // The credits lie over the pages (SettingsCredits.cpp).
    void OpenCredits();
    void CloseCredits();
    bool CreditsOpen() const { return creditsRoot && creditsRoot->Active(); }

    void Enabled() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    using Labels = const std::vector<std::string>& (*)();

    // The frame around the pages (SettingsFrame.cpp).
    void Build();
    void BuildDesktop();
    void BuildMobile();
    void BuildPages(Node* body);
    void MakeTab(Node* parent, Tab tab, const char* key);
    void MakeBottom(Node* parent, float height, TextRole role, const std::string& version);
    void FitPages(float cap);
    void MeasurePage(int page);
    void OnScreenChanged() override;
    void PlaceMobile();
    static float MobileScreenMargin();

    // Their rows (SettingsPages.cpp, SettingsLanguage.cpp, SettingsCompanion.cpp).
    void BuildSound(Node* page);
    void BuildDisplay(Node* page);
    void BuildMobileDisplay(Node* page);
    void BuildGraphics(Node* page);
    void BuildComfort(Node* page);
    void BuildLanguage(Node* page);
    void BuildDiVir(Node* page);
    void BuildPictureCell(Node* parent, int picture);
    void AddDiVirSwitch(Node* page, const char* name, const char* key, bool (*get)(), void (*set)(bool), bool (*visible)());
    void PollStoryThumbs();

    // The kinds of rows (SettingsRows.cpp). A row's texts are those of `key` and, below it, of `key` + ".desc". On phones it has
    // only the first, and few choices stand side by side.
    struct RowBase { Node* node; Image* plate; Label* label; };
    RowBase MakeRowBase(Node* parent, const std::string& label, std::string_view description, float spacing, bool fitLabel);
    RowBase MakeKeyedRow(Node* parent, const std::string& key, float spacing);
    void AddSlider(Node* parent, const char* key, float (*get)(), void (*set)(float), float step);
    Node* AddToggle(Node* parent, const char* key, std::function<bool()> get, std::function<void(bool)> set);
    void AddStepper(Node* parent, const char* key, std::function<std::string()> text, std::function<void(int)> step, std::function<bool()> active = {});
    void AddChoice(Node* parent, const char* key, Labels labels, int (*get)(), void (*set)(int));
    void AddCells(Node* parent, const char* key, const std::vector<std::string>& labels, std::function<int()> get, std::function<void(int)> set,
                  int recommended = -1);
    static Button* ArrowButton(Node* row, bool left);
    void OnRefresh(std::function<void()> refresh) { refreshers.push_back(std::move(refresh)); }

    void BuildCredits();

    // Sizes of the phone's layout, of the window that was built last.
    static inline float mobileRow = 0, mobileControl = 0, mobileBodyWidth = 0;
    static bool MobileFrame() { return mobileRow > 0; }

    bool built = false;
    Tab shown = Tab::Sound;
    Ref<Node> panel;
    std::array<Ref<Image>, TabCount> tabPlates;
    std::array<Ref<Node>, TabCount> pages;
    std::array<float, TabCount> pageHeights{};
    Ref<LayoutElement> body;
    Ref<ClickFirstScrollRect> scroll;
    Ref<ConfirmButton> reset;
    float bodyCap = 0;  // no page is seen taller than this
    std::vector<std::function<void()>> refreshers;  // one for each row that shows a setting, in their order
    std::array<Ref<RawImage>, 5> storyThumbs;       // by the picture's number, from 1
    Ref<Node> creditsRoot;
    Ref<ClickFirstScrollRect> creditsScroll;
};

} // namespace Marrowvane
