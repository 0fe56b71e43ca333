/*
 * Turns JSON text into a flat array of nodes and writes JSON text piece by piece. Json::Parse
 * hands a Builder to nlohmann's event parser; it gathers entries on a stack and moves them into
 * the Document when their list or object closes. Root, At and Find then give out small Values that
 * point into that Document, so another Parse on the same Json leaves them dangling. The writing
 * half keeps no tree: JsonWriter appends straight to the caller's string, and first and afterKey
 * decide where commas and line breaks go, so calls must come in the order of the text.
 */
#include "engine/core/Records.h"

#include "engine/core/Maths.h"
#include "engine/core/Text.h"

#include <charconv>
#include <cmath>

#include <nlohmann/json.hpp>

namespace Engine {

// --- Reading ---

// Those of a list or an object stand side by side: what a text costs is in proportion to its length, whatever it holds.
struct Json::Node {
    Kind kind = Kind::Null;
    std::uint32_t size = 0;                // of a text in bytes, or how many entries there are
    std::uint32_t key = 0, keyLength = 0;  // its name in an object
    union {
        bool truth;
        std::int64_t whole;
        std::uint64_t natural;
        double real;
        // An index into letters for a text, into nodes for a list or an object. Being an index, it
        // stays right when either of them grows.
        std::size_t first = 0;             // its letters, or its first entry
    };
};

struct Json::Document {
    std::vector<Node> nodes;  // the root stands last
    std::string letters;      // of all keys and texts
    std::string_view TextAt(std::size_t at, std::size_t length) const { return std::string_view(letters).substr(at, length); }
};

// Hears what the parser finds; the names are the parser's.
struct Json::Builder {
    Document& document;
    std::string& error;
    std::vector<Node> waiting{};      // what stands in lists that are still open
    std::vector<std::size_t> open{};  // where those begin
    std::uint32_t name = 0, nameLength = 0;

    Node& Add(Kind kind) {
        Node& node = waiting.emplace_back();
        node.kind = kind;
        node.key = name;
        // Setting the length back to 0 uses the name up; otherwise the entries of a list would
        // inherit the name of the list.
        node.keyLength = std::exchange(nameLength, 0);
        return node;
    }
    // Returns the offset where the text begins. 32 bits are enough, because Parse refuses longer
    // input and decoding escapes doesn't lengthen it.
    std::uint32_t Keep(std::string_view text) {
        document.letters += text;
        return std::uint32_t(document.letters.size() - text.size());
    }
    // Adds the container's own node, then notes the place behind it, so that Close finds that node
    // at begin[-1]. As the check comes before the push, 201 containers may be open at once and the
    // next one fails. Returning false stops the parser with this message still in error.
    bool Open(Kind kind) {
        constexpr std::size_t DeepestNesting = 200;
        if (open.size() > DeepestNesting) {
            error = "nested too deep";
            return false;
        }
        Add(kind);
        open.push_back(waiting.size());
        return true;
    }
    // Moves the finished entries out of waiting in one block. For [1,[2,3]] the inner list closes
    // first: nodes becomes 2,3 and that list gets first 0, size 2. Then the outer one appends 1
    // and the inner list's node, and gets first 2, size 2. The container's node must be filled in
    // before the erase, and it stays in waiting as an entry of its own parent.
    bool Close() {
        const auto begin = waiting.begin() + std::ptrdiff_t(open.back()), end = waiting.end();
        begin[-1].first = document.nodes.size();
        begin[-1].size = std::uint32_t(end - begin);
        document.nodes.insert(document.nodes.end(), begin, end);
        waiting.erase(begin, end);
        open.pop_back();
        return true;
    }

    bool null() { return Add(Kind::Null), true; }
    bool boolean(bool value) { return Add(Kind::Bool).truth = value, true; }
    bool number_integer(std::int64_t value) { return Add(Kind::Whole).whole = value, true; }
    bool number_unsigned(std::uint64_t value) { return Add(Kind::Natural).natural = value, true; }
    bool number_float(double value, const std::string&) { return Add(Kind::Real).real = value, true; }
    bool string(const std::string& value) {
        Node& node = Add(Kind::Text);
        // Keep grows letters and not waiting, so the reference to the node still holds.
        node.first = Keep(value);
        node.size = std::uint32_t(value.size());
        return true;
    }
    bool binary(const std::vector<std::uint8_t>&) { return false; }  // no text holds any
    bool start_object(std::size_t) { return Open(Kind::Object); }
    bool start_array(std::size_t) { return Open(Kind::Array); }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }
    bool key(const std::string& value) {
        name = Keep(value);
        nameLength = std::uint32_t(value.size());
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& broken) {
        error = broken.what();
        return false;
    }
};

Json::Json() = default;
Json::~Json() = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(Json&&) noexcept = default;

// Starts with a fresh Document, so a failed call doesn't leave the previous content readable.
bool Json::Parse(std::string_view text, std::string& error) {
    document = std::make_unique<Document>();
    if (text.size() > std::numeric_limits<std::int32_t>::max()) {
        error = "too long";
        return false;
    }
    if (text.empty()) {
        error = "missing or empty";
        return false;
    }
    Builder builder{*document, error};
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) {
        // Once the containers are closed, the top value is the one node left in waiting.
        document->nodes.push_back(builder.waiting.front());
        return true;
    }
    *document = {};
    return false;
}

// Before a Parse the value has no node and tests false. After a failed one it points to a shared
// null node, so it tests true but is neither object nor list.
Json::Value Json::Root() const {
    Value value;
    if (!document) return value;
    static const Node Nothing{};
    value.document = document.get();
    value.node = document->nodes.empty() ? &Nothing : &document->nodes.back();
    return value;
}

bool Json::Value::Is(Kind kind) const { return node && node->kind == kind; }
bool Json::Value::IsNull() const { return Is(Kind::Null); }
bool Json::Value::IsObject() const { return Is(Kind::Object); }
bool Json::Value::IsArray() const { return Is(Kind::Array); }
bool Json::Value::IsNumber() const { return Is(Kind::Whole) || Is(Kind::Natural) || Is(Kind::Real); }
bool Json::Value::IsText() const { return Is(Kind::Text); }
int Json::Value::Size() const { return IsObject() || IsArray() ? int(node->size) : 0; }

// Checks nothing: callers must have made sure that this is a list or an object and that the index
// is below Size().
Json::Value Json::Value::Entry(int index) const {
    Value value;
    value.document = document;
    value.node = &document->nodes[node->first + std::size_t(index)];
    return value;
}

Json::Value Json::Value::At(int index) const { return index < 0 || index >= Size() ? Value() : Entry(index); }

std::string_view Json::Value::Key(int index) const {
    if (!IsObject() || index < 0 || index >= Size()) return {};
    const Node& entry = *Entry(index).node;
    return document->TextAt(entry.key, entry.keyLength);
}

// Goes round once, starting behind the last hit. With fields a, b, c asked for in that order, each
// takes one comparison; asking for a again wraps next from 3 to 0. An absent key costs a full
// round.
Json::Value Json::Value::Find(std::string_view key) const {
    const int size = IsObject() ? Size() : 0;
    for (int tried = 0; tried < size; ++tried) {
        if (next >= size) next = 0;
        if (const int index = next++; Key(index) == key) return Entry(index);
    }
    return {};
}

bool Json::Value::Get(bool& out) const {
    if (!Is(Kind::Bool)) return false;
    out = node->truth;
    return true;
}

bool Json::Value::Get(std::int64_t& out) const {
    if (!IsNumber()) return false;
    // The parser reports whole numbers without a minus sign as unsigned, so even a 5 arrives here;
    // what is too large is capped at INT64_MAX.
    if (Is(Kind::Natural)) out = std::int64_t(std::min(node->natural, std::uint64_t(INT64_MAX)));
    else out = Is(Kind::Real) ? ToLong(node->real) : node->whole;
    return true;
}

// Clamps instead of wrapping: -3 gives 0, and a real from 2^64 up gives UINT64_MAX. The limits are
// applied before the cast, since casting a real outside the range is undefined. Fractions are cut
// off.
bool Json::Value::Get(std::uint64_t& out) const {
    if (!IsNumber()) return false;
    if (Is(Kind::Natural)) out = node->natural;
    else if (Is(Kind::Real)) out = node->real >= 0x1p64 ? UINT64_MAX : std::uint64_t(std::max(node->real, 0.0));
    else out = std::uint64_t(std::max(node->whole, std::int64_t(0)));
    return true;
}

bool Json::Value::Get(double& out) const {
    if (!IsNumber()) return false;
    out = Is(Kind::Real) ? node->real : Is(Kind::Natural) ? double(node->natural) : double(node->whole);
    return true;
}

bool Json::Value::Get(std::string& out) const {
    if (!IsText()) return false;
    out = document->TextAt(node->first, node->size);
    return true;
}

// --- Writing ---

void JsonWriter::Line() {
    if (!pretty) return;
    out += '\n';
    out.append(std::size_t(depth) * 4, ' ');
}

// Runs before each key, value and opening bracket. A value behind its key needs neither comma nor
// line; the first entry of a container gets no comma; at depth 0 there is no line break, so the
// text doesn't begin with one.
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

// Depth drops first, so the bracket lines up with the line that opened it. An empty container
// skips the line and stays {} or []; clearing first there gives the next sibling its comma.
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

// Without a given precision, to_chars writes the shortest digits that read back to the same value
// of type T. A double of 1.0 becomes 1, which is why reading a double accepts whole numbers too.
template <class T> void JsonWriter::Number(T value) {
    Next();
    char digits[32];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void JsonWriter::Value(std::int64_t value) { Number(value); }
void JsonWriter::Value(std::uint64_t value) { Number(value); }
void JsonWriter::Value(double value) { Number(Finite(value)); }
// Stays a float on the way to Number: 0.1f is written as 0.1, where widening it first would give
// 0.10000000149011612.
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
    // Start of the stretch that is read but not yet written out.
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
            // The loop relies on Text::Next moving i past what it read.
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
