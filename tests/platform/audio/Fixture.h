#pragma once

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sound.h"
#include "audio/AudioPool.h"

#include <gtest/gtest.h>

namespace Marrowvane {

// A scene with nothing but the pool.
class AudioTest : public testing::Test {
protected:
    AudioPool* pool = nullptr;
    Clip* clip = nullptr;  // a second of half loudness

    void SetUp() override {
        pool = Node::Create("Audio")->Add<AudioPool>();
        clip = Clip::Create("flat", std::vector<float>(22050, 0.5f), 22050);
        Frame::Step(0.001);
    }
    static void Wait(double seconds) {
        for (; seconds > 0.0001; seconds -= 0.01) Frame::Step(std::min(seconds, 0.01));
    }
    // Sources that sound, of those whose name begins so.
    static std::vector<SoundSource*> Sounding(std::string_view kind) {
        std::vector<SoundSource*> found;
        for (SoundSource* source : FindAll<SoundSource>()) if (source->IsPlaying() && source->GetNode().name.starts_with(kind)) found.push_back(source);
        return found;
    }
    static void Silence() {
        for (SoundSource* source : FindAll<SoundSource>()) source->Stop();
        Listener::Render(2400);
    }
    // How loud the flat clip sounds right now.
    static float Heard() { return Listener::Render(2400).back(); }
};

} // namespace Marrowvane
