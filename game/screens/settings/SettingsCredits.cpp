// The credits, over the pages of the settings.
#include "settings/SettingsWindow.h"

#include "kit/UiKit.h"
#include "kit/UiMotion.h"
#include "kit/UiSfx.h"
#include "platform/Platform.h"
#include "settings/ConfirmButton.h"
#include "settings/WindowParts.h"
#include "story/ending/CreditsData.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr float Width = 1140, Around = 114, Margin = 48;  // what the panel needs beside the list, and the screen beside the panel

// An empty node whose preferred height is the gap, added to whatever spacing the list itself puts
// between its entries.
void AddGap(Node* content, float height) { WindowParts::Prefer(*Node::CreateRect("Gap", content), height); }

Label* AddText(Node* content, std::string_view text, TextRole role, Color ink, TextAnchor anchor = TextAnchor::UpperCenter) {
    Label* label = UiKit::MakeText(content, text, role, anchor, ink);
    label->SetWrap(true);
    return label;
}

// Sounds by others, with what was changed in them.
void AddAttributions(Node* content) {
    AddText(content, CreditsData::Load().edited, TextRole::Caption, UiKit::DimInk);
    for (const auto& sound : CreditsData::SoundAttributions()) AddText(content, CreditsData::AttributionLine(sound), TextRole::Caption, UiKit::BodyInk);
}

// The first part of a row is a marker, empty, or a text key. Only for "#thanks" is the second part
// a key to be translated; titles and plain lines show it as it stands. An unknown marker would end
// in the last branch and be looked up as a key.
void AddRow(Node* content, const CreditsData::Row& row) {
    if (row.first == "#gap") return AddGap(content, 27);
    if (row.first == "#sound_cc") return AddAttributions(content);
    if (row.first == "#title") {
        AddText(content, row.second, TextRole::Heading, UiKit::TitleInk);
        AddGap(content, 18);
    } else if (row.first == "#thanks") {
        AddText(content, Loc::T(row.second), TextRole::Body, UiKit::BodyInk);
    } else if (row.first.empty()) {
        AddText(content, row.second, TextRole::Caption, UiKit::BodyInk);
    } else {
        AddGap(content, 9);
        AddText(content, Loc::T(row.first), TextRole::Body, UiKit::DimInk);
    }
}

// Each licence is a block of paragraphs below its heading.
void AddLicenses(Node* content) {
    const auto pieces = CreditsData::MobileLicensePieces();
    if (!pieces.empty()) AddGap(content, 27);
    // Null means that the next paragraph has to open a new block. The pieces heading, paragraph,
    // paragraph, heading, paragraph thus give two blocks, with two paragraphs and with one.
    Node* block = nullptr;
    for (const auto& piece : pieces) {
        if (piece.header) {
            AddGap(content, 9);
            AddText(content, piece.text, TextRole::Body, UiKit::DimInk);
            block = nullptr;
            continue;
        }
        if (!block) block = &WindowParts::Column(content, "License", UiFonts::LineHeight(TextRole::Caption))->GetNode();
        AddText(block, piece.text, TextRole::Caption, UiKit::BodyInk, TextAnchor::UpperLeft);
    }
}

} // namespace

void SettingsWindow::OpenCredits() {
    // Built at the first opening, so a player who never looks at the credits does not pay for
    // their many labels.
    if (!creditsRoot) BuildCredits();
    // A reset that waits for its second press must not stay armed behind the credits.
    reset->Disarm();
    // The credits share their parent with the settings panel and have to be drawn after it.
    creditsRoot->MoveToFront();
    creditsRoot->SetActive(true);
    // Starts at the top again. The x is kept, because it holds the shift that makes room for the
    // scroll bar.
    creditsScroll->content->SetAnchoredPosition({creditsScroll->content->AnchoredPosition().x, 0});
    UiSfx::WindowOpen();
}

void SettingsWindow::CloseCredits() {
    // OnScreenChanged calls this too, also when the credits were never opened.
    if (creditsRoot) creditsRoot->SetActive(false);
}

void SettingsWindow::BuildCredits() {
    creditsRoot = Node::CreateRect("Credits", &GetNode());
    // Hidden while it is filled; OpenCredits shows it when all is in place.
    creditsRoot->SetActive(false);
    creditsRoot->Stretch();
    UiKit::MakeDim(creditsRoot, "Dim", 0.72f, [this] { CloseCredits(); });
    Node* frame = UiKit::MakePanel(creditsRoot, "Panel", Width, {24, 24, 18, 24}, 12);

    Node* view = Node::CreateRect("Body", frame);
    // On a window 1080 high the list gets 1080 - 48 - 114 = 918, snapped down so that the panel
    // does not outgrow the screen.
    WindowParts::Prefer(*view, UiMotion::SnapDown(GetNode().Size().y - Margin - Around));
    LinearLayout* list = WindowParts::Column(view, "Content", 6);
    Node& content = list->GetNode();
    content.SetAnchors({0, 1}, {1, 1});
    content.SetPivot({0.5f, 1});
    // Narrower by the gutter and moved left by half of it: with a gutter of 20 the width loses 20
    // and the centre moves by 10, so the left edge stays and the whole gutter is free on the
    // right.
    content.SetSizeDelta({-WindowParts::BarGutter, 0});
    content.SetAnchoredPosition({-WindowParts::BarGutter / 2, 0});
    // The height follows the texts. With the pivot at the top the list grows downwards, and the
    // scroll view learns from it how far it can go.
    content.Add<FitToContent>()->height = true;
    creditsScroll = WindowParts::Scroll(view, &content, true);
    for (const auto& row : CreditsData::Lines()) AddRow(&content, row);
    // The licences follow the credits in the same scrolled list, and on phones only.
    if (Platform::IsMobile()) AddLicenses(&content);

    Node* row = UiKit::MakeRow(frame, "CloseRow", 60, 9);
    WindowParts::Spacer(row);
    UiKit::MakeButton(row, Loc::T("settings.close"), [this] { CloseCredits(); }, UiKit::ButtonKind::Primary);
    WindowParts::Spacer(row);
}

} // namespace Marrowvane
