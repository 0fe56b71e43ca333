#pragma once

namespace Marrowvane {

// A phone may stop a looping sound that should go on. This says when to start it again: at most four times a second.
struct LoopRecovery {
    static constexpr double RetrySeconds = 0.25;

    static bool ShouldRetry(bool mobile, bool wanted, bool hasClip, bool playing, double now, double& nextAt) {
        if (!mobile || !wanted || !hasClip || playing || now < nextAt) return false;
        nextAt = now + RetrySeconds;
        return true;
    }
};

} // namespace Marrowvane
