/*
 * Wraps libvorbisfile: a path is opened, then questioned, jumped in and read as 16-bit samples.
 * When opening fails no handle is kept, so callers ask Open before anything else.
 */
#include "engine/sound/Vorbis.h"

#include "engine/core/Maths.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string_view>

namespace Engine {

void Vorbis::Close::operator()(OggVorbis_File* file) const {
    ov_clear(file);
    delete file;
}

Vorbis::Vorbis(const std::string& path) {
    auto opened = std::make_unique<OggVorbis_File>();
    // Only an opened file goes to Close; after a failure the bare struct is just deleted.
    if (ov_fopen(path.c_str(), opened.get()) == 0) file.reset(opened.release());
}

int Vorbis::Rate() const { return int(ov_info(file.get(), -1)->rate); }
int Vorbis::Channels() const { return ov_info(file.get(), -1)->channels; }
std::int64_t Vorbis::Length() const { return ov_pcm_total(file.get(), -1); }
float Vorbis::Gain() const {
    constexpr std::string_view Tag = "REPLAYGAIN_TRACK_GAIN=";
    const vorbis_comment& notes = *ov_comment(file.get(), -1);
    // The tag holds decibels: -6 becomes 10^(-0.3), about 0.5. The bounds keep the factor between
    // 0.01 and 10.
    for (int i = 0; i < notes.comments; ++i)
        if (std::string_view(notes.user_comments[i], std::size_t(notes.comment_lengths[i])).starts_with(Tag))
            return std::pow(10.f, Clamp(std::strtof(notes.user_comments[i] + Tag.size(), nullptr), -40.f, 20.f) / 20);
    return 1;
}
bool Vorbis::Jump(std::int64_t sample) { return ov_pcm_seek(file.get(), sample) == 0; }

bool Vorbis::Read(std::int16_t* out, std::size_t count) {
    char* at = reinterpret_cast<char*>(out);
    char* const end = reinterpret_cast<char*>(out + count);
    while (at < end) {
        int section = 0;
        // Little-endian, 2 bytes, signed; the answer counts bytes, not samples.
        const long got = ov_read(file.get(), at, int(std::min<std::ptrdiff_t>(end - at, 1 << 16)), 0, 2, 1, &section);
        // A gap in the data; reading goes on behind it.
        if (got == OV_HOLE) continue;
        if (got < 0) return false;
        if (got == 0) break;
        at += got;
    }
    std::fill(at, end, 0);
    return true;
}

} // namespace Engine
