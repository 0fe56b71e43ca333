#pragma once
// Records to and from JSON, by field name. A record lists its fields once:
//
//     struct Track { std::string id; int level = 1; void Fields(auto& f) { f("id", id); f("level", level); } };
//
// Fields may be bool, whole numbers, float, double, text, enumerations (as numbers), records, and vectors or arrays of them.

#include <array>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine {

// A parsed text.
class Json {
    enum class Kind : std::uint8_t { Null, Bool, Whole, Natural, Real, Text, Array, Object };
    struct Node;
    struct Document;
    struct Builder;

public:
    Json();
    ~Json();
    Json(Json&&) noexcept;
    Json& operator=(Json&&) noexcept;

    // False with a message when the text is broken. Nesting is bounded.
    bool Parse(std::string_view text, std::string& error);

    // One value inside a parsed text; cheap to copy, valid as long as the text's Json.
    class Value {
    public:
        explicit operator bool() const { return node != nullptr; }
        bool IsNull() const;
        bool IsObject() const;
        bool IsArray() const;
        bool IsNumber() const;
        bool IsText() const;
        int Size() const;
        Value At(int index) const;
        // None when absent. Quickest in the order of the text; of two with one name, either may be found.
        Value Find(std::string_view key) const;
        std::string_view Key(int index) const;   // of an object's entry, in the order of the text
        // What can't be read as the type leaves `out` as it was.
        bool Get(bool& out) const;
        bool Get(std::int64_t& out) const;
        bool Get(std::uint64_t& out) const;
        bool Get(double& out) const;
        bool Get(std::string& out) const;
    private:
        friend class Json;
        Value Entry(int index) const;
        bool Is(Kind kind) const;
        const Document* document = nullptr;
        const Node* node = nullptr;
        mutable int next = 0;  // behind the entry that was found last
    };
    Value Root() const;

private:
    std::unique_ptr<Document> document;
};

// Writes JSON into a text: every field in declaration order, numbers so that they read back identically,
// never a not-a-number (0) or an infinity (the largest finite number).
class JsonWriter {
public:
    explicit JsonWriter(std::string& out, bool pretty = false) : out(out), pretty(pretty) {}
    void BeginObject() { Begin('{'); }
    void EndObject() { End('}'); }
    void BeginArray() { Begin('['); }
    void EndArray() { End(']'); }
    void Key(std::string_view key);
    void Value(bool value);
    void Value(std::int64_t value);
    void Value(std::uint64_t value);
    void Value(double value);
    void Value(float value);
    void Value(std::string_view value);
    void Null();
private:
    void Begin(char bracket);
    void End(char bracket);
    void Next();  // the comma and the new line before an entry
    void Line();
    void Quoted(std::string_view text);
    template <class T> void Number(T value);
    std::string& out;
    bool pretty, first = true, afterKey = false;
    int depth = 0;
};

namespace Detail {

template <class T> struct ListTraits : std::false_type {};
template <class T> struct ListTraits<std::vector<T>> : std::true_type {};
template <class T, std::size_t N> struct ListTraits<std::array<T, N>> : std::true_type {};
template <class T> struct IsArray : std::false_type {};
template <class T, std::size_t N> struct IsArray<std::array<T, N>> : std::true_type {};

template <class T> void ReadValue(const Json::Value& value, T& out);
template <class T> void WriteValue(JsonWriter& writer, T& value);

struct FieldReader {
    Json::Value object;
    template <class T> void operator()(std::string_view name, T& field) {
        if (const Json::Value value = object.Find(name)) ReadValue(value, field);
    }
};
struct FieldWriter {
    JsonWriter& writer;
    template <class T> void operator()(std::string_view name, T& field) {
        writer.Key(name);
        WriteValue(writer, field);
    }
};

template <class T> void ReadWhole(const Json::Value& value, T& out) {
    using Wide = std::conditional_t<std::is_unsigned_v<T>, std::uint64_t, std::int64_t>;
    Wide wide = out;
    if (!value.Get(wide)) return;
    const Wide low = std::numeric_limits<T>::min(), high = std::numeric_limits<T>::max();
    out = T(wide < low ? low : wide > high ? high : wide);
}

template <class T> void ReadList(const Json::Value& value, T& out) {
    const std::size_t size = value.IsArray() ? std::size_t(value.Size()) : 0;  // null reads as empty
    if constexpr (!IsArray<T>::value) {
        out.clear();
        out.resize(size);
    }
    for (std::size_t i = 0; i < size && i < out.size(); ++i) {
        typename T::value_type entry{};
        ReadValue(value.At(int(i)), entry);
        out[i] = std::move(entry);
    }
}

template <class T> void ReadValue(const Json::Value& value, T& out) {
    if constexpr (ListTraits<T>::value) {
        ReadList(value, out);
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (value.IsNull()) out.clear();
        else value.Get(out);
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, double>) {
        value.Get(out);
    } else if constexpr (std::is_same_v<T, float>) {
        double wide;
        if (value.Get(wide)) out = float(wide);
    } else if constexpr (std::is_enum_v<T>) {
        auto number = std::underlying_type_t<T>(out);
        ReadWhole(value, number);
        out = T(number);
    } else if constexpr (std::is_integral_v<T>) {
        ReadWhole(value, out);
    } else if (value.IsObject()) {
        FieldReader reader{value};
        out.Fields(reader);
    }
}

template <class T> void WriteValue(JsonWriter& writer, T& value) {
    if constexpr (ListTraits<T>::value) {
        writer.BeginArray();
        for (auto&& entry : value) {
            if constexpr (std::is_same_v<typename T::value_type, bool>) writer.Value(bool(entry));
            else WriteValue(writer, entry);
        }
        writer.EndArray();
    } else if constexpr (std::is_same_v<T, std::string>) {
        writer.Value(std::string_view(value));
    } else if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T>) {
        writer.Value(value);
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        if constexpr (std::is_same_v<T, std::uint64_t>) writer.Value(value);
        else writer.Value(std::int64_t(value));
    } else {
        writer.BeginObject();
        FieldWriter fields{writer};
        value.Fields(fields);
        writer.EndObject();
    }
}

} // namespace Detail

// Unknown fields are ignored, absent ones keep what the record holds, a null list reads as empty.
// False with a message when the text is broken or its top isn't an object.
template <class T> bool ReadRecord(std::string_view text, T& record, std::string& error) {
    Json json;
    if (!json.Parse(text, error)) return false;
    if (!json.Root().IsObject()) { error = "the top of the text is no object"; return false; }
    Detail::ReadValue(json.Root(), record);
    return true;
}
// As a value inside a text that is being written.
template <class T> void WriteRecord(JsonWriter& writer, const T& record) { Detail::WriteValue(writer, const_cast<T&>(record)); }
template <class T> void WriteRecord(std::string& out, const T& record, bool pretty = false) {
    JsonWriter writer(out, pretty);
    Detail::WriteValue(writer, const_cast<T&>(record));
}

} // namespace Engine
