#pragma once

#include "devtools/workbench/WorkbenchPicker.h"

#include <array>
#include <vector>

namespace Marrowvane {

class SurfaceArtWorkbench;
struct FruitDef;

// The column at the right of the workbench: the game's own fruit or any two pictures, how hard clicks tear, and how large the
// pictures are.
class WorkbenchPanel final : public Component {
public:
    // What the scene sets.
    Ref<SurfaceArtWorkbench> bench;
    std::vector<const FruitDef*> fruits;

    WorkbenchImages pictures;
    WorkbenchPicker picker;

    void Start() override;
    void Update() override;

private:
    struct Tab {
        ToolParts::Pressed head;
        Node* page;
    };
    struct Side {  // the rind or the flesh
        const char *name, *pickerTitle;
        Ref<Label> words;
    };
    struct Fruit {
        WorkbenchImage rind, flesh;
        ToolParts::Pressed button;
        RawImage *rindPicture, *fleshPicture;
    };
    Node* AddTab(Node* column, int index, const char* title, const char* name);
    void ShowTab(std::size_t index);
    void AddFruit(Node* page, int index);
    static void ShowStrip(RawImage* strip, Texture* texture);
    void ReadPictures();  // the files as they are now
    void AddSide(Node* page, std::size_t side, float top);
    void Choose(std::size_t side);
    void AddSliders(Node* column);
    void Refresh();

    std::vector<Tab> tabs;
    std::array<Side, 2> sides{{{"표면", "표면 선택", {}}, {"속살", "속살 선택", {}}}};
    std::vector<Fruit> fruitButtons;
    Ref<Label> strengthText, scaleText, status;
    Ref<Slider> strength, scale;
};

} // namespace Marrowvane
