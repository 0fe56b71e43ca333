/*
 * Makes clips with 16-bit samples, from numbers in memory or from Ogg Vorbis files. LoadClip reads
 * only the facts of a file; LoadNow later has the samples decoded in a job, unless the clip is
 * long and has a stream. ForgetUnheard gives file clips that nobody else holds new, unread data,
 * so that the next LoadNow begins again.
 */
#include "engine/core/Assets.h"
#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "engine/core/Maths.h"
#include "engine/core/Unloading.h"
#include "engine/sound/ClipData.h"
#include "engine/sound/Driver.h"
#include "engine/sound/Stream.h"
#include "engine/sound/Vorbis.h"

#include <memory>

namespace Engine {
bool Clip::Data::Decode() {
    if (decoded) return true;
    Vorbis vorbis(path);
    if (!vorbis.Open()) return false;
    // Read into a vector of its own, so that a failure leaves `samples` as they were. `length` and
    // `channels` must be known by now.
    std::vector<std::int16_t> read(std::size_t(length) * std::size_t(channels));
    if (!vorbis.Read(read.data(), read.size())) return false;
    samples = std::move(read);
    decoded = true;
    return true;
}

void Clip::Data::DecodeLater(std::shared_ptr<Data> data) {
    // exchange gives the old value, so only the first of several callers starts a job.
    if (data->decoded || data->decoding.exchange(true)) return;
    // The job holds a share of the data, which keeps it alive without its clip and makes
    // ForgetUnheard pass it over.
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
    // An incomplete last frame isn't counted: 5 samples in 2 channels are 2 frames.
    data.length = int(samples.size()) / data.channels;
    // Beginning at 1 leaves quiet sounds as they are. With a peak of 2, a sample of −2 is stored
    // as −32767 and `scale` keeps the 2.
    float peak = 1;
    for (float sample : samples) if (std::isfinite(sample)) peak = std::max(peak, std::abs(sample));
    data.scale = peak;
    data.samples.reserve(samples.size());
    for (float sample : samples) data.samples.push_back(std::int16_t(RoundToInt(std::isfinite(sample) ? sample / peak * 32767 : 0)));
    data.decoded = true;
    data.state = State::Ready;
    return clip;
}

// A stream can break after the state has become Ready, so it is asked first.
Clip::State Clip::LoadState() const { return data->stream && data->stream->Broken() ? State::Failed : data->state.load(); }
int Clip::Samples() const { return data->length; }
int Clip::Rate() const { return data->rate; }
float Clip::Length() const { return float(double(data->length) / data->rate); }

void Clip::LoadNow() {
    if (data->state != State::NotLoaded) return;
    // Who hears nothing needs no samples, and a scripted run must not depend on how fast a disk is.
    if (SoundDriver::Silent() || data->stream) { data->state = State::Ready; return; }
    // Has to come before the job: one that is done at once sets Ready, which this line would
    // overwrite.
    data->state = State::Loading;
    Data::DecodeLater(data);
}

static std::vector<Ref<Clip>> fromFiles;

// They are read again when the clip is next played.
void SoundDriver::ForgetUnheard() {
    std::erase_if(fromFiles, [](const Ref<Clip>& clip) { return !clip; });
    for (const Ref<Clip>& clip : fromFiles) {
        const Clip::Data& known = *clip->data;
        // A second owner may be using the samples, and a stream has no decoded whole to give up.
        if (known.stream || !known.decoded || clip->data.use_count() > 1) continue;
        auto unread = std::make_shared<Clip::Data>();
        unread->path = known.path;
        unread->rate = known.rate;
        unread->channels = known.channels;
        unread->length = known.length;
        unread->scale = known.scale;
        clip->data = std::move(unread);
    }
}

constexpr float LongSeconds = 30;  // music; what is shorter stands ready as a whole

Object* SoundDriver::LoadClip(const std::string& path) {
    std::string file = Assets::Find(path, {".ogg"});
    if (file.empty()) return nullptr;
    const Vorbis vorbis(file);
    const std::int64_t length = vorbis.Open() ? vorbis.Length() : -1;
    // The limit lets the length, times two channels of two bytes each, still fit into an int.
    if (length < 0 || vorbis.Channels() > 2 || length > std::numeric_limits<int>::max() / 4) {
        Log::Error("[Sound] {} is no clip of one or two channels", path);
        return nullptr;
    }
    auto* clip = new Clip();
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path becomes the name.
    clip->name = path.substr(path.rfind('/') + 1);
    clip->data = std::make_shared<Clip::Data>();
    clip->data->path = file;
    clip->data->rate = vorbis.Rate();
    clip->data->channels = vorbis.Channels();
    clip->data->length = int(length);
    clip->data->scale = vorbis.Gain();
    if (clip->Length() > LongSeconds) {
        clip->data->stream = std::make_shared<Stream>(file, int(length), vorbis.Channels());
        // Makes Decode and DecodeLater return at once, since the samples come from the stream.
        clip->data->decoded = true;
    }
    fromFiles.push_back(clip);
    return clip;
}

} // namespace Engine
