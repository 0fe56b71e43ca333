#pragma once

#include "run/Homeward.h"

#include <memory>
#include <optional>
#include <vector>

namespace Engine {
class Image;
class RawImage;
class Texture;
}

namespace Marrowvane {

class HomewardActors;
class HomewardArmy;
class HomewardErasure;
class HomewardFarewell;
class HomewardField;
class HomewardInvitation;
class HomewardVeil;
class LevelController;

// The way home: what the last door leads to. The run goes on with everything at its best until the road ends at a seed. The
// hamster takes it into its cheek, and the way leads back through all levels, on which the cutlery says goodbye and the game
// takes itself apart, until one fork is left on the first fruit. Then the hamster leaves, and the ending plays.
//
// How far it has come is kept with the transcend record: a game that is closed on the way goes on there.
class HomewardDirector final : public Homeward {
public:
    static inline Ref<HomewardDirector> Instance;
    static int SeedIndex();  // the level where the road ends

    // Out of line: its parts are known only there.
    HomewardDirector();
    ~HomewardDirector() override;
    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    enum Stored { AtSeed = 1, OnReturn = 2 };  // how far the transcend record says it has come

    // The road to its end.
    void OnTranscendChanged();
    void Begin();
    void GiveUp();
    void FillTree() const;
    void FillArmy();
    void Resume();
    void OnEnterGame();
    void OnProgressKill();
    void TickForward();
    bool ReachedSeed() const;
    void Enter(Phase next);
    double Clock() const { return Time::Real() - menuSeconds; }  // of what plays by itself: it waits in a menu
    float Since(double start, float seconds) const { return Time::Share(Clock(), start, seconds); }

    // The seed, and the pot that waits for it (HomewardPouch.cpp).
    void EnterSeed(int index, bool resumed);
    void ShowSeedField(bool animate);
    void TickSeedField();
    void ScreenResized();
    void BeginInvite();
    void WarmFarewell() const;
    void OnPotHeld();
    Routine Pouch();
    Routine ShrinkSeed();
    Routine WalkToSeed();
    Routine TakeSeed();
    Routine WalkHome();
    Routine OpenField();
    Routine KeepVoid(float seconds);
    void DrawVoid();
    using Place = Vec2 (HomewardDirector::*)() const;  // on the screen
    Routine WalkHamster(Place to, float longest);
    void MoveHamster();
    Vec2 BesideSeed() const;
    static constexpr Vec2 HamsterMouth{32, 29.5f};  // in its picture
    static Vec2 OnHamster(Vec2 pixel);  // on the screen; pixels of its picture from the lower left corner
    Vec2 MouthOnField() const;
    void AddCheek();
    void FollowCheek();
    static float HamsterTexel();

    // The way back (HomewardReturn.cpp).
    void BeginReturn(int start, bool resumed);
    void ResumeReturn();
    void TickReturn();
    void Postpone(double seconds);
    void OnReturnKill(int killed);
    void BeginStop(std::size_t next, double when);
    void SkipStops();
    void BeginFinal();
    double LandingDamage() const override;
    float FarewellProgress() const { return float(farewellDone) / float(std::max(1, farewellTotal)); }
    Routine HideErasedLater();

    // Its end (HomewardEnding.cpp).
    Routine Ending();
    Routine SettleLastFork();
    Routine CloseDrawer();
    Routine SayFarewell();
    Routine Say(const char* key, float shown, double seconds);
    Vec2 FarewellPlace() const;
    Routine DropSeed();
    Routine PlayEnding();
    void LeaveField();

    void ReleaseGame();  // when it is over, or the scene ends

    double phaseAt = 0;   // real time, as all but the road's own clocks
    double menuSeconds = 0;  // spent in menus
    bool begun = false;   // at most once in the life of a scene
    Ref<LevelController> level;
    double levelSince = 0, forwardAt = 0;  // game time

    std::unique_ptr<HomewardField> field;
    double shellAt = Time::LongAgo;
    bool shellRevealing = false;

    std::unique_ptr<HomewardVeil> veil;
    std::unique_ptr<HomewardInvitation> invitation;
    std::unique_ptr<HomewardActors> actors;
    Vec2 seedAt;          // on the field, while the hamster takes it
    float seedZoom = 0;
    Ref<Image> cheek;
    Place hamsterPlace = nullptr;  // none: at home
    bool hamsterMoves = false;

    std::unique_ptr<HomewardArmy> army;
    std::unique_ptr<HomewardFarewell> farewell;
    std::unique_ptr<HomewardErasure> erasure;
    std::vector<int> stops;
    std::size_t stop = 0;
    double stopStart = 0, panelEraseAt = -1, finalKillAt = -1, fruitSince = 0;
    float stopSeconds = 0;
    int farewellDone = 0, farewellTotal = 0, farewellBase = 0;  // stops; those before a load count too

    Owned<Texture> droppedTexture;
    Ref<RawImage> droppedSeed;
};

} // namespace Marrowvane
