/*
 * Builds the column of controls and keeps it in step with the bench. Buttons and sliders only call
 * the bench; the bench then raises OnChanged, and Refresh writes its state back into texts,
 * sliders and marks. So the bench holds the truth, and the panel keeps no copy of the chosen
 * pictures or values. Start must build all controls before it listens, since Refresh writes to
 * them without a test.
 */
#include "devtools/workbench/WorkbenchPanel.h"

#include "engine/canvas/Canvas.h"
#include "devtools/workbench/SurfaceArtWorkbench.h"
#include "kit/UiKit.h"
#include "run/LevelTable.h"

#include <fmt/format.h>

namespace Marrowvane {
namespace {

using Parts = ToolParts;
// Two halves with a gap of 10 fill the width: 28 + 237 = 265, then 275 + 237 = 512, which is also
// 28 + 484.
constexpr float Left = 28, Width = 484, HalfWidth = 237, RightHalf = 275;

std::string Describe(const WorkbenchImage& image, const Texture* copy) {
    // The size comes from the bench's copy, so without one only the name is shown.
    if (!image) return "이미지를 선택하세요";
    return copy ? fmt::format("{}\n{} × {} px", image.name, copy->Width(), copy->Height()) : image.name;
}

} // namespace

void WorkbenchPanel::Start() {
    Canvas* canvas = Canvas::Make("Workbench UI", 100, &GetNode());
    canvas->GetNode().Get<CanvasScaler>()->SetExpand({1920, 1080});
    Node* column = Parts::Box(&canvas->GetNode(), "Controls", {}, Parts::Panel);
    column->SetAnchors({1, 0}, {1, 1});
    column->SetPivot({1, 0.5f});
    column->SetSizeDelta({540, 0});

    Parts::Text(column, {Left, 25, Width, 60}, "표면 작업실", TextRole::Title);
    Parts::Text(column, {Left, 95, Width, 42}, "표면을 클릭하면 파임이 누적됩니다.", TextRole::Caption);
    Node* presets = AddTab(column, 0, "과일 확인", "Fruit Presets");
    Parts::Text(presets, {Left, 2, Width, 36}, "현재 게임 타일 · 왼쪽 껍질 / 오른쪽 속살", TextRole::Caption);
    for (int i = 0; i < int(fruits.size()); ++i) AddFruit(presets, i);
    Node* manual = AddTab(column, 1, "직접 설정", "Manual Sources");
    AddSide(manual, 0, 16);
    AddSide(manual, 1, 182);
    Parts::Text(manual, {Left, 360, Width, 48}, "선택한 이미지만 바꿔 조합을 비교합니다.", TextRole::Caption);
    AddSliders(column);
    Parts::Press(column, {Left, 948, HalfWidth, 54}, "깨끗하게 초기화", [this] { bench->ClearSurface(); });
    Parts::Press(column, {RightHalf, 948, HalfWidth, 54}, "새로고침", [this] {
        // The previews are read anew first, then the bench copies its two pictures again from
        // their present files. The tears stay.
        ReadPictures();
        bench->RefreshTextures();
    });
    status = Parts::Text(column, {Left, 1012, Width, 62}, {}, TextRole::Caption);

    picker.Build(canvas->GetNode(), pictures);
    // Only after AddFruit has made the buttons, since this fills their strips and decides which
    // can be pressed.
    ReadPictures();
    ShowTab(0);
    // From here on each change of the bench refreshes the panel, so the first fruit set below
    // already shows up by this way.
    bench->OnChanged.Add(this, &WorkbenchPanel::Refresh);
    if (!fruitButtons.empty()) bench->SetSources(fruitButtons[0].rind, fruitButtons[0].flesh);
    // Without any fruit nothing has been announced yet, and this call fills the texts and sliders.
    Refresh();
}

// Carried over each frame, so that a click meant for the open picker doesn't tear the fruit behind
// it.
void WorkbenchPanel::Update() { bench->ignoresClicks = picker.IsOpen(); }

// --- Pages ---

Node* WorkbenchPanel::AddTab(Node* column, int index, const char* title, const char* name) {
    const auto show = [this, index] { ShowTab(std::size_t(index)); };
    const auto head = Parts::Press(column, {index == 0 ? Left : RightHalf, 147, HalfWidth, 54}, title, show, TextRole::Label);
    // Both pages take the same rectangle, so they rely on ShowTab to leave only one active.
    Node* page = Parts::Place(Node::CreateRect(name, column), {0, 214, 540, 488});
    // ShowTab compares the index with the place in this list, so tabs must be added in the order
    // of their indices.
    tabs.push_back({head, page});
    return page;
}

void WorkbenchPanel::ShowTab(std::size_t index) {
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        tabs[i].page->SetActive(i == index);
        tabs[i].head.Mark(i == index);
    }
}

void WorkbenchPanel::AddFruit(Node* page, int index) {
    const FruitDef& fruit = *fruits[std::size_t(index)];
    // The path is put together from the fruit's id without looking for the file. ReadPictures
    // finds out later whether it can be shown.
    const auto skin = [&](const std::string& name) { return WorkbenchImage{"Art/Fruit/" + name, {}, name}; };
    const WorkbenchImage rind = skin(fruit.id + "_rind"), flesh = skin(fruit.id + "_flesh");
    // Two columns, filled row by row: index 3 goes to the right half at 46 + 72 * 1 = 118, as
    // index / 2 drops the remainder.
    const auto made = Parts::Press(page, {index % 2 ? RightHalf : Left, 46 + 72 * float(index / 2), HalfWidth, 64}, fruit.Name(),
                                   [this, rind, flesh] { bench->SetSources(rind, flesh); }, TextRole::Caption);
    made.title->SetAnchor(TextAnchor::UpperLeft);
    made.title->GetNode().Stretch(12, 30, 12, 0);
    Node* node = &made.button->GetNode();
    // Two strips of 104 fit the button's 237 with 12 left at either end: 12 to 116 and 121 to 225.
    fruitButtons.push_back({rind, flesh, made, Parts::Picture(node, {12, 37, 104, 22}), Parts::Picture(node, {121, 37, 104, 22})});
}

// A strip of the picture, enlarged.
void WorkbenchPanel::ShowStrip(RawImage* strip, Texture* texture) {
    constexpr float Enlarged = 2;
    // The window is a share of the texture. A strip of 104 × 22 shows 52 × 11 texels, which is
    // 0.25 × 0.25 of a texture of 208 × 44.
    const Vec2 texels = strip->GetNode().Size() / Enlarged;
    strip->SetTexture(texture);
    if (texture) strip->SetWindow({0, 0, texels.x / texture->Size().x, texels.y / texture->Size().y});
}

void WorkbenchPanel::ReadPictures() {
    // Reading drops the old previews, so each strip has to be given its texture again right after.
    pictures.Read();
    for (const Fruit& fruit : fruitButtons) {
        ShowStrip(fruit.rindPicture, pictures.Show(fruit.rind));
        ShowStrip(fruit.fleshPicture, pictures.Show(fruit.flesh));
        // A fruit can be chosen only if both its pictures could be read.
        fruit.button.button->SetInteractable(fruit.rindPicture->GetTexture() && fruit.fleshPicture->GetTexture());
    }
}

void WorkbenchPanel::AddSide(Node* page, std::size_t side, float top) {
    Parts::Text(page, {Left, top + 2, 230, 48}, sides[side].name, TextRole::Heading);
    Parts::Press(page, {374, top, 138, 54}, "선택", [this, side] { Choose(side); });
    sides[side].words = Parts::Text(page, {Left, top + 64, Width, 88}, {}, TextRole::Small);
}

void WorkbenchPanel::Choose(std::size_t side) {
    // Only the chosen side changes; the other is passed back as the bench has it at that moment.
    // SetSources takes both by value, so it gets a copy of its own member.
    picker.Open(sides[side].pickerTitle, [this, side](const WorkbenchImage& image) {
        if (side == 0) bench->SetSources(image, bench->Flesh());
        else bench->SetSources(bench->Rind(), image);
    });
}

void WorkbenchPanel::AddSliders(Node* column) {
    strengthText = Parts::Text(column, {Left, 709, Width, 42}, {}, TextRole::Heading);
    strength = Parts::Slide(column, {Left, 753}, Width, {0, 1}, [this](float value) { bench->SetErosionStrength(value); });
    scaleText = Parts::Text(column, {Left, 813, Width, 42}, {}, TextRole::Heading);
    // The slider runs over the logarithm, so equal ways double the size: 0.25 is -2, 1 is 0 and 8
    // is 3. The game's own size thus stands two fifths along, and exp2 turns the position back
    // into a scale.
    scale = Parts::Slide(column, {Left, 857}, Width, {std::log2(SurfaceArtWorkbench::SmallestScale), std::log2(SurfaceArtWorkbench::LargestScale)},
                         [this](float value) { bench->SetTextureScale(std::exp2(value)); });
    Parts::Text(column, {Left, 907, Width, 33}, "0.25배       1배 = 현재 게임       8배", TextRole::Caption);
}

// --- What it says ---

void WorkbenchPanel::Refresh() {
    sides[0].words->SetText(Describe(bench->Rind(), bench->RindCopy()));
    sides[1].words->SetText(Describe(bench->Flesh(), bench->FleshCopy()));
    strengthText->SetText(fmt::format("파임 강도  {:.0f}%", bench->ErosionStrength() * 100));
    scaleText->SetText(fmt::format("텍스처 크기  {:.2f}배", bench->TextureScale()));
    // The sliders get the bench's values, which it has clamped, even when the change came from a
    // slider.
    strength->SetValue(bench->ErosionStrength(), false);
    scale->SetValue(std::log2(bench->TextureScale()), false);
    status->SetText(bench->Status());
    // Pictures are compared by file and sprite, not by name, so a fruit is also marked when the
    // same two files were picked by hand.
    for (const Fruit& fruit : fruitButtons) fruit.button.Mark(bench->Rind() == fruit.rind && bench->Flesh() == fruit.flesh);
}

} // namespace Marrowvane
