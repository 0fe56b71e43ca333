/*
 * Celebrates a merged piece with a star, a chord and a short label above it. Promoted sends each
 * merge through all three, and each has its own limit: few stars at once, a gap between chords, a
 * fixed set of tags that may not overlap. The tags are built once and reused; live marks those on
 * show. LateUpdate ages them in real time and places them anew each frame from their point in the
 * world, so they stay with it when the camera moves. ClearAll takes labels and stars away when the
 * run is reset.
 */
#include "effects/MergeFx.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/TextGraphic.h"
#include "engine/picture/Camera.h"
#include "audio/AudioPool.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiHush.h"
#include "kit/UiMotion.h"
#include "platform/Moment.h"
#include "platform/ProceduralClips.h"
#include "run/AscensionSystem.h"
#include "run/CutleryTable.h"
#include "run/PlayfieldBounds.h"
#include "text/Loc.h"

namespace Marrowvane {
namespace {

constexpr int CanvasOrder = 55, StarOrder = 860, MostStars = 2;
constexpr float TagSeconds = 1.05f, HalfFrom = 0.85f, LineLag = 0.05f, StarSeconds = 0.7f, ChordVolume = 0.34f;
constexpr double ChordGap = 0.1;
constexpr float Texel = UiMotion::Texel, AbovePiece = 3 * Texel, Edge = 2 * Texel, LineGap = Texel;

// By grade.
struct Grade {
    const char* key;
    Color32 ink, outline, glow;
    float pitch;
};
constexpr Color32 Dark{10, 8, 8, 242}, CaptionInk{216, 211, 228};
// Indexed by grade, from 1; the empty row only fills index 0. The pitches are steps of a scale, 0,
// 2, 4, 7, 9 and 12 semitones up: 1.4983 is 2 to the power of 7/12.
constexpr Grade Grades[] = {
    {},
    {"merge.grade.1", {211, 221, 230}, Dark, {211, 221, 230}, 1},
    {"merge.grade.2", {140, 196, 236}, Dark, {140, 196, 236}, 1.1225f},
    {"merge.grade.3", {198, 166, 220}, Dark, {198, 166, 220}, 1.2599f},
    {"merge.grade.4", {230, 199, 112}, Dark, {230, 199, 112}, 1.4983f},
    {"merge.grade.5", {25, 29, 58}, {230, 232, 255, 242}, {246, 239, 210}, 1.6818f},
    {"merge.grade.6", {237, 236, 232}, {11, 11, 13, 242}, {237, 236, 232}, 2},
};

} // namespace

void MergeFx::Created() {
    Instance = this;
    AscensionSystem::OnRunReset.Add(this, &MergeFx::ClearAll);
    stars = layers.Add(GetNode(), {"PromotionStars", StarOrder, 8}, FxArt::Gleam());
    // The stars run on game time and so slow down with it, unlike the labels, which count real
    // seconds.
    stars->realTime = false;
    chord = AudioPool::Sfx("merge_promote");
    if (!chord) {
        // If there is no recorded clip, a chime is made; madeChord keeps it for as long as chord
        // points to it.
        madeChord = ProceduralClips::Chime(1046.5f, 1568, 0.32f);
        chord = madeChord.Get();
    }
    BuildTags();
}

void MergeFx::BuildTags() {
    canvas = UiKit::MakeOverlayCanvas(Node::CreateRect("MergeLabels", &GetNode()), CanvasOrder, false);
    for (Tag& tag : tags) {
        tag.root = Node::CreateRect("Label", &canvas->GetNode());
        tag.root->SetAnchor({0, 0});
        // Anchored at the canvas's lower left corner and held by the middle of its lower edge:
        // PlaceOf and the rectangle in ShowTag count on both.
        tag.root->SetPivot({0.5f, 0});
        tag.name = MakeLine(*tag.root, "Name", TextRole::Small);
        tag.caption = MakeLine(*tag.root, "Merged", UiFonts::Fine());
        tag.root->SetActive(false);
    }
}

MergeFx::Line MergeFx::MakeLine(Node& parent, const char* name, TextRole role) {
    Label* text = UiKit::MakeLine(&parent, "", role, TextAnchor::LowerCenter, Color::White());
    text->GetNode().name = name;
    text->GetNode().SetAnchor({0.5f, 0});
    text->GetNode().SetPivot({0.5f, 0});
    PixelOutline* outline = UiFonts::Outline(text, Dark, role);
    outline->SetUseGraphicAlpha(false);
    return {text, outline};
}

void MergeFx::Promoted(CutleryInstance* piece, int grade) {
    if (!piece || !piece->def || grade < 1) return;
    // Grades above the top one are shown as the top one, which also keeps the index into Grades in
    // range.
    grade = std::min(grade, TopGrade);
    const Vec2 top = piece->TopPoint();
    const CutleryDef& def = *piece->def;
    OnPromoted(grade);
    EmitStar(top, grade);
    ShowTag(top, grade, def);
    PlayChord(grade);
}

void MergeFx::EmitStar(Vec2 top, int grade) {
    if (stars->Count() >= MostStars) return;
    constexpr float Size = 7 / FxArt::PixelsPerUnit;
    stars->Emit({.position = FxArt::OnTexel(top + Vec2{0, 2 / FxArt::PixelsPerUnit}), .life = StarSeconds, .size = {Size, Size}, .color = Grades[grade].glow});
}

void MergeFx::PlayChord(int grade) {
    // The gap counts from the last chord that was played, not from the last merge: of merges at 0,
    // 0.06 and 0.12 s the first and the third are heard.
    if (!AudioPool::Instance || AudioPool::AsmrQuiet() || Time::Real() - lastChord < ChordGap) return;
    lastChord = Time::Real();
    AudioPool::Instance->Play(chord, ChordVolume, AudioPool::Channel::Pickup, {.pitch = Grades[grade].pitch});
}

// --- The names ---

void MergeFx::ShowTag(Vec2 top, int grade, const CutleryDef& def) {
    const auto free = std::find_if(tags.begin(), tags.end(), [](const Tag& tag) { return !tag.live; });
    if (Moment::Covered() || free == tags.end()) return;
    PrewarmFonts();
    Tag& tag = *free;
    tag.caption.text->SetText(Loc::T("merge.label"));
    tag.name.text->SetText(Loc::F("merge.label.name", Loc::T(Grades[grade].key), def.Name()));
    tag.grade = grade;
    tag.world = top;
    // Text and colours are set before it is certain that the tag will show, because its size
    // depends on the text. If there is no room, it simply stays hidden and free.
    Paint(tag, false);

    const Vec2 size = Measure(tag), at = PlaceOf(tag, size, 0);
    tag.place = {at.x - size.x / 2, at.y, size.x, size.y};
    const Rect around = tag.place.Grown(Edge);
    // The new tag isn't live yet, so it can't collide with itself. Others are compared by the
    // place they had when they appeared, without their later lift.
    if (std::any_of(tags.begin(), tags.end(), [&](const Tag& other) { return other.live && around.Overlaps(other.place); })) return;
    tag.live = true;
    tag.born = Time::Real();
    tag.root->SetActive(true);
    StepTag(tag, 0);
}

// As wide as the wider line, as high as both and the gap. It also gives each line's node its size,
// which StepTag reads afterwards.
Vec2 MergeFx::Measure(const Tag& tag) {
    Vec2 size;
    for (Label* text : {tag.caption.text.Get(), tag.name.text.Get()}) {
        const Vec2 own{text->PreferredWidth(), text->PreferredHeight(0)};
        text->GetNode().SetSizeDelta(own);
        size = {std::max(size.x, own.x), size.y + own.y};
    }
    return size + Vec2{0, LineGap};
}

// Above the piece, and between the panels beside the field.
Vec2 MergeFx::PlaceOf(const Tag& tag, Vec2 size, float lift) const {
    const float unit = canvas->ScaleFactor();
    const Camera* camera = Camera::Main();
    // Screen pixels are divided by the canvas scale, as everything else here is in canvas units.
    const Vec2 at = (camera ? camera->WorldToScreen(tag.world) : Vec2{}) / unit, room = canvas->GetNode().Size();
    const Rect& field = PlayfieldBounds::VisibleFieldFrac;
    const float aside = UiMotion::SnapUp(size.x / 2) + Edge;
    const float least = UiMotion::Snap(field.Left() * room.x) + aside, most = UiMotion::Snap(field.Right() * room.x) - aside;
    // The inner max keeps the range valid when the label is wider than the field: with a field
    // from 100 to 300 and a label 240 wide, the limits would be 220 and 180 before Edge, so it
    // stays at 220. Upwards it stops below the upper edge, its own height included.
    return {Clamp(UiMotion::Snap(at.x), least, std::max(least, most)), std::min(UiMotion::Snap(at.y) + AbovePiece + lift, room.y - size.y - 2 * Edge)};
}

void MergeFx::StepTag(Tag& tag, float age) {
    const bool still = UiMotion::Reduced();
    const float lift = still || age < 0.4f ? 0 : age < 0.65f ? Texel : 2 * Texel;
    tag.root->SetAnchoredPosition(PlaceOf(tag, Measure(tag), lift));

    // Each line hops in from below.
    const auto hop = [&](float since) { return still || since >= 0.1f ? 0 : since < 0.05f ? -2 * Texel : Texel; };
    const float below = tag.name.text->GetNode().Size().y + LineGap;
    tag.name.text->GetNode().SetAnchoredPosition({0, hop(age - LineLag)});
    tag.caption.text->GetNode().SetAnchoredPosition({0, below + hop(age)});
    // Before its turn the name would stand still below its place, so it is hidden until then.
    tag.name.text->SetRenderAlpha(age >= LineLag ? 1 : 0);
    // Repaints only when the state changes: once at HalfFrom, for the last 0.2 s.
    if (tag.half != (age >= HalfFrom)) Paint(tag, !tag.half);
}

// Half of its texels go: letters that are half transparent show their dark outline.
void MergeFx::Paint(Tag& tag, bool half) {
    const Grade& grade = Grades[tag.grade];
    tag.half = half;
    // Made at the first fading label and shared by all tags.
    if (half && !halfGone) halfGone = DitherDissolve::HalfGone("MergeLabel");
    // The top two grades colour the caption too; below them it has the same pale ink for all.
    tag.caption.text->SetColor(tag.grade < 5 ? CaptionInk : grade.ink);
    tag.name.text->SetColor(grade.ink);
    for (const Line* line : {&tag.caption, &tag.name}) {
        line->outline->SetColor(grade.outline);
        line->text->SetMaterial(half ? halfGone.Get() : nullptr);
    }
}

void MergeFx::LateUpdate() {
    for (Tag& tag : tags) {
        if (!tag.live) continue;
        const float age = float(Time::Real() - tag.born);
        // A label hidden by a window doesn't come back, even if its time wasn't up.
        if (age >= TagSeconds || Moment::Covered()) Hide(tag);
        else StepTag(tag, age);
    }
}

void MergeFx::Hide(Tag& tag) {
    tag.live = false;
    tag.root->SetActive(false);
}

void MergeFx::ClearAll() {
    for (Tag& tag : tags) Hide(tag);
    layers.Clear();
}

int MergeFx::LabelCount() const {
    return int(std::count_if(tags.begin(), tags.end(), [](const Tag& tag) { return tag.live; }));
}

void MergeFx::PrewarmFonts() {
    // Runs once, at the first label, and needs the canvas from BuildTags for its scale. Without a
    // cutlery table only the caption and the grades are prepared.
    if (std::exchange(prewarmed, true)) return;
    std::vector<std::string> texts{Loc::T("merge.label")};
    for (int grade = 1; grade <= TopGrade; ++grade) texts.push_back(Loc::T(Grades[grade].key));
    if (const CutleryTable* table = CutlerySpawner::Instance ? CutlerySpawner::Instance->Table() : nullptr)
        for (const CutleryDef& def : table->tiers) texts.push_back(def.Name());
    const TextRole roles[] = {TextRole::Caption, TextRole::Small};
    UiFonts::Prewarm(texts, canvas->ScaleFactor(), roles);
}

} // namespace Marrowvane
