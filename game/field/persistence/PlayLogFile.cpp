/*
 * Reads and writes the play log as one record in a file. Load gives a usable log in any case: a
 * missing file means an empty one, and a file that cannot be read is put aside where possible,
 * before a later Save replaces it.
 */
#include "persistence/PlayLogFile.h"

#include "engine/core/Files.h"
#include "engine/core/Records.h"
#include "Engine.h"

namespace Marrowvane {

constexpr std::int64_t Longest = 32'000'000;  // in bytes: more than ten thousand runs

std::optional<PlayLogData> PlayLogFile::Read(const std::string& path, std::string& error) {
    PlayLogData log;
    std::string text;
    // The length is checked first, so a file beyond the limit is not read into memory.
    if (Files::Length(path) > Longest) error = "too long";
    else if (const Files::Result read = Files::Read(path, text); !read) error = read.error;
    else if (ReadRecord(text, log, error)) {
        // An older log has been read into the present record, so its next save must carry the
        // present version.
        log.version = PlayLogData::CurrentVersion;
        return log;
    }
    return {};
}

PlayLogData PlayLogFile::Load(const std::string& path) {
    if (!Files::Exists(path)) return {};
    std::string error;
    if (auto log = Read(path, error)) return std::move(*log);
    Log::Warning("[PlayLog] 읽기 실패 — 새로 시작한다: {}", error);
    PutAside(path);
    return {};
}

bool PlayLogFile::Save(const std::string& path, const PlayLogData& log) {
    std::string text = "\xEF\xBB\xBF";  // other programs that open the file expect the mark
    WriteRecord(text, log, true);
    const Files::Result written = Files::Replace(path, text, Files::Safety::Quick);
    if (!written) Log::Warning("[PlayLog] 쓰기 실패: {}", written.error);
    return bool(written);
}

void PlayLogFile::PutAside(const std::string& path) {
    if (const Files::Result moved = Files::PutAside(path, "playlog"); !moved) Log::Warning("[PlayLog] 옛 기록 보관 실패 — 그 파일을 덮어쓴다: {}", moved.error);
}

} // namespace Marrowvane
