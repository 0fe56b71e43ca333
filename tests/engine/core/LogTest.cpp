/*
 * Nests one log capture in another: lines logged while the inner one lives reach it alone, and the
 * outer one hears again afterwards, which leaves it two lines.
 */
#include "engine/core/Log.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Log, ACaptureHearsWhatTheInnermostOneDoesNot) {
    Log::Capture outer;
    Log::Info("하나 {}", 1);
    {
        Log::Capture inner;
        Log::Error("둘");
        EXPECT_TRUE(inner.Has("둘"));
    }
    Log::Warning("셋");
    ASSERT_EQ(outer.lines.size(), 2u);
    EXPECT_EQ(outer.lines[0].text, "하나 1");
    EXPECT_EQ(outer.Count(Log::Level::Warning), 1);
}
