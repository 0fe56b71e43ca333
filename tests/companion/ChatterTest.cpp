#include "bonus/HotTime.h"
#include "companion/DiVirChatter.h"
#include "companion/DiVirDialog.h"
#include "companion/HamsterCompanion.h"
#include "companion/TutorialKeys.h"
#include "persistence/SaveSystem.h"
#include "progression/RelicSystem.h"
#include "progression/TranscendSystem.h"
#include "run/AscensionSystem.h"
#include "text/Loc.h"
#include "tests/ui/hud/GameScreen.h"

#include <set>

namespace Marrowvane {
namespace {

using Kind = DiVirChatter::Kind;
using Group = DiVirLines::Group;

TEST(DiVirLines, AllHaveATextInBothLanguages) {
    std::vector<std::string> keys;
    const auto add = [&](const auto& lines) { keys.insert(keys.end(), std::begin(lines), std::end(lines)); };
    for (int group = 0; group < int(Group::Count); ++group)
        for (const auto& lines : DiVirLines::Of(Group(group)).stages) add(lines);
    for (int stage = 0; stage < 5; ++stage) {
        add(DiVirLines::Idle(stage));
        add(DiVirLines::Cycle(stage));
        if (!DiVirLines::Enter(stage).empty()) keys.emplace_back(DiVirLines::Enter(stage));
    }
    add(DiVirLines::Features), add(DiVirLines::Pictures);
    for (std::string_view surface : DiVirLines::Materials) keys.push_back("divir.mat." + std::string(surface));
    for (std::string_view tier : DiVirLines::Tiers) keys.push_back("divir.cut." + std::string(tier));
    for (const auto& feature : TutorialKeys::Features) keys.emplace_back(feature.key);
    add(std::initializer_list<const char*>{"divir.intro.hello", "divir.intro.favor", "divir.intro.ask", "divir.tut.throw", "divir.tut.throw_ok", "divir.tut.ascend",
        "divir.tut.tree_buy", "divir.tip.jam", "divir.tip.shop", "divir.tip.honey", "divir.tip.flip", "divir.tip.upgrade", "divir.tip.boss", "divir.tip.boss2", "divir.tip.click",
        "divir.tip.ctrl", "divir.tip.jump", "divir.tip.boon", "divir.tip.comfort", "divir.tip.drag", "divir.tip.stuck", "divir.nudge.1", "divir.nudge.4", "divir.first.honey",
        "divir.first.crepe", "divir.first.end", "divir.first.run2", "divir.asc.5", "divir.asc.10", "divir.first.legend", "divir.first.relic", "divir.first.harvest",
        "divir.first.flip", "divir.first.golden", "divir.first.merge", "tut.skip", "divir.nameplate"});
    for (const char* language : {"ko", "en"}) {
        Loc::SetLanguage(language);
        for (const std::string& key : keys) EXPECT_TRUE(Loc::Has(key)) << language << ' ' << key;
    }
}

TEST(DiVirLines, FollowTheStory) {
    struct Case { int transcends; std::vector<std::string> doors; bool gate; int stage; } cases[] = {
        {0, {}, false, 0}, {1, {}, false, 1}, {3, {}, false, 2}, {1, {"c1"}, false, 2}, {1, {}, true, 3}, {9, {"c1", "c2"}, true, 3}, {9, {"c1", "c2", "c3", "c4"}, true, 4}};
    for (const auto& [transcends, doors, gate, stage] : cases) {
        TranscendSystem::State.count = transcends;
        TranscendSystem::State.cleared = doors;
        TranscendSystem::State.gate = gate;
        EXPECT_EQ(DiVirChatter::Stage(), stage);
    }
    // The second stage still knows what the first one said; later ones don't.
    Mulberry chance(1);
    for (auto [stage, lines] : {std::pair{0, 5u}, {1, 7u}, {2, 2u}, {3, 2u}, {4, 1u}}) {
        std::set<std::string_view> heard;
        for (int i = 0; i < 200; ++i) heard.insert(DiVirLines::Pick(Group::Pet, stage, chance));
        EXPECT_EQ(heard.size(), lines) << stage;
    }
    for (auto [key, prattle] : {std::pair{"hamster.touch", true}, {"divir.p2.re.run", true}, {"divir.p2.enter", false}, {"divir.pic.1", false}, {"divir.tut.throw", false}})
        EXPECT_EQ(DiVirLines::IsPrattle(key), prattle) << key;
}

class Chatter : public GameScreen {
protected:
    static AscensionSystem& Run() { return *AscensionSystem::Instance; }
    static DiVirChatter& It() { return *DiVirChatter::Instance; }
    static std::string Heard(double seconds) {
        std::string heard, last;
        for (const double end = Time::Real() + seconds; Time::Real() < end;) {
            Play(0.25);
            const std::string now(DiVirDialog::CurrentKey());
            if (now != last && !now.empty()) heard += now + " ";
            last = now;
        }
        return heard;
    }
};
INSTANTIATE_TEST_SUITE_P(, Chatter, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(Chatter, WaitsItsTurn) {
    EXPECT_TRUE(It().Enqueue("divir.re.run1", Kind::Reaction, 100));
    EXPECT_TRUE(It().Enqueue("divir.first.honey", Kind::Once, 100));
    EXPECT_TRUE(It().Enqueue("divir.first.relic", Kind::Once, 100));
    EXPECT_TRUE(It().Enqueue("divir.first.flip", Kind::Once, 100, Topic::HoneyTime));
    EXPECT_TRUE(It().Enqueue("divir.first.merge", Kind::Once, 10));
    EXPECT_EQ(Heard(19), "") << "it lets the player arrive";
    EXPECT_EQ(Heard(6), "divir.re.run1 ");
    EXPECT_EQ(Heard(6), "divir.first.honey ");
    EXPECT_EQ(Heard(10), "divir.first.relic ");
    EXPECT_TRUE(RelicSystem::Instance->SeenTip("divir.first.relic"));
    EXPECT_FALSE(It().Enqueue("divir.first.relic", Kind::Once, 100));
    It().Enqueue("divir.re.run2", Kind::Reaction, 12);
    EXPECT_EQ(Heard(12), "") << "reactions need a longer silence";
}

TEST_P(Chatter, AnswersPetsAtOnce) {
    const Node* seat = HamsterCompanion::Instance->ArtRoot()->Find("Touch");
    std::string heard;
    for (int i = 0; i < 6; ++i) {
        Click(seat);
        EXPECT_TRUE(DiVirLines::IsPrattle(DiVirDialog::CurrentKey()));
        heard += DiVirDialog::CurrentKey();
    }
    EXPECT_NE(heard.find("divir.pet.many"), heard.npos);
    DiVirDialog::Tip(nullptr, "divir.tip.jam", 3, {.portrait = true});
    Click(seat);
    EXPECT_EQ(DiVirDialog::CurrentKey(), "divir.tip.jam") << "what matters is never cut off";
}

TEST_P(Chatter, MusesWhenNothingHappens) {
    HaveGold(0);
    const std::string heard = Heard(110);
    EXPECT_FALSE(heard.empty());
    for (std::string_view key : Text::Split(Text::Trim(heard), ' ')) EXPECT_TRUE(DiVirLines::IsPrattle(key)) << key;
}

TEST_P(Chatter, NoticesWhatIsNew) {
    LevelController& level = *LevelController::Instance;
    Play(21);
    int last = 0;
    while (level.Table()->Get(last + 1)->surface->id != "tanghulu") ++last;
    level.SetLevel(last);
    level.TakeDamage(level.MaxHp() * 2);
    Play(1.5);
    EXPECT_TRUE(It().Waits("divir.mat.tanghulu") || RelicSystem::Instance->SeenTip("divir.mat.tanghulu"));
    Run().Ascend();
    Run().EnterGame();
    EXPECT_TRUE(It().Waits("divir.first.run2"));
}

// What was cut short goes with its moment, and comes with the next one.
TEST_P(Chatter, LinesGoWithTheirMoment) {
    Play(21);
    HotTime::Instance->TriggerNow();
    for (int i = 0; i < 100 && DiVirDialog::CurrentKey() != "divir.first.honey"; ++i) Play(0.05);
    ASSERT_EQ(DiVirDialog::CurrentKey(), "divir.first.honey");
    HotTime::Instance->ClearNow();
    EXPECT_EQ(Heard(30).find("honey"), std::string::npos);
    EXPECT_FALSE(RelicSystem::Instance->SeenTip("divir.first.honey"));
    HotTime::Instance->TriggerNow();
    EXPECT_EQ(Heard(6), "divir.first.honey ");
    EXPECT_TRUE(RelicSystem::Instance->SeenTip("divir.first.honey"));
}

// A game that ends too early makes up for what is still so, and for nothing else.
TEST_P(Chatter, MakesUpForWhatItHadNoTimeFor) {
    Run().LoadState(0, false, 1);
    LevelController& level = *LevelController::Instance;
    int jelly = 0;
    while (level.Table()->Get(jelly)->surface->id != "jelly") ++jelly;
    level.LoadState(jelly, 0, jelly);
    SaveSystem::Instance->Save();
    Scenes::Load("SampleScene");
    Play(0.2);
    for (auto [line, waits] : {std::pair{"divir.mat.jelly", true}, {"divir.first.run2", true}, {"divir.mat.tanghulu", false}, {"divir.sys.honey", false}})
        EXPECT_EQ(It().Waits(line), waits) << line;
}

TEST_P(Chatter, DoesntTellOldSavesOfTheirFirsts) {
    LevelController::Instance->LoadState(3, 0, 5);
    SaveData old = SaveSystem::Instance->Record();
    old.seenTips.clear();
    RelicSystem::Instance->Import(old);
    SaveSystem::Instance->Save();
    Scenes::Load("SampleScene");
    Play(0.2);
    const LevelTable& levels = *LevelController::Instance->Table();
    EXPECT_TRUE(RelicSystem::Instance->SeenTip("divir.mat." + levels.Get(6)->surface->id));
    EXPECT_FALSE(RelicSystem::Instance->SeenTip("divir.mat.cosmic"));
    EXPECT_TRUE(RelicSystem::Instance->SeenTip("divir.tip.boon"));
    EXPECT_FALSE(RelicSystem::Instance->SeenTip("divir.first.run2"));
}

} // namespace
} // namespace Marrowvane
