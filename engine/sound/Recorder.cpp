#include "engine/core/Files.h"
#include "engine/core/Frame.h"
#include "engine/core/Maths.h"
#include "engine/core/Time.h"
#include "engine/script/Script.h"
#include "engine/sound/Driver.h"

#include <fmt/format.h>

#include <cstring>

namespace Engine {
namespace {

// What a scripted run would sound like, in a file, and beside it a list of all that began to sound.
struct Recording {
    std::string file, starts;
    std::vector<std::int16_t> samples;  // two channels
    std::array<int, std::tuple_size_v<decltype(Mixer::voices)>> known{};  // the last of each voice's sounds that is listed
};
std::unique_ptr<Recording> recording;

void ListStarts() {
    for (std::size_t i = 0; i < recording->known.size(); ++i) {
        const Voice& voice = SoundDriver::mixer.voices[i];
        if (voice.state != Voice::State::Playing || voice.clip->length == 0 || std::exchange(recording->known[i], voice.serial) == voice.serial) continue;
        recording->starts += fmt::format("{:.4f}\t{}\t{:.4f}\t{:.4f}\t{:.3f}\n", double(recording->samples.size()) / 2 / Mixer::Rate, voice.clip->path,
                                         voice.volume.load(), voice.pitch.load(), voice.pan.load());
    }
}

void Record() {
    if (!recording) return;
    ListStarts();
    for (const float sample : Listener::Render(RoundToInt(double(Time::RealDelta()) * Mixer::Rate)))
        recording->samples.push_back(std::int16_t(RoundToInt(Clamp(sample, -1.f, 1.f) * 32767)));
}

std::string Wave(const std::vector<std::int16_t>& samples) {
    const std::uint32_t size = std::uint32_t(samples.size() * sizeof samples[0]), rate = Mixer::Rate;
    std::string bytes;
    const auto put = [&](auto value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
    bytes += "RIFF", put(size + 36), bytes += "WAVEfmt ";
    put(std::uint32_t(16)), put(std::uint16_t(1)), put(std::uint16_t(2)), put(rate), put(rate * 4), put(std::uint16_t(4)), put(std::uint16_t(16));
    bytes += "data", put(size);
    return bytes.append(reinterpret_cast<const char*>(samples.data()), size);
}

void Keep() {
    if (!recording) return;
    const auto done = std::exchange(recording, nullptr);
    for (const auto& [file, text] : {std::pair{done->file, Wave(done->samples)}, std::pair{done->file + ".tsv", done->starts}})
        if (const auto written = Files::Replace(file, text, Files::Safety::Quick); !written) throw Script::Failure(written.error);
}

} // namespace

void SoundDriver::OfferRecorder() {
    Frame::BeforeCanvases.Add(Record);
    Script::Add("record", "NAME.wav", Script::When::Running, [](const Script::Arguments& arguments) {
        Keep();
        recording = std::make_unique<Recording>();
        recording->file = arguments.Text(0);
    });
    Script::Add("keep", "", Script::When::Running, [](const Script::Arguments&) { Keep(); });  // the end of the recording
}

} // namespace Engine
