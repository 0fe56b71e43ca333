#pragma once

#include "Engine.h"

namespace Engine {
class Label;
}

namespace Marrowvane {

// The flip sword's multiplier, which follows it over the screen and pops at each flip.
class FlipLabel {
public:
    void Build(Node& parent);
    void Hide();
    void Show(Vec2 swordCentre, double multiplier, int flips);
    void Punch() { punchAt = Time::Real(); }
    void Echo() { echoAt = Time::Real(); }  // the number swells out of itself

private:
    struct Stamp {
        Ref<Label> text;
        void Write(const std::string& shown, float size, Color color, Color outline, float width, Vec2 at, float scale) const;
    };
    static Stamp MakeStamp(Node& canvas, const char* name);

    Stamp echo, number;
    double punchAt = Time::LongAgo, echoAt = Time::LongAgo;
};

} // namespace Marrowvane
