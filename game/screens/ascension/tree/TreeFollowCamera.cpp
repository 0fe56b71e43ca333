// How the camera follows a tree that is bought again by itself: it moves out as the tree grows, and settles at the end.

#include "ascension/tree/TreeCamera.h"

#include "ascension/tree/SkillTreeNodeView.h"
#include "ascension/tree/TreeRetrace.h"
#include "ascension/tree/TreeTouch.h"
#include "ascension/tree/TreeTouchInput.h"
#include "progression/SkillTreeSystem.h"

#include <algorithm>

namespace Marrowvane {

namespace {
// FollowSeconds is the time constant of the easing: after 0.45 seconds about 63 percent of the way
// is done. FollowTail is how long settling lasts, and GrowthShare leaves a margin of 8 percent at
// the edges.
constexpr float FollowSeconds = 0.45f, FollowTail = 1.2f, GrowthShare = 0.92f, MostZoom = 1.2f;
}

void TreeCamera::HandOverCamera() {
    following = false;
    followUntil.reset();
}

void TreeCamera::StartFollow() {
    following = true;
    followUntil.reset();
    // Start and end are the same at first, so if the function returns early below, the camera has
    // nowhere to travel.
    followStartZ = followFinalZ = Zoom();
    followStartC = followFinalC = Centre();
    // All that the path will open.
    const auto& path = TranscendSystem::LastPath();
    const auto onPath = [&](const TreeNodeDef& node) { return std::find(path.begin(), path.end(), node.id) != path.end(); };
    // The box takes in what is shown already, the hidden nodes on the path, and those that
    // directly need a node on it. Nodes that HiddenNow holds back are left out.
    const auto box = BoxOf([&](const SkillTreeNodeView& view) {
        if (view.Current() != TreeNodeState::Hidden) return true;
        const auto& needs = view.Def().requirements;
        return !SkillTreeSystem::HiddenNow(&view.Def())
            && (onPath(view.Def()) || std::any_of(needs.begin(), needs.end(), [&](const NodeRequirement& need) { return onPath(*need.node); }));
    });
    const Vec2 room = window->viewport->Size();
    if (!box || room.x <= 0 || room.y <= 0) return;
    followFinalC = box->Centre();
    followFinalZ = std::min(followStartZ, FitZoom(*box));
}

// The centre travels in step with the zoom.
Vec2 TreeCamera::FollowCenter(float zoom) const {
    // Without a real change of zoom there is no way to measure progress by, and the division below
    // would be by almost zero.
    if (followFinalZ >= followStartZ - 0.0001f) return followFinalC;
    // Progress is measured in logarithms, so equal ratios count as equal parts: from zoom 1 to
    // 0.25, a zoom of 0.5 is halfway.
    const float way = std::log(followStartZ) - std::log(followFinalZ);
    return Lerp(followStartC, followFinalC, Clamp01((std::log(followStartZ) - std::log(zoom)) / way));
}

void TreeCamera::UpdateRetraceCamera() {
    if (!following) return;
    if (!window->Shown()) {
        HandOverCamera();
        if (window->touch) fittedVisible = -1;
        return;
    }
    const Vec2 room = window->viewport->Size();
    if (room.x <= 0 || room.y <= 0) return;
    const float step = Time::RealStep(0.05f);
    if (window->Retracing()) FollowGrowth(step);
    else Settle(step);
}

// Only ever outwards, by at most a factor e a second.
void TreeCamera::FollowGrowth(float step) {
    if (UiMotion::Reduced()) return;
    const float zoom = Zoom();
    const Vec2 centre = FollowCenter(zoom);
    // Starting at 1 keeps the divisions below from meeting zero.
    Vec2 reach{1, 1};
    for (const auto& view : window->Views()) {
        if (view->Current() == TreeNodeState::Hidden) continue;
        const Vec2 way = view->GetNode().AnchoredPosition() - centre;
        reach = {std::max(reach.x, std::abs(way.x) + window->NodeSize()), std::max(reach.y, std::abs(way.y) + window->NodeSize())};
    }
    const Vec2 half = window->viewport->Size() / 2;
    // With half a width of 500 and a reach of 1000, the width asks for 0.92 × 0.5 = 0.46. The zoom
    // planned for the end is the lower bound.
    const float target = std::max(followFinalZ, std::min(GrowthShare * std::min(half.x / reach.x, half.y / reach.y), MostZoom));
    if (target >= zoom) return;
    const float eased = (1 - std::exp(-step / FollowSeconds)) * (std::log(target) - std::log(zoom));
    // Both terms are negative, and the larger one is the smaller move. A step of 0.05 seconds
    // lowers the zoom to no less than about 95 percent.
    const float next = zoom * std::exp(std::max(eased, -step));
    ApplyCamera(next, FollowCenter(next));
}

void TreeCamera::Settle(float step) {
    const double now = Time::Real();
    // The deadline is set on the first call after the buying ends. With reduced motion it is
    // already reached, so the camera jumps and is handed over in the same call.
    if (!followUntil) followUntil = now + (UiMotion::Reduced() ? 0 : double(FollowTail));
    if (const auto box = VisibleBox()) {
        float zoom = std::min(FitZoom(*box), MostZoom), share = UiMotion::Reduced() ? 1 : 1 - std::exp(-step / FollowSeconds);
        Vec2 centre = box->Centre();
        if (window->touch) {
            overviewZoom = std::min(overviewZoom, zoom);
            zoom = TreeTouchInput::OpenZoom(zoom, FirstZoomNow());
            TryFocusPoint(centre);
            // At the deadline the rest of the way is taken at once, so a touch camera arrives
            // exactly.
            share = now >= *followUntil ? 1 : TreeTouchInput::SettleStep(step);
        }
        ApplyCamera(std::exp(Lerp(std::log(Zoom()), std::log(zoom), share)), Lerp(Centre(), centre, Clamp01(share)));
    }
    if (now < *followUntil) return;
    HandOverCamera();
    fittedVisible = CountVisible();
}

} // namespace Marrowvane
