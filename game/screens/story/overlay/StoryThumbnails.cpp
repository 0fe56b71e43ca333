/*
 * Makes stills on demand and keeps them by picture number. Get returns a finished still, or hands
 * the number to the pump and returns null, so the caller has to ask again later. The pump looks at
 * its feeds in each Update, and Take turns a ready one into a still.
 */
#include "story/overlay/StoryThumbnails.h"

#include "story/canvas/StoryFeed.h"
#include "story/overlay/StoryRecord.h"

#include <array>

namespace Marrowvane {
namespace {

std::array<Ref<Texture>, StoryRecord::Pictures + 1> stills;  // by picture; the first place stays empty

// Waits for the pictures under way and goes when there are none.
class StoryThumbnailPump final : public Component {
public:
    static inline Ref<StoryThumbnailPump> Instance;

    void Created() override {
        Instance = this;
        GetNode().KeepOverLoads();
    }
    void Paint(int picture) {
        // Asking again while the picture is under way changes nothing.
        if (auto& feed = feeds[std::size_t(picture)]; !feed) feed = std::make_unique<StoryFeed>(picture);
    }
    void Update() override {
        bool busy = false;
        for (std::size_t i = 0; i < feeds.size(); ++i) {
            if (!feeds[i]) continue;
            // Noted before Take empties the place, so the pump outlives its last still by one
            // Update.
            busy |= !feeds[i]->Failed();
            if (feeds[i]->Ready()) Take(i);
            else if (feeds[i]->Failed()) feeds[i].reset();  // the next question tries again
        }
        if (!busy) Destroy(&GetNode());
    }

private:
    void Take(std::size_t picture) {
        constexpr double stillTime = 8;
        feeds[picture]->Draw(stillTime);
        // The texture has to leave the feed before the feed is reset below.
        stills[picture] = feeds[picture]->DetachTexture();
        stills[picture]->name = "Story Thumbnail " + std::to_string(picture);
        feeds[picture].reset();
    }

    std::array<std::unique_ptr<StoryFeed>, StoryRecord::Pictures + 1> feeds;
};

} // namespace

Texture* StoryThumbnails::Get(int picture) {
    if (picture < 1 || picture > StoryRecord::Pictures) return nullptr;
    if (Texture* still = stills[std::size_t(picture)]) return still;
    auto* pump = StoryThumbnailPump::Instance ? StoryThumbnailPump::Instance.Get() : Node::Create("Story Thumbnails")->Add<StoryThumbnailPump>();
    pump->Paint(picture);
    return nullptr;
}

} // namespace Marrowvane
