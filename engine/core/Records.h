#pragma once
// Records to and from JSON, by field name. A record lists its fields once:
//
//     struct Track { std::string id; int level = 1; void Fields(auto& f) { f("id", id); f("level", level); } };
//
// Fields may be bool, whole numbers, float, double, text, enumerations (as numbers), records, and vectors of them.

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
        Value Find(std::string_view key) const;  // none when absent
        std::string_view Key(int index) const;   // of an object's entry, in the order of the text
        // What can't be read as the type leaves `out` as it was.
        bool Get(bool& out) const;
        bool Get(std::int64_t& out) const;
        bool Get(double& out) const;
        bool Get(std::string& out) const;
    private:
        friend class Json;
        const void* node = nullptr;
    };
    Value Root() const;

private:
    struct Document;
    std::unique_ptr<Document> document;
};

// Writes JSON into a text: every field in declaration order, numbers so that they read back identically,
// never a not-a-number (0) or an infinity (the largest finite number).
class JsonWriter {
public:
    explicit JsonWriter(std::string& out, bool pretty = false) : out(out), pretty(pretty) {}
    void BeginObject();
    void EndObject();
    void BeginArray();
    void EndArray();
    void Key(std::string_view key);
    void Value(bool value);
    void Value(std::int64_t value);
    void Value(double value);
    void Value(float value);
    void Value(std::string_view value);
    void Null();
private:
    void Next();
    std::string& out;
    bool pretty, first = true, afterKey = false;
    int depth = 0;
};

namespace Detail {

template <class T> concept Record = requires(T& t, int& f) { requires std::is_class_v<T>; } && !std::is_same_v<T, std::string>;
template <class T> struct IsVector : std::false_type {};
template <class T> struct IsVector<std::vector<T>> : std::true_type {};

struct FieldReader;
struct FieldWriter;

template <class T> void ReadValue(Json::Value value, T& out);
template <class T> void WriteValue(JsonWriter& writer, T& value);

struct FieldReader {
    Json::Value object;
    template <class T> void operator()(std::string_view name, T& field) { if (Json::Value v = object.Find(name)) ReadValue(v, field); }
};
struct FieldWriter {
    JsonWriter& writer;
    template <class T> void operator()(std::string_view name, T& field) { writer.Key(name); WriteValue(writer, field); }
};

template <class T> void ReadValue(Json::Value value, T& out) {
    if constexpr (IsVector<T>::value) {
        out.clear();  // null reads as empty
        if (!value.IsArray()) return;
        out.resize(std::size_t(value.Size()));
        for (int i = 0; i < value.Size(); ++i) {
            typename T::value_type entry{};
            ReadValue(value.At(i), entry);
            out[std::size_t(i)] = std::move(entry);
        }
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string> || std::is_same_v<T, double>) {
        if (std::is_same_v<T, std::string> && value.IsNull()) out = T{};
        else value.Get(out);
    } else if constexpr (std::is_floating_point_v<T>) {
        double d = out;
        if (value.Get(d)) out = T(d);
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        std::int64_t n = std::int64_t(out);
        if (!value.Get(n)) return;
        if constexpr (std::is_enum_v<T>) out = T(n);
        else out = n < std::int64_t(std::numeric_limits<T>::min()) ? std::numeric_limits<T>::min()
                 : sizeof(T) < 8 && n > std::int64_t(std::numeric_limits<T>::max()) ? std::numeric_limits<T>::max() : T(n);
    } else {
        if (!value.IsObject()) return;
        FieldReader reader{value};
        out.Fields(reader);
    }
}

template <class T> void WriteValue(JsonWriter& writer, T& value) {
    if constexpr (IsVector<T>::value) {
        writer.BeginArray();
        for (auto&& entry : value) { typename T::value_type copy = entry; WriteValue(writer, copy); }
        writer.EndArray();
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, float> || std::is_same_v<T, double>) {
        writer.Value(value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        writer.Value(std::string_view(value));
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        writer.Value(std::int64_t(value));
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
template <class T> void WriteRecord(std::string& out, const T& record, bool pretty = false) {
    JsonWriter writer(out, pretty);
    Detail::WriteValue(writer, const_cast<T&>(record));
}

} // namespace Engine
