#pragma once

#include "engine/canvas/TextGraphic.h"
#include "Engine.h"
#include "kit/TexelGrid.h"
#include "progression/RelicCatalog.h"

namespace Marrowvane {

class RelicBurst;

// A small plate with a word on it: how many copies there are, or that something is new.
class RelicChip {
public:
    static constexpr float Height = 27;
    static Sprite* EdgeSprite();  // a thin frame without its corner pixels

    void Build(Node* parent, std::string name, Vec2 corner, Color fill, Color ink);
    void Write(std::string_view text);  // without a text it hides
    void Paint(Color edge, Color ink);
    void Show(bool shown) { root->SetActive(shown); }
    void MoveTo(Vec2 position) { root->SetAnchoredPosition(position); }

private:
    Ref<Node> root;
    Ref<Image> edge;
    Ref<Label> label;
};

// The square card of a relic. It knows nothing of the game: its window tells it everything. When the relic was just won, the
// card also celebrates that.
class RelicCard final : public Component {
public:
    static constexpr int MinTexels = 12;

    // Its side in texels of the interface, and the size of its icon in steps of 32 units.
    static RelicCard* Create(Node* parent, std::string name, int texels, int iconScale);
    int Texels() const { return texels; }
    void Resize(int texels, int iconScale);
    void FitIcon();  // to a screen or a window of another size
    static inline Fresh<float> WindowScale{1};  // of the window on which the cards lie, at rest

    void Show(RelicRarity rarity, bool owned, Sprite* icon, int seed);  // cards of different seeds shimmer at different times
    void SetStack(int count, bool capped);
    void SetUnseen(bool unseen);
    void SetSelected(bool selected);

    // While it comes out of its capsule, 0 to 1.
    void SetOpening(float progress);
    // Just won, `age` seconds ago; negative: not yet to be seen. From then on the next calls above only take note, until
    // it is cleared.
    void SetAcquire(float age, bool first, int stacksNow, bool cappedNow, Node* burstLayer);
    void ClearAcquire();

    void Update() override;
    void LateUpdate() override;
    void Destroyed() override;

private:
    void Build(int iconScale);
    void ApplySize(int iconScale);
    float IconTexel() const;
    bool Lively() const;
    void Blink(double now);
    void Compose(double now, bool animated);
    void WriteStack(int count, bool capped);

    // Steps of the celebration.
    void DropTag(float age, bool lively);
    void CountUp(float age, int stacksNow, bool cappedNow);
    void RaisePlusOne(bool shown, float age);
    void ShowBurst(float age, bool lively, Node* layer);

    Ref<Node> body;
    Ref<RawImage> frame;
    Ref<Image> icon, bracket;
    Ref<Label> plusOne;
    RelicChip stack, tag;
    Ref<RelicBurst> burst;

    Owned<Texture> picture;          // of the frame
    TexelGrid composed, uploaded;

    int texels = MinTexels, iconScale = 2, seed = 0, stacks = 0;
    RelicRarity rarity{};
    bool owned = false, capped = false, unseen = false, selected = false, acquiring = false, firstCopy = false;
    bool dirty = true;
    float flash = 0, composedFlash = 0;
    double nextFrame = 0;
};

} // namespace Marrowvane
