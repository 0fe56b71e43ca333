// The settings' page of the companion: the story's pictures that were seen, and what the ending leaves to choose.
#include "settings/SettingsWindow.h"

#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiSprites.h"
#include "persistence/SaveSlots.h"
#include "settings/WindowParts.h"
#include "story/overlay/StoryPictureOverlay.h"
#include "story/overlay/StoryRecord.h"
#include "story/overlay/StoryThumbnails.h"

namespace Marrowvane {

// The cell is 12 larger than the thumbnail both ways, which leaves the plate visible as a frame
// around a 16:9 picture.
constexpr float CellWidth = 396, CellHeight = 228, ThumbWidth = 384, ThumbHeight = 216, CellSpacing = 9;

void SettingsWindow::BuildDiVir(Node* page) {
    // Each pass takes two pictures, so the number of pictures has to be even: with an odd one the
    // last row would ask for a picture past the end.
    for (int picture = 1; picture <= StoryRecord::Pictures; picture += 2) {
        LinearLayout* row = WindowParts::Row(page, "PictureRow", CellSpacing);
        row->align = TextAnchor::MiddleCenter;
        BuildPictureCell(&row->GetNode(), picture);
        BuildPictureCell(&row->GetNode(), picture + 1);
    }
    AddDiVirSwitch(page, "OriginalTitleLine", "settings.divir.original_title", StoryRecord::OriginalTitle, StoryRecord::SetOriginalTitle,
                   StoryRecord::EndingSeen);
    AddDiVirSwitch(page, "DiVirV2Line", "settings.divir.v2", StoryRecord::DiVirV2, StoryRecord::SetDiVirV2, SaveSlots::AnyEndingSeen);
}

void SettingsWindow::BuildPictureCell(Node* parent, int picture) {
    Image* plate = UiKit::MakeImage(parent, "Picture" + std::to_string(picture), nullptr, {});
    UiSprites::Paint(plate, UiSprites::SkinPanelInset(), PixelSprites::Inset(), UiKit::RowColor);
    // The plate catches the pointer and the thumbnail above it lets it through, so a press
    // anywhere in the cell reaches the button.
    plate->takesPointers = true;
    Node& cell = plate->GetNode();
    WindowParts::Hold(cell, CellWidth, CellHeight);
    auto* thumb = Node::CreateRect("Thumb", &cell)->Add<RawImage>();
    thumb->takesPointers = false;
    // The window starts at the far edge and has a height of -1, so the rows of the texture are
    // read in reverse.
    thumb->SetWindow({0, 1, 1, -1});  // painted from the top
    thumb->GetNode().SetSizeDelta({ThumbWidth, ThumbHeight});
    thumb->GetNode().SetActive(false);
    // Indexed by the picture's own number, which starts at 1. PollStoryThumbs finds the image here
    // later, as no texture is set while the page is built.
    storyThumbs[std::size_t(picture)] = thumb;

    auto* button = cell.Add<Button>();
    button->target = plate;
    button->OnClick.Add(button, [this, picture] {
        // Asked again at the click, since the button's state is only as new as the last refresh.
        if (StoryRecord::Seen(picture)) StoryPictureOverlay::View(picture, GetNode().GetCanvas(), {});
    });
    PressFeel::Attach(&cell);
    // The lambda outlives this call, so it copies the pointers and the number. The pointers stay
    // good until OnScreenChanged destroys the nodes and clears the refreshers with them.
    OnRefresh([=] {
        button->SetInteractable(StoryRecord::Seen(picture));
        thumb->GetNode().SetActive(StoryRecord::Seen(picture) && thumb->GetTexture());
    });
}

// As wide as a row of pictures, and only there while it means something.
void SettingsWindow::AddDiVirSwitch(Node* page, const char* name, const char* key, bool (*get)(), void (*set)(bool), bool (*visible)()) {
    LinearLayout* line = WindowParts::Row(page, name, 0);
    line->align = TextAnchor::MiddleCenter;
    Node* holder = &line->GetNode();
    Node* row = AddToggle(holder, key, get, set);
    auto* element = row->GetOrAdd<LayoutElement>();
    // Two cells and the gap between them: 2 * 396 + 9 = 801. Without flexible width the row stays
    // that wide and is centred by its line.
    element->preferredWidth = 2 * CellWidth + CellSpacing;
    element->flexibleWidth = 0;
    WindowParts::Hold(*row->Find("Control"), 132, 0);
    row->Get<LinearLayout>()->padding.right = 9;
    // Asked at each refresh, so the switch can appear without the page being built anew.
    OnRefresh([=] { holder->SetActive(visible()); });
}

// A picture is painted in the background once somebody looks for it.
void SettingsWindow::PollStoryThumbs() {
    for (int picture = 1; picture <= StoryRecord::Pictures; ++picture) {
        RawImage* thumb = storyThumbs[std::size_t(picture)];
        // Skips cells that are not built, are already painted or belong to unseen pictures, which
        // leaves little to do when this is called often.
        if (!thumb || thumb->GetTexture() || !StoryRecord::Seen(picture)) continue;
        // May answer null while the picture is not ready. The thumbnail then stays hidden, and the
        // next poll asks again.
        thumb->SetTexture(StoryThumbnails::Get(picture));
        thumb->GetNode().SetActive(thumb->GetTexture() != nullptr);
    }
}

} // namespace Marrowvane
