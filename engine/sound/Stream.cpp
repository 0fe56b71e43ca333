/*
 * Keeps decoded pieces of a long clip around the places where it plays. Want collects pieces, then
 * Settle starts one job for the most urgent missing one and drops what nobody wanted; SettleNow
 * decodes them all before it returns. Copy reads the pieces from another thread, which is why each
 * stands behind an atomic shared pointer.
 */
#include "engine/sound/Stream.h"

#include "engine/core/Jobs.h"
#include "engine/core/Log.h"
#include "engine/core/Maths.h"
#include "engine/sound/Vorbis.h"

#include <algorithm>
#include <thread>

namespace Engine {

struct Stream::File {
    Vorbis vorbis;
    int next = 0;  // the piece that follows without a jump
};

Stream::Stream(std::string path, int length, int channels)
    : path(std::move(path)), length(length), channels(channels), pieces(std::size_t((length + PieceLength - 1) / PieceLength)) {}
// Here, since File is incomplete in the header.
Stream::~Stream() = default;

// The piece itself and two more, as the last one may be short; and the one before, for a place right at a beginning.
void Stream::Want(double place) {
    // With 200000 samples there are 4 pieces, the last with 3392. Place 196608 wants 3, then 0 and
    // 1, as a loop runs on there, then 2.
    const int count = int(pieces.size()), at = Clamp(int(place), 0, length - 1), first = at / PieceLength;
    for (const int piece : {first, first + 1, first + 2, Mod(at - 2, length) / PieceLength})
        if (std::find(wanted.begin(), wanted.end(), piece % count) == wanted.end()) wanted.push_back(piece % count);
}

int Stream::NextMissing() const {
    const auto missing = std::find_if(wanted.begin(), wanted.end(), [&](int piece) { return !pieces[std::size_t(piece)].load(); });
    return missing == wanted.end() ? -1 : *missing;
}

void Stream::LetGo() {
    for (int i = 0; i < int(pieces.size()); ++i)
        if (std::find(wanted.begin(), wanted.end(), i) == wanted.end() && pieces[std::size_t(i)].load()) pieces[std::size_t(i)].store(nullptr);
    wanted.clear();
}

void Stream::Settle() {
    // Before LetGo, which empties the list.
    const int piece = broken ? -1 : NextMissing();
    LetGo();
    if (piece < 0 || decoding.exchange(true)) return;
    // The job holds a share of the stream, so the stream can't be destroyed under it.
    Jobs::Run([self = shared_from_this(), piece] {
        self->Decode(piece);
        self->decoding = false;
    });
}

void Stream::SettleNow() {
    while (decoding) std::this_thread::yield();
    for (int piece; !broken && (piece = NextMissing()) >= 0;) Decode(piece);
    LetGo();
}

void Stream::Decode(int piece) {
    if (!file) file = std::make_unique<File>(File{Vorbis(path)});
    const int from = piece * PieceLength, count = std::min(PieceLength, length - from);
    // Starts as zeros and is stored even after a failure, so Copy doesn't wait for a piece that
    // can't be read.
    auto samples = std::make_shared<Piece>();
    const bool worked = file->vorbis.Open() && (piece == file->next || file->vorbis.Jump(from))
                        && file->vorbis.Read(samples->data(), std::size_t(count) * std::size_t(channels));
    file->next = piece + 1;
    if (!worked) {
        broken = true;
        Log::Error("[Sound] {} can't be read to its end", path);
    }
    pieces[std::size_t(piece)].store(std::move(samples));
}

bool Stream::Copy(int from, int count, bool loop, std::int16_t* out) const {
    while (count > 0) {
        const int at = loop ? Mod(from, length) : from;
        int some = count;
        if (at < 0 || at >= length) {
            // Silence only up to the beginning: from -100, 300 samples are 100 of silence and 200
            // of the clip.
            if (at < 0) some = std::min(some, -at);
            std::fill_n(out, std::size_t(some) * std::size_t(channels), std::int16_t(0));
        } else {
            const int piece = at / PieceLength, offset = at - piece * PieceLength;
            some = std::min({some, PieceLength - offset, length - at});
            // A share of its own keeps the samples alive if LetGo drops the piece during the copy.
            const auto held = pieces[std::size_t(piece)].load();
            if (!held) return false;
            std::copy_n(held->data() + offset * channels, std::size_t(some) * std::size_t(channels), out);
        }
        from += some;
        count -= some;
        out += some * channels;
    }
    return true;
}

int Stream::PiecesHeld() const {
    return int(std::count_if(pieces.begin(), pieces.end(), [](const auto& piece) { return piece.load() != nullptr; }));
}

} // namespace Engine
