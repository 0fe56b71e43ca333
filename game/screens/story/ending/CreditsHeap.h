#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"

#include <array>
#include <vector>

namespace Marrowvane {

class CreditsStage;

// The basket on the hamster's head, the fruit that piles up in it, and the fruit that falls from the sky. The higher the heap,
// the more it leans behind; in the end it sways and topples.
class CreditsHeap {
public:
    void BuildBasket(CreditsStage& stage, Node* layer);
    void BuildRain(Node* layer);

    bool StepBasket(float dt, Vec2 head);  // it falls onto the head; true in the frame in which it lands
    void Carry(float dt, Vec2 head, bool landed);  // every frame while the hamster has it

    float Fill() const;  // from 0 to 1, full
    int Caught() const { return int(heap.size()); }  // each gives the hamster a nudge

    // A second of swaying, then everything flies. True when it does.
    void BeginWobble();
    bool StepWobble(float dt);
    void Topple(float headX);
    void StepFlying(float dt);  // what was thrown, and the sounds of where it lands

    void Rain(float dt, float near);  // around this place, the more the fuller the heap
    void DelayRain();
    void StepRain(float dt, bool catches);

private:
    struct Fruit {
        Ref<Image> image;
        int kind = 0;
        // Falling.
        Vec2 at;
        float speed = 0, angle = 0, spin = 0;
        // Caught.
        int row = 0, slot = 0;
        float aside = 0, jitter = 0, drop = 0;
    };
    struct Piece {  // thrown by a topple
        Ref<Image> image;
        bool basket = false;
        Vec2 at, speed, half;
        float angle = 0, spin = 0;
    };
    struct Line {  // where the next fruit is caught
        int row;
        float x, y, half;
    };
    static int Slots(int row) { return row % 2 ? 3 : 2; }
    Line NextLine() const;
    void Settle(Fruit fruit, const Line& line);
    void DropBasket();
    void PlaceCaught(const Fruit& fruit, float sway);
    Image* FruitImage(int kind);
    void GiveBack(const Ref<Image>& image);

    CreditsStage* stage = nullptr;
    Ref<Node> heapRoot, rainRoot;
    Ref<Image> basket;
    Vec2 basketSize;
    float basketY = 0, basketSpeed = 0;
    bool basketFalls = false;

    Vec2 floor;  // the middle of the lowest row, and where it lies
    std::vector<Fruit> heap, falling;
    std::vector<float> rows;  // their middles
    std::vector<Piece> thrown;
    std::vector<Ref<Image>> spare;
    float untilNext = 0;

    float wobble = 0, phase = 0, side = 0;
    bool wobbling = false;
    struct Landing { float at = 0, pitch = 1; };
    std::array<Landing, 7> landings;
    std::size_t nextLanding = std::tuple_size_v<decltype(landings)>;
    float sinceTopple = 0;
};

} // namespace Marrowvane
