#pragma once
#include "engine/core/Node.h"
#include "engine/picture/Sprite.h"

#include <string>
#include <vector>

namespace Engine {

// Clips that move the parts below a node, with switches that choose between them. It moves places and sprites between
// updates and late updates, and leaves everything else to code: also the place of its own node.
class Rig final : public Component {
public:
    // Keys are told from how the part stands at rest: moved, turned, and scaled by this much.
    struct Key { float at; Vec2 position; float angle = 0; Vec2 scale{1, 1}; };
    struct Picture { float at; Ref<Sprite> sprite; };
    struct Track { std::string part; std::vector<Key> keys; std::vector<Picture> pictures; };
    struct Clip { std::string name; float length = 1; bool loop = true; std::vector<Track> tracks; };
    // The first state whose condition holds is played: "Moving", "!Moving", or none for always. A trigger plays its clip
    // once to the end, before all others.
    struct State { std::string clip; std::string condition; bool trigger = false; };

    std::vector<Clip> clips;
    std::vector<State> states;
    float speed = 1;

    void SetSwitch(std::string_view name, bool on);
    bool GetSwitch(std::string_view name) const;
    void Trigger(std::string_view name);
    std::string_view Playing() const;  // the clip's name, or empty

    void Enabled() override;
    void Disabled() override;
    void Fields(auto& f) { f("speed", speed); f("clips", clips); f("states", states); }

    static void AdvanceAll();  // by a frame's game time

private:
    struct Part { std::string name; Ref<Node> node; Vec3 position; float angle; Vec2 scale; };
    int Choose();
    Part* Find(const std::string& name);
    void Rest(const Clip& clip);
    void Show(const Clip& clip);
    std::vector<std::string> on, triggered;
    std::vector<Part> parts;  // as they stood when they were first moved
    std::size_t found = 0;    // the last one of them
    int playing = -1;         // the state
    double time = 0;
};

} // namespace Engine
