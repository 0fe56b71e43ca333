#pragma once

#include "game/Engine.h"

namespace Marrowvane {

// The crepe dimension and its portal on the field. Not built yet: abstract, so it never opens.
class CrepeDimension : public Component {
public:
    static inline Ref<CrepeDimension> Instance;
    float StaySeconds() const { return 0; }
    // A boon asks for the portal: it opens at the next chance. Saves keep the question.
    virtual void RequestOpen() = 0;
    virtual bool BoonRequestQueued() const = 0;
    virtual void RestoreBoonRequest(bool queued) = 0;

    static bool Active() { return false; }
    static bool PortalOut() { return false; }
    static bool ClearingOn() { return false; }  // the portal keeps a place free of cutlery
    static bool InClearing(Vec2) { return false; }
    // All that is nearer than the radius to the line from a to b.
    static bool ClearingCapsule(Vec2& a, Vec2& b, float& radius) {
        a = b = {};
        radius = 0;
        return false;
    }
    // The visible field in whole texels of the fruit (left, bottom, right, top), and a quad that covers the view.
    static bool FieldTexelRect(Vec4& edges, Vec2& quadMiddle, Vec2& quadSize);
    // The border inside the dimension, for what steps inside of it.
    static inline bool BorderShown = false;
    static inline Vec4 BorderAnim;
    static Vec2 PushOutOfClearing(Vec2 p, const Rect&) { return p; }
};

} // namespace Marrowvane
