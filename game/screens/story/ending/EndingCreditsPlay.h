#pragma once
#include "engine/canvas/Canvas.h"
#include "Engine.h"
#include "story/ending/CreditsBits.h"
#include "story/ending/CreditsHamster.h"
#include "story/ending/CreditsHeap.h"
#include "story/ending/CreditsSign.h"
#include "story/ending/CreditsStage.h"

#include <array>

namespace Marrowvane {

// What plays while the credits pass: behind their lines sparkles drift over an evening sky, before them a hamster catches
// falling fruit in its basket, led by the pointer. Without its pictures the credits are text alone.
class EndingCreditsPlay {
public:
    EndingCreditsPlay(Node* root, Node* credits);  // the sky goes behind the lines
    ~EndingCreditsPlay();
    EndingCreditsPlay(const EndingCreditsPlay&) = delete;
    EndingCreditsPlay& operator=(const EndingCreditsPlay&) = delete;

    float BuildLogo(Node* column, float y);  // the game's name at a depth of the column; answers where it ends

    void Begin();
    void Tick(float dt, bool rains, float creditsY);
    void TickBackdrop(float dt) { if (backdropGroup->GetNode().ActiveSelf()) backdrop.Tick(dt); }
    void SetAlpha(float alpha) { group->SetAlpha(alpha); }
    void SetBackdropAlpha(float alpha);

    void ShowSign() { sign.Show(); }
    bool SignReached() const { return !ready || sign.Reached(hamster); }

private:
    static CanvasGroup* AddGroup(Node* root, const char* name);
    bool BuildPlay(Node* layer);
    void TickLogo(float dt);
    void TickLoad(float dt, bool rains);

    CreditsStage stage;
    Ref<CanvasGroup> backdropGroup, group;
    CreditsBackdrop backdrop;
    CreditsChips chips;
    CreditsHamster hamster;
    CreditsSweat sweat;
    CreditsHeap heap;
    CreditsSign sign;
    bool ready = false, started = false;
    float risen = 0;

    std::array<Ref<Node>, 3> logo;  // its parts hop, each at its own pace
    float logoClock = 0, logoMiddle = 0;
};

} // namespace Marrowvane
