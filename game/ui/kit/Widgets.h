#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/canvas/TextGraphic.h"
#include "game/Engine.h"
#include "game/ui/text/UiFonts.h"

#include <array>
#include <functional>
#include <span>

namespace Marrowvane {

// Four short dashes that run clockwise around a rectangle.
class RunningBorder final : public Component {
public:
    static constexpr int Pieces = 4, DashTexels = 5;
    static constexpr float BaseSpeed = 18;  // texels a second

    static RunningBorder* Attach(Node* target);
    bool Running = false;
    float SpeedScale = 1;
    void Pulse(float seconds);  // runs at least this long
    void SetInk(Color ink);

    void LateUpdate() override;

private:
    void Hide();

    std::array<Ref<Image>, Pieces * 2> parts;  // two for each dash, so that it can turn a corner
    float offset = 0;
    double pulseUntil = -1;
    bool shown = false;
};

// Collects painted blocks of pixels on shared pages.
class RuntimeSheet {
public:
    static constexpr int Pad = 1;
    RuntimeSheet(std::string name, int size) : name(std::move(name)), size(size) {}
    static RuntimeSheet& Garden();

    // Pixels with the bottom row first.
    Sprite* Add(std::span<const Color32> src, int w, int h, Vec2 pivot, float pixelsPerUnit, std::string spriteName);

private:
    struct Page { Ref<Texture> tex; int x = 0, y = 0, rowH = 0; };
    Texture* NewTexture(int w, int h);
    std::string name;
    int size;
    std::vector<Page> pages;
};

// A labelled switch over somebody's bool.
class AutoSwitch final : public Component {
public:
    static AutoSwitch* Create(Node* parent, std::string name, std::string_view text, TextRole role, Vec2 size, std::function<bool()> get,
                              std::function<void(bool)> set);
    bool On() const { return get && get(); }
    void SetText(std::string_view text);
    RunningBorder* Border() const { return border; }

    void Update() override { Paint(); }
    void PointerEnter(PointerEvent&) override;
    void PointerExit(PointerEvent&) override;
    void PointerClick(PointerEvent& event) override;

private:
    void Paint();

    std::function<bool()> get;
    std::function<void(bool)> set;
    Ref<Image> plate, boxOuter, boxInner, mark;
    Ref<Label> label;
    Ref<RunningBorder> border;
    bool hover = false;
    int painted = -1;  // bit 0 on, bit 1 hovered
};

// A straight line as a rectangle of its own.
void AddBar(MeshBuilder& mesh, Vec2 from, Vec2 to, float thickness, Color32 ink);

// A thick curve between two rectangles.
class BezierLineUI final : public Graphic {
public:
    Ref<Node> pointA, pointB;
    float thickness = 6, curveStrength = 0.18f;
    int segments = 16;
    void Set(Node* a, Node* b);
    void Fill(MeshBuilder& mesh) override;
};

} // namespace Marrowvane
