#pragma once
// An Ogg Vorbis file that is read as 16-bit samples.

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>

struct OggVorbis_File;

namespace Engine {

class Vorbis {
public:
    explicit Vorbis(const std::string& path);
    bool Open() const { return file != nullptr; }
    int Rate() const;
    int Channels() const;
    std::int64_t Length() const;  // samples of one channel; negative when it can't be told
    float Gain() const;           // how much louder it is meant to sound than it is written; by the usual tag, else 1
    bool Jump(std::int64_t sample);
    // Fills `count` interleaved samples, with silence behind the end. False when the file is broken.
    bool Read(std::int16_t* out, std::size_t count);
private:
    struct Close { void operator()(OggVorbis_File* file) const; };
    std::unique_ptr<OggVorbis_File, Close> file;
};

} // namespace Engine
