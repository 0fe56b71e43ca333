#pragma once

#include "engine/picture/Mesh.h"
#include "Engine.h"

#include <array>
#include <span>

namespace Engine {
class Canvas;
class Material;
class MeshRenderer;
class Texture;
}

namespace Marrowvane {

// The numbers that fly off the fruit where it is hurt, and those that rise beside the gold counter. They live in a ring: the
// more there are, the shorter each one lives, and when hits rain down, neighbours add up.
class NumberPopup final : public Component {
public:
    static constexpr int ExecutionOrder = 100;  // the camera stands still by then
    static inline Ref<NumberPopup> Instance;
    enum class Mark : std::uint8_t { None, Emphasis, Crit, SuperCrit };  // an emphasised one looks a step larger, crits bear a badge

    static inline Ref<Node> CornerButton;  // in the panel of the counter: it stays free
    Ref<Node> goldAnchor;  // the gold counter; none: the upper right corner

    // Damage at a point of the world. One with a least tier never merges.
    void Report(Vec2 at, double damage, Mark mark = Mark::None, int minTier = 0);
    void ReportZero(Vec2 at);  // elsewhere nothing is said of 0
    void ReportGold(double gold);
    void ReportSpend(double gold);
    void ClearNow();

    enum class Kind : std::uint8_t { Damage, Gold, Spend };
    static constexpr int MaxGlyphs = 17;
    struct Popup {
        bool alive = false;
        Kind kind = Kind::Damage;
        Mark mark = Mark::None;
        std::uint8_t tier = 0;             // how much of a fruit it was; 0 to 3
        std::uint8_t merged = 0;           // reports that were added later
        std::uint8_t glyphCount = 0;
        std::array<std::uint8_t, MaxGlyphs> glyphs{};
        float lifetime = 0;
        Vec2 origin;                       // its bottom centre: in the world, for gold in screen pixels
        double born = 0, punchTime = 0;    // punched: when it last popped
        double amount = 0;
    };
    std::span<const Popup> Popups() const { return popups; }
    const Popup& Newest() const { return popups[std::size_t(cursor)]; }
    int ActiveCount() const { return activeCount; }
    int MergeStage() const;

    void Created() override;
    void LateUpdate() override;

private:
    // How often something happens: a sum that fades.
    struct Rate {
        float perSecond = 0;
        double last = Time::LongAgo;
        void Count(double now, float tau) {
            perSecond = 1 / tau + perSecond * std::exp(-float(now - last) / tau);
            last = now;
        }
    };

    void ShowDamage(Vec2 at, double damage, Mark mark, int minTier);
    void ShowGold(double gold);
    bool LostInTheCrowd(double damage);
    Popup* FindMergeTarget(Mark mark, Vec2 at, int stage);
    Popup& Spawn(Kind kind, Vec2 origin, double amount);
    void AddTo(Popup& popup, double amount);
    void RaiseTier(Popup& popup, int tier);
    void OnTierReached(int tier);
    static int TierOf(double damage);
    static void WriteGlyphs(Popup& popup);

    // Beside the gold counter, in screen pixels.
    Rect GoldBox() const;
    struct GoldSpot {
        Vec2 at;
        bool free;  // of other numbers
    };
    GoldSpot FindGoldSpot(int glyphCount, float spread) const;

    // Drawing (NumberPopupDrawing.cpp).
    static float GoldTexel();
    static Vec2 GoldPlace(const Popup& popup);  // where it has risen to
    void MakeLook();
    void Expire(double now);
    void FillDamage(double now);
    void FillGold(double now);
    float CursorFade(Vec2 at) const;

    std::array<Popup, 256> popups;
    int cursor = 0;  // the last one written
    int activeCount = 0, lastGold = -1, lastSpend = -1;
    double waitingGold = 0;  // earned, and not shown yet
    Rate damageRate, goldRate;
    double hardest = 0, hardestAt = 0;  // the hardest hit lately; it fades
    double lastTierShake = Time::LongAgo;

    Owned<Texture> atlas;
    Owned<Mesh> damageMesh, goldMesh;
    Owned<Material> material;
    Ref<MeshRenderer> worldNumbers;              // damage on the desktop: part of the world
    Ref<Canvas> damageCanvas, goldCanvas;        // damage on phones: over a world that may be drawn coarser
};

} // namespace Marrowvane
