#include "engine/core/Records.h"

#include "engine/core/Maths.h"
#include "engine/core/Text.h"

#include <charconv>
#include <cmath>

#include <nlohmann/json.hpp>

namespace Engine {
namespace {

using Node = nlohmann::ordered_json;

constexpr int DeepestNesting = 200;

const Node& Of(const void* node) { return *static_cast<const Node*>(node); }
auto Entries(const void* object) { return Of(object).get_ref<const Node::object_t&>().begin(); }

} // namespace

// --- Reading ---

struct Json::Document {
    Node root;
};

Json::Json() = default;
Json::~Json() = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(Json&&) noexcept = default;

bool Json::Parse(std::string_view text, std::string& error) {
    document = std::make_unique<Document>();
    bool tooDeep = false;
    const auto watchDepth = [&](int depth, Node::parse_event_t event, Node&) {
        const bool opens = event == Node::parse_event_t::object_start || event == Node::parse_event_t::array_start;
        if (opens && depth > DeepestNesting) tooDeep = true;
        return !tooDeep;
    };
    try {
        document->root = Node::parse(text.begin(), text.end(), watchDepth);
        if (!tooDeep) return true;
        error = "nested too deep";
    } catch (const nlohmann::json::exception& broken) {
        error = broken.what();
    }
    document->root = nullptr;
    return false;
}

Json::Value Json::Root() const {
    Value value;
    if (document) value.node = &document->root;
    return value;
}

bool Json::Value::IsNull() const { return node && Of(node).is_null(); }
bool Json::Value::IsObject() const { return node && Of(node).is_object(); }
bool Json::Value::IsArray() const { return node && Of(node).is_array(); }
bool Json::Value::IsNumber() const { return node && Of(node).is_number(); }
bool Json::Value::IsText() const { return node && Of(node).is_string(); }
int Json::Value::Size() const { return IsObject() || IsArray() ? int(Of(node).size()) : 0; }

Json::Value Json::Value::At(int index) const {
    Value value;
    if (index < 0 || index >= Size()) return value;
    if (IsArray()) value.node = &Of(node)[std::size_t(index)];
    else value.node = &Entries(node)[index].second;
    return value;
}

std::string_view Json::Value::Key(int index) const {
    if (!IsObject() || index < 0 || index >= Size()) return {};
    return Entries(node)[index].first;
}

Json::Value Json::Value::Find(std::string_view key) const {
    Value value;
    if (!IsObject()) return value;
    const auto entries = Entries(node);
    const int size = Size();
    for (int tried = 0; tried < size; ++tried) {
        if (next >= size) next = 0;
        const auto& entry = entries[next++];
        if (entry.first != key) continue;
        value.node = &entry.second;
        break;
    }
    return value;
}

bool Json::Value::Get(bool& out) const {
    if (!node || !Of(node).is_boolean()) return false;
    out = Of(node).get<bool>();
    return true;
}

bool Json::Value::Get(std::int64_t& out) const {
    if (!IsNumber()) return false;
    const Node& number = Of(node);
    if (number.is_number_unsigned()) out = std::int64_t(std::min(number.get<std::uint64_t>(), std::uint64_t(INT64_MAX)));
    else out = number.is_number_float() ? ToLong(number.get<double>()) : number.get<std::int64_t>();
    return true;
}

bool Json::Value::Get(std::uint64_t& out) const {
    if (!IsNumber()) return false;
    const Node& number = Of(node);
    if (number.is_number_unsigned()) out = number.get<std::uint64_t>();
    else if (number.is_number_float()) out = number.get<double>() >= 0x1p64 ? UINT64_MAX : std::uint64_t(std::max(number.get<double>(), 0.0));
    else out = std::uint64_t(std::max(number.get<std::int64_t>(), std::int64_t(0)));
    return true;
}

bool Json::Value::Get(double& out) const {
    if (!IsNumber()) return false;
    out = Of(node).get<double>();
    return true;
}

bool Json::Value::Get(std::string& out) const {
    if (!IsText()) return false;
    out = Of(node).get_ref<const std::string&>();
    return true;
}

// --- Writing ---

void JsonWriter::Line() {
    if (!pretty) return;
    out += '\n';
    out.append(std::size_t(depth) * 4, ' ');
}

void JsonWriter::Next() {
    if (std::exchange(afterKey, false)) return;
    if (!std::exchange(first, false)) out += ',';
    if (depth) Line();
}

void JsonWriter::Begin(char bracket) {
    Next();
    out += bracket;
    ++depth;
    first = true;
}

void JsonWriter::End(char bracket) {
    --depth;
    if (!std::exchange(first, false)) Line();
    out += bracket;
}

void JsonWriter::Key(std::string_view key) {
    Next();
    Quoted(key);
    out += pretty ? ": " : ":";
    afterKey = true;
}

void JsonWriter::Value(bool value) {
    Next();
    out += value ? "true" : "false";
}

void JsonWriter::Null() {
    Next();
    out += "null";
}

template <class T> void JsonWriter::Number(T value) {
    Next();
    char digits[32];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void JsonWriter::Value(std::int64_t value) { Number(value); }
void JsonWriter::Value(std::uint64_t value) { Number(value); }
void JsonWriter::Value(double value) { Number(Finite(value)); }
void JsonWriter::Value(float value) {
    constexpr float most = std::numeric_limits<float>::max();
    Number(value != value ? 0 : Clamp(value, -most, most));
}

void JsonWriter::Value(std::string_view value) {
    Next();
    Quoted(value);
}

// Plain stretches are copied whole. What isn't UTF-8 becomes U+FFFD, or nobody could read the text again.
void JsonWriter::Quoted(std::string_view text) {
    out += '"';
    std::size_t copied = 0;
    const auto copyUpTo = [&](std::size_t end) { out.append(text, copied, end - copied); };
    for (std::size_t i = 0; i < text.size();) {
        const auto byte = static_cast<unsigned char>(text[i]);
        if (byte >= 0x20 && byte < 0x80 && byte != '"' && byte != '\\') {
            ++i;
            continue;
        }
        copyUpTo(i);
        copied = i;
        if (byte >= 0x80) {
            Text::Append(out, Text::Next(text, i));
        } else {
            constexpr std::string_view special = "\"\\\n\r\t", letters = "\"\\nrt";
            const std::size_t known = special.find(text[i++]);
            out += '\\';
            if (known != special.npos) out += letters[known];
            else (out += byte < 16 ? "u000" : "u001") += "0123456789abcdef"[byte & 15];
        }
        copied = i;
    }
    copyUpTo(text.size());
    out += '"';
}

} // namespace Engine
