// What scripted runs see and press on the canvases.

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/Stage.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/Drawing.h"
#include "engine/script/Script.h"

namespace Engine {
namespace {

struct ShownText {
    std::string text;
    Rect place;
};

std::string WithoutTags(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size();) {
        const std::size_t end = text.find('>', i);
        if (end != text.npos && (text.substr(i).starts_with("<color=") || text.substr(i).starts_with("</color>"))) i = end + 1;
        else plain += text[i++];
    }
    return plain;
}

std::vector<ShownText> ShownTexts() {
    std::vector<ShownText> texts;
    Stage::ForVisible([&](const Stage::Sight& sight) {
        if (!sight.graphic.Is<Label>()) return;
        const auto& label = static_cast<const Label&>(sight.graphic);
        texts.push_back({label.ColorTags() ? WithoutTags(label.GetText()) : label.GetText(), sight.seen});
    });
    return texts;
}

// Whether a text stands there by itself: "Level 1" isn't part of "Level 12".
bool Says(std::string_view text, std::string_view words) {
    const auto goesOn = [&](std::size_t at) { return at < text.size() && (std::isalnum(static_cast<unsigned char>(text[at])) != 0); };
    for (std::size_t at = text.find(words); at != text.npos; at = text.find(words, at + 1))
        if (!(at > 0 && goesOn(at - 1)) && !goesOn(at + words.size())) return true;
    return false;
}

// The front one with just these words, else the front one that says them among others.
ShownText Shown(const std::string& words) {
    const std::vector<ShownText> texts = ShownTexts();
    for (auto text = texts.rbegin(); text != texts.rend(); ++text)
        if (text->text == words) return *text;
    for (auto text = texts.rbegin(); text != texts.rend(); ++text)
        if (Says(text->text, words)) return *text;
    throw Script::Failure("\"" + words + "\" isn't shown");
}

void ClickOn(const std::string& words) {
    Input::Feed::MoveMouse(Shown(words).place.Centre());
    Script::Wait(0);
    Input::Feed::Button(0, true);
    Script::Wait(0);
    Input::Feed::Button(0, false);
    Script::Wait(0);
}

void WriteTexts(JsonWriter& writer) {
    writer.BeginArray();
    for (const ShownText& shown : ShownTexts()) {
        writer.BeginObject();
        writer.Key("text");
        writer.Value(std::string_view(shown.text));
        const auto number = [&](const char* key, float value) {
            writer.Key(key);
            writer.Value(double(value));
        };
        number("x", shown.place.Left());
        number("y", float(Screen::Height()) - shown.place.Top());
        number("w", shown.place.width);
        number("h", shown.place.height);
        writer.EndObject();
    }
    writer.EndArray();
}

void WriteCounters(JsonWriter& writer) {
    const CanvasCounters& work = CanvasWork();
    writer.BeginObject();
    const auto count = [&](const char* key, int value) {
        writer.Key(key);
        writer.Value(std::int64_t(value));
    };
    count("layouts", work.layouts);
    count("meshes", work.meshes);
    count("measures", work.measures);
    count("drawCalls", Picture::LastFrame().drawCalls);
    writer.EndObject();
}

} // namespace

void Canvas::Install() {
    static bool installed = false;
    if (std::exchange(installed, true)) return;
    Stage::Install();
    Pointers::Install();
    Script::Add("click", "TEXT", Script::When::Running, [](const Script::Arguments& a) { ClickOn(a.Text(0)); });
    Script::Add("expect", "TEXT", Script::When::Running, [](const Script::Arguments& a) { Shown(a.Text(0)); });
    Script::AddState("texts", WriteTexts);
    Script::AddState("counters", WriteCounters);
}

} // namespace Engine
