#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "persistence/DemoSaveImport.h"
#include "persistence/SaveData.h"
#include "settings/SaveSlotPanel.h"
#include "text/Loc.h"
#include "tests/ui/settings/MenuScreen.h"

namespace Marrowvane {
namespace {

class SlotPanel : public MenuScreen {
protected:
    void SetUp() override {
        Device::EditProfile() = DeviceProfile::Of(GetParam());
        Frame::Restart();
        host = Canvas::Make("Title", 0);
        Frame::Step(1 / 60.0);
    }
    static void Put(const std::string& key, int ascensions) {
        SaveData data;
        data.version = SaveData::CurrentVersion;
        data.totalAscensions = ascensions;
        std::string text;
        WriteRecord(text, data);
        Files::MakeFolder(SaveStore::Root());
        ASSERT_TRUE(Files::Write(SaveStore::PathFor(key), text));
    }
    void Open() {
        SaveSlotPanel::Open(host, [this](int slot) { chosen.push_back(slot); });
        Play(0.1);
    }
    static Node* In(int slot, const char* key) {
        Node* card = Find("Slot" + std::to_string(slot));
        return card ? Find(*card, "Button_" + Loc::T(key)) : nullptr;
    }
    static bool Says(int slot, const std::string& text) {
        for (Label* label : Find("Slot" + std::to_string(slot))->AllInChildren<Label>())
            if (label->GetText() == text) return true;
        return false;
    }
    Ref<Canvas> host;
    std::vector<int> chosen;
};
INSTANTIATE_TEST_SUITE_P(, SlotPanel, testing::Values(DeviceForm::Phone, DeviceForm::Desktop));

TEST_P(SlotPanel, EachCardOffersWhatItsSlotAllows) {
    Log::Capture log;
    Put(SaveSlots::KeyFor(1), 7);
    Files::Write(SaveStore::PathFor(SaveSlots::KeyFor(2)), "{");
    Open();
    EXPECT_TRUE(Says(1, Loc::F("slots.ascensions", 7)));
    EXPECT_TRUE(Says(2, Loc::T("slots.broken")));
    EXPECT_TRUE(Says(3, Loc::T("slots.empty")));
    const struct { int slot; bool goOn, begin, remove; } cards[] = {{1, true, false, true}, {2, false, false, true}, {3, false, true, false}};
    for (const auto& card : cards) {
        EXPECT_EQ(In(card.slot, "slots.continue") != nullptr, card.goOn) << card.slot;
        EXPECT_EQ(In(card.slot, "slots.new") != nullptr, card.begin) << card.slot;
        EXPECT_EQ(In(card.slot, "slots.delete") != nullptr, card.remove) << card.slot;
    }
    Click(In(3, "slots.new"));
    EXPECT_FALSE(SaveSlotPanel::IsOpen());
    EXPECT_EQ(chosen, std::vector{3});
}

// What a damaged save claims is neither believed nor allowed to burst the card.
TEST_P(SlotPanel, ADamagedSaveShowsNoNonsense) {
    Files::MakeFolder(SaveStore::Root());
    Files::Write(SaveStore::PathFor(SaveSlots::KeyFor(1)),
                 R"({"version":27,"totalAscensions":-5,"totalPlaytimeSeconds":-9,"lastSavedUtcTicks":9223372036854775807,"reachSurfaceId":"a","reachFruitId":")" +
                     std::string(500, 'x') + "\"}");
    Put(SaveSlots::KeyFor(2), 0);
    Open();
    EXPECT_TRUE(Says(1, Loc::F("slots.ascensions", 0)));
    EXPECT_TRUE(Says(1, Loc::F("slots.playtime", "0:00")));
    for (Label* label : Find("Slot1")->AllInChildren<Label>()) EXPECT_EQ(label->GetText().find("29228"), std::string::npos);
    EXPECT_LT(Find("Slot1")->Size().y, 900);
}

TEST_P(SlotPanel, ASlotIsDeletedAtTheSecondPress) {
    Put(SaveSlots::KeyFor(2), 1);
    Open();
    Node* button = In(2, "slots.delete");
    Click(button);
    EXPECT_TRUE(SaveSlots::Exists(2));
    Play(0.4);
    Click(button);
    EXPECT_FALSE(SaveSlots::Exists(2));
    for (const bool down : {true, false}) Input::Feed::Button(0, down), Play(0.05);
    EXPECT_TRUE(In(2, "slots.new")) << "pressed twice, it leads no farther";
    PressBack();
    EXPECT_FALSE(SaveSlotPanel::IsOpen());
    EXPECT_TRUE(chosen.empty());
}

TEST_P(SlotPanel, ASaveOfTheDemoMovesIn) {
    Open();
    EXPECT_FALSE(In(2, "slots.demo.import")) << "nobody played the demo";
    PressBack();
    Put(DemoSaveImport::KeyFor(3), 4);
    Open();
    Click(In(2, "slots.demo.import"));
    EXPECT_TRUE(Says(1, Loc::T("slots.empty")));
    Click(In(3, "slots.demo.pick"));
    EXPECT_TRUE(Says(2, Loc::F("slots.ascensions", 4)));
    EXPECT_TRUE(In(2, "slots.continue"));
}

// Only phones offer it: the copy of a deleted save returns into an empty slot.
TEST_P(SlotPanel, ABackupComesBack) {
    Put(SaveSlots::KeyFor(1), 5);
    SaveSlots::Delete(1);
    Open();
    Node* entry = In(3, "slots.restore");
    ASSERT_EQ(entry != nullptr, GetParam() == DeviceForm::Phone);
    if (!entry) return;
    Click(entry);
    EXPECT_TRUE(Says(1, Loc::F("slots.ascensions", 5)));
    EXPECT_TRUE(Says(2, Loc::T("slots.empty")));
    Click(In(1, "slots.restore.pick"));
    EXPECT_TRUE(Says(3, Loc::F("slots.ascensions", 5))) << "the cards are the slots again";
    EXPECT_TRUE(In(3, "slots.continue"));
}

} // namespace
} // namespace Marrowvane
