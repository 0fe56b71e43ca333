#pragma once
#include "engine/canvas/Graphic.h"
#include "Engine.h"
#include "kit/UiMotion.h"
#include "story/ending/CreditsBits.h"

#include <vector>

namespace Marrowvane {

class CreditsStage;

// The hamster of the credits. It looks out of the pile, jumps out, waits for its basket and follows the pointer. When its load
// topples, it is thrown off, digs itself into the pile and begins anew.
class CreditsHamster {
public:
    enum class State { Hidden, Alert, Peek, Jump, Basket, Ready, Wobble, Flying, Buried };

    bool Build(CreditsStage& stage, Node* layer, CreditsChips& chips);  // false without pictures
    void BuildExclaim(Node* layer);

    State Now() const { return state; }
    bool Carries() const { return state == State::Basket || state == State::Ready || state == State::Wobble; }
    void Appear();       // an exclamation mark hops above the pile
    void Tick(float dt);
    Vec2 Head() const { return head; }  // the middle of its top
    float X() const { return x; }

    void Wait(State next) { state = next; }
    void Squash(float kick) { squash.Kick(kick); }
    void ThrowOff();

private:
    struct Frame {
        Owned<Sprite> sprite;
        int top;       // of its head above its feet
        float aside;   // how far the head is off the middle
    };
    void Peek();
    float Arrive(float dt);  // how high its feet are
    void Walk(float dt);
    void Fly(float dt);
    void Dig();
    void Pose(float angle, Vec2 at);

    // The exclamation mark.
    void TickExclaim(float dt);
    void KnockExclaim();
    bool ExclaimRests() const { return exclaim.image && !exclaim.away && exclaim.image->GetNode().ActiveSelf(); }

    CreditsStage* stage = nullptr;
    CreditsChips* chips = nullptr;
    std::vector<Frame> frames;
    int feetRow = 0;
    Ref<Image> image;

    State state = State::Hidden;
    float since = 0;  // its last step of an arrival
    float x = 0, aim = 0, walkClock = 0, jumpY = 0, jumpSpeed = 0, shake = 0;
    std::size_t frame = 0;
    bool facesRight = false, bumped = false;
    UiSpring squash{SpringPreset::Juice};
    Vec2 head, flight, flightSpeed;
    float angle = 0, spin = 0;

    struct Exclaim {
        Ref<Image> image;
        Vec2 size, at, speed;
        float rest = 0, angle = 0, spin = 0, life = 0;
        bool away = false;
    } exclaim;
};

} // namespace Marrowvane
