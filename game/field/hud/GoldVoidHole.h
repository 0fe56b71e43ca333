#pragma once

#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "kit/TexelBuffer.h"

#include <array>
#include <memory>
#include <vector>

namespace Marrowvane {

// Where nothing is sold, the purse is a hole into the void: motes drift in it, and each coin that falls in leaves a ripple.
class GoldVoidHole final : public Component {
public:
    // Over a plate and a little beyond its edges, closed at first. Coins arrive at the sink.
    static GoldVoidHole* Attach(Node* plate, Node* sink);
    void SetOpen(bool open);
    const TexelBuffer* Picture() const { return picture.get(); }  // once it was open

    void Update() override;

private:
    enum class Part : std::uint8_t { Outside, Rim, Shadow, Inside };
    struct Ripple {
        int x, y;
        double born = 0;
    };
    void FitPicture();
    std::vector<int> Edge(int length, int side) const;
    void Paint(double now);
    void PaintRipple(const Ripple& ripple, float age);
    void AddRipple();
    Color32 Mote(int x, int y) const;
    Part& At(int x, int y) { return parts[std::size_t(x + y * picture->W)]; }

    Ref<Node> sink;
    std::unique_ptr<TexelBuffer> picture;
    std::vector<Part> parts;  // of its texels
    std::array<Ripple, 6> ripples{};
    std::size_t nextRipple = 0;
    double repaintAt = 0, lastRipple = Time::LongAgo;
    float drift = 0;  // seconds
};

} // namespace Marrowvane
