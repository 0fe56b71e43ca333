/*
 * Checks how landings and kills turn into sound. Landings reach the pool one by one and are
 * gathered for a moment, so most tests wait 0.06 seconds before they look for voices; those made
 * by hand may sound at once. The clips come from a kit found by the surface's id, unless the
 * surface or the piece brings its own. Voices are recognised by the names of their nodes,
 * LandVoice and KillVoice.
 */
#include "tests/platform/audio/Fixture.h"

#include "run/CutleryTable.h"
#include "run/LevelTable.h"
#include "run/PlayfieldBounds.h"

using namespace Marrowvane;

namespace {

class Landings : public AudioTest {
protected:
    SurfaceDef surface;
    CutleryDef fork;
    void SetUp() override {
        AudioTest::SetUp();
        // The field runs from -5 to 5 across, so a landing at x = 5 lies on the right edge. The
        // expected pans and notes depend on this.
        PlayfieldBounds::PlayfieldRect = {-5, -4, 10, 8};
        surface.id = "raw";
    }
    void Land(int count, float x, bool manual = false) {
        for (int i = 0; i < count; ++i) pool->PlayLanding(&surface, &fork, {x, 0}, 1, manual);
    }
};

} // namespace

TEST_F(Landings, ABurstSoundsAsOne) {
    Land(5, 5);
    EXPECT_TRUE(Sounding("LandVoice").empty());
    Wait(0.06);
    const auto voices = Sounding("LandVoice");
    ASSERT_EQ(voices.size(), 1u);
    // Five landings use the cluster recorded for four. At the same edge it is panned less far than
    // a single landing, 0.45 against 0.7.
    EXPECT_TRUE(voices[0]->clip->name.starts_with("raw/cluster_04_")) << voices[0]->clip->name;
    EXPECT_NEAR(voices[0]->pan, 0.45f, 0.001f);
}

TEST_F(Landings, OneAloneIsASingleSound) {
    Land(1, 5);
    Wait(0.06);
    const auto voices = Sounding("LandVoice");
    ASSERT_EQ(voices.size(), 1u);
    EXPECT_TRUE(voices[0]->clip->name.starts_with("raw/impact_"));
    EXPECT_NEAR(voices[0]->pan, 0.7f, 0.001f);
}

TEST_F(Landings, TheHandIsHeardAtOnce) {
    Land(1, 0, true);
    EXPECT_EQ(Sounding("LandVoice").size(), 1u);
    Frame::Step(0.02);
    // Only 0.02 seconds have passed, so this landing is gathered like any other and adds no second
    // voice yet.
    Land(1, 0, true);
    EXPECT_EQ(Sounding("LandVoice").size(), 1u) << "so soon it joins the others";
}

TEST_F(Landings, AStormStaysBelowItsLoudness) {
    float loudest = 0;
    Listener::Render(1);
    // Four landings in each step of 0.01 seconds make 400 a second, which the measured rate has to
    // reflect, while the voices stay at 14 or fewer.
    for (int i = 0; i < 300; ++i) {
        Land(3, float(i % 11) - 5);
        Land(1, 0, true);
        Frame::Step(0.01);
        for (float sample : Listener::Render(480)) loudest = std::max(loudest, std::abs(sample));
        EXPECT_LE(Sounding("LandVoice").size(), 14u);
    }
    EXPECT_GT(loudest, 0.1f);
    EXPECT_LT(loudest, 1);
    EXPECT_GT(pool->LandingRate(), 300);
}

TEST_F(Landings, NotesClimbAcrossTheFieldAndFallWithTheSize) {
    // Here x runs from -1 to 1. With ten notes the edges give 0 and 9, and the middle, 4.5, gives
    // 4. Larger tiers lower the note, 9 to 8 to 6 on the right, but never below 0, and a single
    // note leaves no choice.
    const struct { float x; int tier, count, note; } cases[] = {{-1, 1, 10, 0}, {0, 1, 10, 4}, {1, 1, 10, 9}, {1, 3, 10, 8}, {1, 7, 10, 6}, {-1, 7, 10, 0}, {1, 1, 1, 0}};
    for (const auto& c : cases) EXPECT_EQ(LandingVoices::NoteIndex(c.x, c.tier, c.count), c.note) << c.x << " " << c.tier;
    surface.id = "glass";
    Land(1, -5);
    Wait(0.06);
    const float left = Sounding("LandVoice").at(0)->pitch;
    // In tune means near a whole number of semitones, each a factor of 2 to the power of 1/12. The
    // 0.7 percent allowed is about an eighth of a semitone.
    EXPECT_NEAR(left, std::exp2(std::round(12 * std::log2(left)) / 12), left * 0.007f) << "in tune";
}

TEST_F(Landings, EverySurfaceHasItsKit) {
    const char* const ids[] = {"raw", "tanghulu", "frozen", "glass", "wax", "gilded", "pixel", "stone", "food", "crystal", "cosmic",
                               "jelly", "nacre", "soda", "stained", "lava", "popit", "knit", "crepe"};
    for (const char* id : ids) {
        surface.id = id;
        Clip* kill = pool->KillClipOf(&surface);
        EXPECT_TRUE(kill && kill->name == std::string(id) + "/kill_0") << id;
    }
    surface.id = "elsewhere";
    EXPECT_FALSE(pool->KillClipOf(&surface));
    Land(1, 0, true);
    EXPECT_TRUE(Sounding("LandVoice").empty()) << "no kit, no sound";
    fork.landClip = clip;
    // No time has passed since the silent landing, so one without a clip does not hold back the
    // next by hand.
    Land(1, 0, true);
    EXPECT_EQ(Sounding("LandVoice").size(), 1u) << "the piece's own";
}

TEST_F(Landings, AKitIsWholeOrAbsent) {
    // One count out of range, or a cluster size such as 0 or 3, drops the whole row with a single
    // warning, so no half-filled kit is ever found.
    const struct { const char* row; bool good; } cases[] = {
        {R"("impacts": 2)", true},
        {R"("impacts": 2, "kills": 1, "clusterSizes": [2, 4], "clusterVariants": 1, "impactEnv": [0.1, 0.5], "tonal": true)", true},
        {R"("impacts": 0)", false},
        {R"("impacts": -3)", false},
        {R"("impacts": 9)", false},
        {R"("impacts": 2, "kills": 7)", false},
        {R"("impacts": 2, "clusterSizes": [0, 2], "clusterVariants": 1)", false},
        {R"("impacts": 2, "clusterSizes": [3], "clusterVariants": 1)", false},
    };
    for (const auto& c : cases) {
        Log::Capture log;
        LandKits kits;
        kits.Read(fmt::format(R"({{"mats": [{{"id": "raw", {}}}]}})", c.row));
        EXPECT_EQ(kits.Material(&surface) != nullptr, c.good) << c.row;
        EXPECT_EQ(log.Count(Log::Level::Warning), c.good ? 0 : 1) << c.row;
    }
    LandKits kits;
    kits.Read(R"({"mats": [{"id": "raw", "impacts": 2, "tonal": true, "impactEnv": [0.1, 0.5, 0.2, 0, 0, 0, 0, 0, 0, -1]}]})");
    const LandKit& kit = *kits.Material(&surface);
    EXPECT_FALSE(kit.tonal) << "without notes";
    // Each level is at least as high as those after it, so 0.1 before 0.5 becomes 0.5, and the -1
    // becomes 0. The ten numbers serve the first impact only; the second keeps the default
    // envelope.
    EXPECT_EQ(kit.impacts[0].envelope.levels, (std::array<float, 10>{0.5f, 0.5f, 0.2f, 0, 0, 0, 0, 0, 0, 0})) << "it never rises";
    EXPECT_EQ(kit.impacts[1].envelope.levels, SoundEnvelope().levels);
    EXPECT_EQ(kits.Find(&surface, nullptr), &kit);
    surface.impactClips.emplace_back() = clip;
    EXPECT_EQ(kits.Find(&surface, nullptr)->impacts.at(0).clip, clip) << "the surface's own comes first";
}

TEST_F(Landings, ChainedKillsClimbAtADistance) {
    // Turns each pitch back into semitones above the plain clip. Sorting is needed because the
    // sources are not found in the order they were played.
    const auto pitches = [&] {
        std::vector<int> semis;
        for (SoundSource* source : Sounding("KillVoice")) semis.push_back(RoundToInt(12 * std::log2(source->pitch)));
        std::sort(semis.begin(), semis.end());
        return semis;
    };
    const auto kill = [&] { pool->PlayMaterialKill(&surface, {}, true); };
    kill();
    Wait(0.05);
    kill();
    Wait(0.05);
    kill();
    EXPECT_EQ(pitches(), std::vector<int>{0}) << "the next waits, and the one after takes its place";
    // 0.15 seconds after the first kill the waiting one has sounded, a semitone higher. It is one
    // voice for two calls, since only one kill can wait.
    Wait(0.05);
    EXPECT_EQ(pitches(), (std::vector<int>{0, 1}));
    Wait(0.15);
    kill();
    EXPECT_EQ(pitches().back(), 2);
    Wait(0.45);
    // Stops the voices that may still ring, so that only the new kill is counted.
    Silence();
    kill();
    EXPECT_EQ(pitches(), std::vector<int>{0}) << "a new chain";
}
