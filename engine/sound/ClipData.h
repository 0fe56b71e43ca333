#pragma once
#include "engine/sound/Sound.h"

#include <atomic>
#include <cstdint>

namespace Engine {

class Stream;

// The samples of a clip. Sources and the mixer share it, so a clip may go while it sounds.
struct Clip::Data {
    std::string path;  // its file; empty when it was made from an array
    int rate = 48000, channels = 1, length = 0;  // the length in samples of one channel
    std::vector<std::int16_t> samples;           // interleaved
    std::shared_ptr<Stream> stream;              // of a long clip, in their place
    float scale = 1;                             // how loud full scale is
    std::atomic<State> state{State::NotLoaded};
    std::atomic<bool> decoded{false};  // set after the samples; a silent run never needs them
    std::atomic<bool> decoding{false};

    bool Decode();       // now; false when the file is broken
    static void DecodeLater(std::shared_ptr<Data> data);
};

} // namespace Engine
