#pragma once

#include "pickups/PotPainting.h"

#include <array>
#include <span>
#include <vector>

namespace Marrowvane {

// Brings the pot on the stove to the boil: jam that churns and bubbles, fire below, steam above, and little jars that jump
// out. All of it is painted texel by texel over the still art. Positions are texels of the pot's picture, from its upper
// left corner, y downwards.
class PotBoilFx {
public:
    // The stove and the spoon stand beside the pot; either may be missing.
    PotBoilFx(Node* pot, Node* stove, Node* spoon);

    float MouthX() const { return float(jamLeft + jamRight + 1) / 2; }  // the middle of the jam
    Vec2 MouthWorld(float dxTexels) const;                             // just below its surface

    void Splash(float x, Color32 swirl);  // a shard falls in
    void Bump();                          // jam came another way
    void Gulp();                          // the last shard of a kill is in
    void PopJar() { jarQueue = std::min(jarQueue + 1, MaxJars); }
    void Clear();
    void Tick();
    int JarsQueued() const { return jarQueue; }

    // The columns in which flames lick up a pot with such a bottom, and the two behind it.
    static std::vector<int> FrontColumns(std::span<const int> bottomRow);
    static std::array<int, 2> BehindColumns(std::span<const int> bottomRow);

private:
    static constexpr int MaxJars = 24;
    struct Cell { int x, y; };
    struct Bubble { int x, y; double born; bool big; };
    struct Drop { float x, y, vx, vy; double born; float life; bool light; };
    struct Ripple { int x, y; double born; };
    struct Steam { int x, y, sway; double born; bool puff; };
    struct Swirl { int x, y, length, seed; double born; Color32 color; };
    struct Jar { float x, vx, vy; double born; };

    void ReadPot(const Image& picture);
    void ReadStove(const Image& picture);
    void BuildLayers(Node* stove, Node* spoon);
    bool InJam(int x, int y) const { return x >= 0 && x < width && y >= 0 && y < height && jam[std::size_t(y * width + x)]; }
    int JamColumn(int reference) const;  // of the pot for which the dance was drawn

    void AddBubble(double born, bool big);
    void AddSteam(bool puff);
    void Spawn(double now);
    void Expire(double now);

    // Painting (PotBoilPainting.cpp).
    void Paint(double now);
    void PaintJam(double now, double clock, int lift);
    void PaintSwirls(double now, int lift);
    void PaintBubbles(double now);
    void PaintFire(double now, double clock);
    void PaintSteam(double now);
    void PaintJars(double now);

    Ref<Node> pot;
    PotLayer behind, over, top;  // on the stove, over the pot, before the spoon
    float texel = 3;          // canvas units a texel
    int width = 1, height = 1;
    std::vector<char> jam;    // by y × width + x: 0 none, 1 jam, 2 dark jam
    std::vector<Cell> jamCells, stoveLights;
    std::vector<int> bottomRow, frontColumns;
    std::array<int, 2> behindColumns{};
    int jamLeft = 3, jamRight = 33, jamTop = 4, jamBottom = 13;

    std::vector<Bubble> bubbles;
    std::vector<Drop> drops;
    std::vector<Ripple> ripples;
    std::vector<Steam> steams;
    std::vector<Swirl> swirls;
    std::vector<Jar> jars;
    int jarQueue = 0;
    double boostUntil = 0, flashAt = Time::LongAgo, riseAt = Time::LongAgo, splashAt = Time::LongAgo, lightsAt = Time::LongAgo;
    double nextPaint = 0, nextJar = 0, nextBubble, nextBig, nextSteam;
};

} // namespace Marrowvane
