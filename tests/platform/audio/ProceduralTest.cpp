#include "tests/platform/audio/Fixture.h"

#include "platform/ProceduralClips.h"

using namespace Marrowvane;

TEST(Procedural, LengthsAndNames) {
    const struct { Clip* clip; const char* name; int samples; } cases[] = {
        {ProceduralClips::Pop(720, 260, 0.16f), "Proc_Pop", 3528},
        {ProceduralClips::Pop(720, 260, 0.00005f), "Proc_Pop", 1},
        {ProceduralClips::Blip(880, 0), "Proc_Blip", 0},
        {ProceduralClips::NoiseLoop(0.1f), "Proc_NoiseLoop", 5512},
        {ProceduralClips::BoonLand(-1), "Proc_BoonLand0", 7056},
        {ProceduralClips::BoonLand(2), "Proc_BoonLand1", 11025},
        {ProceduralClips::BoonLand(5), "Proc_BoonLand3", 19845},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.clip->name, c.name);
        EXPECT_EQ(c.clip->Samples(), c.samples) << c.name;
    }
}

// Each is heard, and is the same every time.
TEST(Procedural, Sounds) {
    using P = ProceduralClips;
    Clip* (*const makers[])() = {
        [] { return P::Blip(880, 0.35f); }, [] { return P::Coin(1320, 0.12f); }, [] { return P::Thump(0.45f); }, [] { return P::Ascend(1.7f); },
        [] { return P::Bell(1046.5f, 1.1f); }, [] { return P::Chime(2093, 3136, 0.45f); }, [] { return P::HamsterPet(); }, [] { return P::Fizz(0.09f); },
        [] { return P::Heartbeat(0.6f); }, [] { return P::BoonPick(0.11f); }, [] { return P::BoonLand(3); }, [] { return P::Ting(1760, 0.2f); },
        [] { return P::EraseSand(1.1f); }, [] { return P::FarewellScatter(1); }, [] { return P::FarewellLift(1.4f); },
    };
    auto* source = Node::Create("source")->Add<SoundSource>();
    const auto render = [&](Clip* clip) {
        source->clip = clip;
        source->Play();
        return Listener::Render(int(clip->Length() * 48000) + 256);
    };
    for (const auto make : makers) {
        Clip* clip = make();
        const std::vector<float> sound = render(clip);
        float loudest = 0;
        for (float sample : sound) loudest = std::max(loudest, std::abs(sample));
        EXPECT_GT(loudest, 0.05f) << clip->name;
        EXPECT_LE(loudest, 1.01f) << clip->name;
        EXPECT_EQ(sound, render(make())) << clip->name;
    }
}
