/*
 * Checks which music plays, how loud it is and how it changes. MusicState is plain calculation: it
 * turns the facts of the game and the previous role into the next role, and shapes the blends.
 * MusicDirector applies this to one child node for each track, which Track finds by name. Each
 * test starts in the game scene with the fades already over.
 */
#include "tests/platform/audio/Fixture.h"

#include "audio/MusicDirector.h"
#include "platform/TimeDirector.h"

using namespace Marrowvane;

namespace {

class Music : public AudioTest {
protected:
    void SetUp() override {
        Scenes::Define("SampleScene", [] {});
        Scenes::Define("TitleScene", [] {});
        TimeDirector::Boot();
        // The director can still be there from an earlier test, so it is booted only when there is
        // none.
        if (!MusicDirector::Instance) MusicDirector::Boot();
        Enter("SampleScene");
    }
    static void Enter(const char* scene) {
        ASSERT_TRUE(Scenes::Load(scene));
        // Two seconds in small steps let the fade between the scenes finish. Volumes read earlier
        // would lie somewhere in between.
        Wait(2);
    }
    static SoundSource* Track(std::string_view name) {
        for (Node* child : MusicDirector::Instance->GetNode().Children()) if (child->name == name) return child->Get<SoundSource>();
        return nullptr;
    }
};

} // namespace

TEST_F(Music, RolesFollowTheGame) {
    using R = MusicRole;
    // The order of the facts shows here: an ending beats a ceremony, a ceremony silences honey,
    // and crepe beats honey. A pause alone says nothing about shop or field, so there the previous
    // role decides.
    const struct { const char* what; MusicState::Facts now; R previous, next; } cases[] = {
        {"start", {}, R::Silent, R::Silent},
        {"title", {.title = true}, R::Silent, R::Title},
        {"field", {.gameplay = true}, R::Title, R::Field},
        {"ceremony", {.gameplay = true, .ceremonyBlocks = true, .honey = true}, R::Field, R::Silent},
        {"ending in a ceremony", {.gameplay = true, .ceremonyBlocks = true, .ending = true}, R::Silent, R::Ending},
        {"between runs", {.gameplay = true, .shopping = true}, R::Silent, R::Shop},
        {"paused between runs", {.gameplay = true, .paused = true}, R::Shop, R::Shop},
        {"paused in play", {.gameplay = true, .paused = true}, R::Field, R::Field},
        {"honey", {.gameplay = true, .honey = true}, R::Field, R::Honey},
        {"crepe in honey", {.gameplay = true, .honey = true, .crepe = true}, R::Honey, R::Crepe},
    };
    for (const auto& c : cases) EXPECT_EQ(MusicState::Resolve(c.now, c.previous), c.next) << c.what;
}

TEST_F(Music, BlendsKeepTheirPower) {
    // Steps of 0.125 are exact in binary, so t really reaches 1. Without the last flag the squares
    // of both gains add up to 1; with it the gains themselves do.
    for (float t = 0; t <= 1; t += 0.125f) {
        const float in = MusicState::Blend(0, 1, t, false), out = MusicState::Blend(1, 0, t, false);
        EXPECT_NEAR(in * in + out * out, 1, 0.001f);
        EXPECT_NEAR(MusicState::Blend(0, 1, t, true) + MusicState::Blend(1, 0, t, true), 1, 0.001f);
    }
}

TEST_F(Music, EachSceneHasItsTrack) {
    EXPECT_EQ(MusicDirector::Instance->CurrentRole(), MusicRole::Field);
    EXPECT_TRUE(Track("Music/field")->IsPlaying());
    EXPECT_NEAR(Track("Music/field")->volume, 0.5f * 0.409f, 0.001f);
    const int at = Track("Music/field")->SamplePosition();
    Enter("TitleScene");
    EXPECT_TRUE(Track("Music/title")->IsPlaying());
    EXPECT_FALSE(Track("Music/field")->IsPlaying());
    Enter("SampleScene");
    EXPECT_GT(Track("Music/field")->SamplePosition(), at) << "it goes on where it was";
}

TEST_F(Music, StepsBackBehindAPauseAndImportantSounds) {
    const float before = Track("Music/field")->volume;
    const auto db = [&] { return 20 * std::log10(Track("Music/field")->volume / before); };
    MusicDirector::Duck(MusicDirector::Cue::Reveal, -4, 1);
    // Ducks do not add up: -4 and -5 together give -5, not -9, and both have worn off four seconds
    // later.
    MusicDirector::Duck(MusicDirector::Cue::Boss, -5, 0.5f);
    Wait(0.3);
    EXPECT_NEAR(db(), -5, 0.1f) << "the deeper one";
    Wait(4);
    EXPECT_NEAR(db(), 0, 0.1f);
    Node* owner = Node::Create("menu");
    TimeDirector::Pause(owner);
    // Game time stands still during the pause, so the music has to fade by real time to arrive at
    // -6.
    Wait(4);
    EXPECT_NEAR(db(), -6, 0.1f);
}

TEST_F(Music, StandsStillInTheBackground) {
    Application::TellFocused(false);
    Wait(0.25);
    EXPECT_FALSE(Track("Music/field")->IsPlaying());
    // The position is taken once the track has stopped, and a second later it must be the same, so
    // that the music resumes where it broke off.
    const int at = Track("Music/field")->SamplePosition();
    Wait(1);
    EXPECT_EQ(Track("Music/field")->SamplePosition(), at);
    Application::TellFocused(true);
    Wait(0.7);
    EXPECT_TRUE(Track("Music/field")->IsPlaying());
    EXPECT_GT(Track("Music/field")->SamplePosition(), at);
}

TEST_F(Music, SurvivesANewOutput) {
    const int at = Track("Music/field")->SamplePosition();
    Listener::OnOutputChanged(false);
    Frame::Step(0.01);
    // The volume drops to almost nothing on the first frame after the change and rises again from
    // there, while the position carries on instead of starting over.
    EXPECT_LT(Track("Music/field")->volume, 0.01f);
    Wait(0.7);
    EXPECT_GT(Track("Music/field")->SamplePosition(), at);
    EXPECT_NEAR(MusicDirector::Instance->OutputGain(), 0.5f, 0.01f);
}
