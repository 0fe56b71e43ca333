#pragma once
#include "engine/core/Node.h"
#include "engine/picture/Sprite.h"

#include <string>
#include <vector>

namespace Engine {

// Clips that move the parts below a node, with switches that choose between them. It moves places and sprites between
// updates and late updates, and leaves everything else to code.
class Rig final : public Component {
public:
    struct Key { float at; Vec2 position; float angle; Vec2 scale{1, 1}; };
    struct Track { std::string part; std::vector<Key> keys; };
    struct Clip { std::string name; float length = 1; bool loop = true; std::vector<Track> tracks; };
    // The first state whose condition holds is played; a trigger plays its clip once to the end.
    struct State { std::string clip; std::string condition; bool trigger = false; };

    std::vector<Clip> clips;
    std::vector<State> states;
    float speed = 1;

    void SetSwitch(std::string_view name, bool on);
    bool GetSwitch(std::string_view name) const;
    void Trigger(std::string_view name);
    void Fields(auto& f) { f("speed", speed); }

private:
    friend struct RigPlayer;
    std::vector<std::string> on, triggered;
    int playing = -1;
    double time = 0;
};

} // namespace Engine
