#include "engine/core/Assets.h"
#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "engine/core/Maths.h"
#include "engine/sound/ClipData.h"
#include "engine/sound/Driver.h"

#include <vorbis/vorbisfile.h>

#include <memory>

namespace Engine {
namespace {

// An open Ogg Vorbis file.
struct Vorbis {
    OggVorbis_File file{};
    bool open;
    explicit Vorbis(const std::string& path) : open(ov_fopen(path.c_str(), &file) == 0) {}
    ~Vorbis() { if (open) ov_clear(&file); }
    Vorbis(const Vorbis&) = delete;
    Vorbis& operator=(const Vorbis&) = delete;
};

} // namespace

bool Clip::Data::Decode() {
    if (decoded) return true;
    Vorbis vorbis(path);
    if (!vorbis.open) return false;
    std::vector<std::int16_t> read(std::size_t(length) * std::size_t(channels));
    std::size_t bytes = read.size() * 2, at = 0;
    while (at < bytes) {
        int section = 0;
        long got = ov_read(&vorbis.file, reinterpret_cast<char*>(read.data()) + at, int(std::min<std::size_t>(bytes - at, 1 << 16)), 0, 2, 1, &section);
        if (got == OV_HOLE) continue;
        if (got < 0) return false;
        if (got == 0) break;
        at += std::size_t(got);
    }
    samples = std::move(read);
    decoded = true;
    return true;
}

void Clip::Data::DecodeLater(std::shared_ptr<Data> data) {
    if (data->decoded || data->decoding.exchange(true)) return;
    Jobs::Run([data] {
        bool worked = data->Decode();
        data->state = worked ? State::Ready : State::Failed;
        if (!worked) Log::Error("[Sound] {} can't be read to its end", data->path);
    });
}

Clip* Clip::Create(std::string name, std::span<const float> samples, int rate, int channels) {
    auto* clip = new Clip();
    clip->name = std::move(name);
    clip->data = std::make_shared<Data>();
    Data& data = *clip->data;
    data.rate = std::max(rate, 1);
    data.channels = Clamp(channels, 1, 2);
    data.length = int(samples.size()) / data.channels;
    float peak = 1;
    for (float sample : samples) if (std::isfinite(sample)) peak = std::max(peak, std::abs(sample));
    data.scale = peak;
    data.samples.reserve(samples.size());
    for (float sample : samples) data.samples.push_back(std::int16_t(RoundToInt(std::isfinite(sample) ? sample / peak * 32767 : 0)));
    data.decoded = true;
    data.state = State::Ready;
    return clip;
}

Clip::State Clip::LoadState() const { return data->state; }
int Clip::Samples() const { return data->length; }
int Clip::Rate() const { return data->rate; }
float Clip::Length() const { return float(double(data->length) / data->rate); }

void Clip::LoadNow() {
    if (data->state != State::NotLoaded) return;
    // Who hears nothing needs no samples, and a scripted run must not depend on how fast a disk is.
    if (SoundDriver::Silent()) { data->state = State::Ready; return; }
    data->state = State::Loading;
    Data::DecodeLater(data);
}

Object* SoundDriver::LoadClip(const std::string& path) {
    std::string file = Assets::Find(path, {".ogg"});
    if (file.empty()) return nullptr;
    Vorbis vorbis(file);
    vorbis_info* info = vorbis.open ? ov_info(&vorbis.file, -1) : nullptr;
    ogg_int64_t length = info ? ov_pcm_total(&vorbis.file, -1) : -1;
    if (!info || info->channels > 2 || length < 0 || length > std::numeric_limits<int>::max() / 4) {
        Log::Error("[Sound] {} is no clip of one or two channels", path);
        return nullptr;
    }
    auto* clip = new Clip();
    clip->name = path.substr(path.rfind('/') + 1);
    clip->data = std::make_shared<Clip::Data>();
    clip->data->path = file;
    clip->data->rate = int(info->rate);
    clip->data->channels = info->channels;
    clip->data->length = int(length);
    return clip;
}

} // namespace Engine
