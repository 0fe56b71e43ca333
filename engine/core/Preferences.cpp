/*
 * Keeps the values in a map and writes them as one JSON file. Setters only mark a change; Flush
 * asks for a write, and WriteIfAsked turns the map into text and hands it to the writer. The
 * writing task reports back through the failed flag alone, which a later WriteIfAsked reads to try
 * again. Reload starts over from the file and decides whether it may be written at all.
 */
#include "engine/core/Preferences.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Maths.h"
#include "engine/core/Records.h"
#include "engine/core/Time.h"
#include "engine/core/WriteBehind.h"

#include <atomic>
#include <map>
#include <utility>
#include <variant>

namespace Engine::Preferences {
namespace {

using Value = std::variant<double, std::string>;  // a double holds every int and float exactly
// The transparent comparison finds a string_view without making a string of it.
std::map<std::string, Value, std::less<>> values;
bool changed = false, writeAsked = false;
bool sealed = false;  // the file holds what we couldn't read
std::atomic<bool> failed{false};  // the last write; its values wait for the next one
double triedAt = 0;

std::string Path() { return Files::DataFolder() + "/preferences.json"; }

WriteBehind& Writer() {
    static WriteBehind& writer = *new WriteBehind;
    return writer;
}

template <class T> const T* Find(std::string_view key) {
    const auto found = values.find(key);
    // A value of the other kind counts as missing: GetInt on a text returns the caller's default.
    return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

void Set(std::string_view key, Value value) {
    const auto found = values.find(key);
    if (found == values.end()) values.emplace(key, std::move(value));
    else if (found->second == value) return;
    else found->second = std::move(value);
    changed = true;
}

} // namespace

int GetInt(std::string_view key, int missing) {
    const auto* value = Find<double>(key);
    return value ? ToInt(*value) : missing;
}

float GetFloat(std::string_view key, float missing) {
    const auto* value = Find<double>(key);
    return value ? float(*value) : missing;
}


std::string GetText(std::string_view key, std::string_view missing) {
    const auto* value = Find<std::string>(key);
    return value ? *value : std::string(missing);
}

void SetInt(std::string_view key, int value) { Set(key, double(value)); }
void SetFloat(std::string_view key, float value) { Set(key, double(value)); }
void SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
bool Has(std::string_view key) { return values.contains(key); }

void Delete(std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    changed = true;
}

void DeleteAll() {
    changed = changed || !values.empty();
    values.clear();
}

void Flush() { writeAsked = true; }

static std::string AsText() {
    std::string text;
    JsonWriter writer(text, true);
    writer.BeginObject();
    for (const auto& [key, value] : values) {
        writer.Key(key);
        if (const double* number = std::get_if<double>(&value)) writer.Value(*number);
        else writer.Value(std::string_view(std::get<std::string>(value)));
    }
    writer.EndObject();
    return text;
}

void WriteIfAsked() {
    const double now = Time::Real();
    const bool again = failed && now - triedAt >= WriteBehind::RetrySeconds;
    // The exchange stands first, so that a request is used up even if the file is sealed.
    if ((!std::exchange(writeAsked, false) && !again) || sealed) return;
    triedAt = now;
    // The change flag was cleared when the failed write was handed over, so the failure has to set
    // it again. With the operands swapped, a new change would leave the failure flag standing.
    changed = failed.exchange(false) || changed;
    if (!std::exchange(changed, false)) return;
    // The task owns its path and text, so the map may change while it runs.
    Writer().Put("preferences", [path = Path(), text = AsText()] {
        Files::Result result = Files::MakeFolder(path.substr(0, path.rfind('/')));
        if (result) result = Files::Replace(path, text);
        if (!result) Log::Warning("[Preferences] {}", result.error);
        failed = !result;
    });
}

bool Write() {
    Flush();
    WriteIfAsked();
    // The result of the write is known only after this wait.
    Writer().Wait();
    return !failed && !sealed;
}

void Reload() {
    // A write still under way could otherwise replace the file during the reading, or set the
    // failure flag after it was reset.
    Writer().Wait();
    values.clear();
    changed = writeAsked = failed = sealed = false;
    triedAt = 0;
    if (!Files::Exists(Path())) return;
    std::string text, error;
    if (const auto read = Files::Read(Path(), text); !read) {
        sealed = true;
        return Log::Error("[Preferences] {}; nothing will be written over it", read.error);
    }
    Json json;
    if (!json.Parse(text, error)) {
        const auto moved = Files::PutAside(Path(), "preferences");
        // Once the damaged file is out of the way, a new one may be written; if it couldn't be
        // moved, it stays protected.
        sealed = !moved;
        return Log::Error("[Preferences] damaged ({}), {}", error, moved ? "put aside" : moved.error);
    }

    const Json::Value root = json.Root();
    for (int i = 0; i < root.Size(); ++i) {
        const Json::Value entry = root.At(i);
        Value value;
        // Whatever isn't text is read as a double, whole numbers too; GetInt converts them back.
        if (entry.IsText()) entry.Get(value.emplace<std::string>());
        else entry.Get(value.emplace<double>());
        values.emplace(root.Key(i), std::move(value));
    }
}

} // namespace Engine::Preferences
