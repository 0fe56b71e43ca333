#pragma once
#include "Engine.h"
#include "story/homeward/HomewardFarewell.h"

namespace Marrowvane {

struct CutleryDef;

// The interface is taken apart as the cutlery leaves: boons, garden, minion fruits, the shop's bars, the way to the jam tree.
// A tier's row in the shop goes with its last piece.
class HomewardErasure {
public:
    static constexpr float Seconds = 1.2f;

    HomewardErasure();
    void Begin() { stage = 0; }
    void Advance(float progress, bool atOnce);  // from 0 to 1
    void Repeat();  // hides again what its owners have rebuilt
    void EraseRow(const CutleryDef* def);
    void ErasePanel();
    void PlaySand() { sand.Play(); }
    int Stage() const { return stage; }

private:
    int stage = 0;
    HomewardSound sand;
};

} // namespace Marrowvane
