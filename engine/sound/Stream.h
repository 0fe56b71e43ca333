#pragma once
// A long clip is never decoded as a whole: only the pieces around the places where it plays stand in memory.

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Engine {

class Stream : public std::enable_shared_from_this<Stream> {
public:
    static constexpr int PieceLength = 1 << 16;  // samples of one channel

    Stream(std::string path, int length, int channels);
    ~Stream();

    // The main thread, in every frame: first all places that matter, then what they need is decoded beside the game, one
    // piece at a time, and the rest is let go.
    void Want(double place);
    void Settle();
    void SettleNow();  // waits

    // The sound card's thread. Copies interleaved samples; what lies outside the clip is silence. False while a piece is missing.
    bool Copy(int from, int count, bool loop, std::int16_t* out) const;

    int PiecesHeld() const;
    bool Broken() const { return broken; }  // its file can't be read any more

private:
    using Piece = std::array<std::int16_t, std::size_t(PieceLength) * 2>;
    struct File;
    void Decode(int piece);
    int NextMissing() const;  // -1: none
    void LetGo();

    const std::string path;
    const int length, channels;
    std::vector<std::atomic<std::shared_ptr<const Piece>>> pieces;
    std::vector<int> wanted;  // the most urgent first
    std::unique_ptr<File> file;  // whoever has `decoding` uses it
    std::atomic<bool> decoding{false}, broken{false};
};

} // namespace Engine
