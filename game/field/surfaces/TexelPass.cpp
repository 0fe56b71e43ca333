/*
 * Draws the fruit's layers into a picture with one pixel to a texel and sets up the view material
 * that shows it. Render checks whether the layers suit a shared grid of texels, picks the range to
 * cover, and has it drawn whole or in sheets. Both ways end in Refresh, which skips a picture
 * whose look hasn't changed, draws it anew, or mixes a little of the newest one into it while the
 * picture drifts. What was drawn, when and for which frame is remembered for each sheet. When
 * Render returns false the caller has to draw the fruit directly.
 */
#include "surfaces/TexelPass.h"

#include "engine/core/Assets.h"
#include "engine/core/Mix.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Mesh.h"
#include "effects/LevelBurstFx.h"
#include "kit/SurfaceShader.h"
#include "platform/DevArgs.h"
#include "platform/GameSettings.h"
#include "platform/MobilePerf.h"
#include "platform/Platform.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/SurfaceStyle.h"

#include <bit>

namespace Marrowvane {

using namespace SurfaceShader;

namespace {

constexpr int SizeStep = 64;       // targets grow in steps
constexpr int Margin = 18;         // texels around a new frame
// Has to stay well above twice Margin: a new frame is already 36 texels larger than the calm view,
// and beyond this limit it would be replaced each time.
constexpr int MostTooLarge = 72;   // texels by which a frame may be larger than needed
constexpr int MostTexels = 8192;

// 65 becomes 128, while 128 stays 128, so a view that grows by a few texels seldom needs a new
// target.
int RoundedUp(int size) { return (size + SizeStep - 1) / SizeStep * SizeStep; }
float SqrDistance(Vec4 a, Vec4 b) {
    const float x = a.x - b.x, y = a.y - b.y, z = a.z - b.z, w = a.w - b.w;
    return x * x + y * y + z * z + w * w;
}
bool SamePlace(Vec4 a, Vec4 b) { return SqrDistance(a, b) < 1e-10f; }

// Then the shader's shorter program will do.
bool NothingSpecial(const TexelPass::Layers& layers) {
    static const ShaderId riftZone("_RiftZoneP");
    return !layers.under && !layers.rippling && layers.top->GetVector(Wipe).z <= 0 && layers.top->GetVector(KillPinch).z == 0
        && GlobalShaderValues().GetVector(riftZone).w == 0;
}

} // namespace

// What would look the same isn't drawn again: while the game's clock stands, the fruit rests.
std::uint64_t TexelPass::LookOf(const Layers& layers, const Range& range) {
    Mix mix;
    mix.Add(Picture::StateOf(*layers.top));
    if (layers.under) mix.Add(Picture::StateOf(*layers.under));
    mix.AddFields(layers.place);
    // The same fruit in another range makes another picture, so the range counts as part of the
    // look.
    mix.AddFields(range);
    // The rift zone is a global that neither material holds. Without this, its coming or going
    // could leave an old picture in place.
    mix.Add(NothingSpecial(layers));
    return mix.Sum();
}

// Turns world places into columns and rows, counted from the corner of the tiles. At 64 texels a
// unit, with that corner at 0, a view from -2 to 2 covers the columns -128 to 128; one more on
// each side makes it -129 to 129.
struct TexelPass::Grid {
    Vec4 tileWorld;
    float texels;  // to a unit
    Range Seen(Vec2 centre, Vec2 half) const {
        const auto column = [&](float x) { return texels * (x - tileWorld.x); };
        const auto row = [&](float y) { return texels * (y - tileWorld.y); };
        return {FloorToInt(column(centre.x - half.x)) - 1, CeilToInt(column(centre.x + half.x)) + 1, FloorToInt(row(centre.y - half.y)) - 1,
                CeilToInt(row(centre.y + half.y)) + 1};
    }
};

// When this fails, view stays empty and Render returns false at its first test.
bool TexelPass::Init() {
    static const char* const path = "Materials/SurfaceTexelView";
    const auto* source = Assets::Load<Material>(path);
    if (!source) {
        Log::Warning("[SurfaceRenderer] Resources/Materials/SurfaceTexelView.mat이 없다 — 텍셀 패스 없이 화면 해상도로 그린다.");
        return false;
    }
    view = source->Copy();
    view->name = "SurfaceTexelView (Instance)";
    return true;
}

bool TexelPass::Eligible(const Layers& layers) {
    const Texture* rind = layers.top ? layers.top->GetTexture(RindTex) : nullptr;
    if (!rind) return false;
    // On phones, and while the picture drifts, such bends are accepted at the coarseness of a
    // texel.
    if (!Platform::IsMobile() && layers.drift <= 0) {
        // What bends by less than a texel.
        const auto style = SurfaceStyle(RoundToInt(layers.top->GetFloat(Style)));
        if (layers.top->GetVector(KillPinch).z != 0 || style == SurfaceStyle::Knit || (style == SurfaceStyle::Jelly && layers.rippling)) return false;
    }
    if (!layers.under) return true;
    const Texture* below = layers.under->GetTexture(RindTex);
    // Both layers are drawn through one grid, so their texels have to be of the same size and lie
    // in the same places.
    return below && below->Width() == rind->Width() && SamePlace(layers.under->GetVector(TileWorld), layers.top->GetVector(TileWorld));
}

bool TexelPass::Render(const Camera& camera, const Layers& layers) {
    if (Unavailable || !view || !Eligible(layers)) {
        // A look of 0 stands for no picture. The next drawing then starts afresh and isn't mixed
        // with one from before the break.
        drawnAs = {};
        return false;
    }
    const Vec4 tileWorld = layers.top->GetVector(TileWorld);
    const int width = layers.top->GetTexture(RindTex)->Width();
    const Grid grid{tileWorld, tileWorld.z * float(width)};
    if (grid.texels <= 0) return false;
    // The view material keeps what the last drawing gave it.
    if (Picture::Available() && !Picture::DrawsThisFrame()) return true;  // nobody looks

    const int sheets = Platform::IsMobile() ? MobilePerf::FloorSheets() : 0;
    const Range range = DrawnRange(camera, grid, sheets);
    if (range.Width() < 1 || range.Width() > MostTexels || range.Height() < 1 || range.Height() > MostTexels) return false;
    int firstRow = range.bottom, rows = range.Height();
    if (sheets == 0) {
        if (!DrawWhole(layers, grid, range)) return false;
    } else {
        // The first row is moved down to a multiple of the sheet count, so a row of the world
        // stays in the same sheet when the frame moves. With 4 sheets and a range from 10 to 31,
        // firstRow is 8 and each sheet gets (31 - 8 + 3) / 4 = 6 rows, which together reach up to
        // 32.
        firstRow = range.bottom - Mod(range.bottom, sheets);
        rows = (range.top - firstRow + sheets - 1) / sheets;
        if (!DrawSheets(layers, grid, range, sheets, firstRow, rows)) return false;
    }

    static const ShaderId mainTex("_MainTex"), sheetsTex("_TexelSheetsTex"), texelRect("_TexelRect"), texN("_TexN"),
        texelSheets("_TexelSheets"), sheetShift("_TexelSheetShift");
    if (sheets == 0) view->SetTexture(mainTex, target);
    else view->SetTexture(sheetsTex, sheetTarget);
    view->SetVector(TileWorld, tileWorld);
    view->SetVector(texelRect, {float(range.left), float(firstRow), float(range.Width()), float(rows)});
    view->SetFloat(texN, float(width));
    view->SetFloat(texelSheets, float(sheets));
    // The exponent of a power of two: 8 sheets give 3, 4 give 2. It matches the sheet count just
    // for powers of two. The floor of 1 turns the 0 of a whole picture into a shift of 0; without
    // it the count of zero bits would be 32.
    view->SetFloat(sheetShift, float(std::countr_zero(unsigned(std::max(sheets, 1)))));
    // The next drawing reads from this where the old picture lay, in case the frame has moved by
    // then.
    seen = {range.left, firstRow, range.Width(), rows, sheets, frameId};
    return true;
}

// Gives the range to draw. A whole picture follows the view exactly, unless flashes are reduced;
// otherwise a larger frame is kept for as long as the view stays inside it.
TexelPass::Range TexelPass::DrawnRange(const Camera& camera, const Grid& grid, int sheets) {
    const Vec2 half{camera.halfHeight * camera.Aspect(), camera.halfHeight}, at = camera.GetNode().Position().XY();
    Range visible = grid.Seen(at, half);
    if (sheets == 0 && !GameSettings::ReduceFlashing()) return visible;

    // The frame is placed as if nothing shook.
    const Vec2 calm = at - (LevelBurstFx::Instance ? LevelBurstFx::Instance->ShakeOffset() : Vec2{});
    // The new frame is laid around the calm view, but the test below asks for the shaken one, so
    // the margin is what absorbs the shake.
    Range wanted = grid.Seen(calm, half);
    float from = 0, to = 1;
    const bool cropped = sheets > 0 && FloorCrop() && !camera.target && PlayfieldBounds::FloorCropSpan(from, to);
    if (cropped) {
        const auto crop = [&](Range& range, float centre) {
            const float left = centre - half.x - grid.tileWorld.x;
            // The span comes as shares of the view's width: with a half width of 3 units, a start
            // at 0.25 cuts 1.5 units off the left. One texel is left over at the edge.
            range.left = std::max(range.left, FloorToInt(grid.texels * (left + 2 * half.x * from)) - 1);
            range.right = std::min(range.right, CeilToInt(grid.texels * (left + 2 * half.x * to)) + 1);
        };
        crop(visible, at.x);
        crop(wanted, calm.x);
    }
    const bool fits = SamePlace(frame.tileWorld, grid.tileWorld) && frame.cropped == cropped && frame.sheets == sheets && frame.range.Contains(visible) &&
                      frame.range.Width() <= visible.Width() + MostTooLarge && frame.range.Height() <= visible.Height() + MostTooLarge;
    if (!fits) {
        frame = {{wanted.left - Margin, wanted.right + Margin, wanted.bottom - Margin, wanted.top + Margin}, grid.tileWorld, cropped, sheets};
        // The new number makes each sheet stale and lets MovesWhileDrifting see that the picture
        // has to be carried over.
        ++frameId;
    }
    return frame.range;
}

// --- Drawing ---

bool TexelPass::DrawWhole(const Layers& layers, const Grid& grid, const Range& range) {
    // Decided before EnsureTarget, which may forget the looks that the answer rests on.
    carriesOver = MovesWhileDrifting(layers);
    // The picture just seen becomes the former one, and its place is taken by an older one that
    // may be empty or too small. That is why EnsureTarget comes after the swap.
    if (carriesOver) std::swap(target, former);
    if (!EnsureTarget(range.Width(), range.Height())) return false;
    Refresh(*target, 0, layers, grid, range, {range.bottom, range.Height(), 1}, LookOf(layers, range));
    // Set after Refresh, which compares the old number with frameId to learn whether the picture
    // covers the same range.
    drawnFor[0] = frameId;
    return true;
}

bool TexelPass::DrawSheets(const Layers& layers, const Grid& grid, const Range& range, int sheets, int firstRow, int rows) {
    carriesOver = MovesWhileDrifting(layers);
    if (carriesOver) std::swap(sheetTarget, former);
    if (!EnsureSheets(range.Width(), rows, sheets)) return false;
    // A wipe changes the picture all the time, so more sheets may take their turn in each frame
    // while it runs.
    const int each = layers.under ? std::clamp(MobilePerf::FloorWipeSheets(), 1, sheets) : 1;
    const std::int64_t now = Time::Frame();
    const auto due = [&](int sheet) {
        // With 4 sheets, 2 at a time, frame 3 draws the sheets 2 and 3 and frame 4 the sheets 0
        // and 1. The remainder of a negative number is negative in C++, so it is lifted back into
        // the range below.
        const std::int64_t turn = (sheet - now * each) % sheets;
        return (turn < 0 ? turn + sheets : turn) < each;
    };
    const auto fresh = [&](int sheet) { return drawnFor[std::size_t(sheet)] == frameId && drawnAt[std::size_t(sheet)] >= now - sheets; };
    bool all = false;
    // One stale sheet that isn't due has all of them drawn at once. Otherwise its old rows would
    // stand between new ones until its turn came.
    for (int sheet = 0; sheet < sheets; ++sheet) all |= !fresh(sheet) && !due(sheet);
    const std::uint64_t look = LookOf(layers, range);
    for (int sheet = 0; sheet < sheets; ++sheet) {
        if (!all && !due(sheet)) continue;
        // Sheet s holds the rows firstRow + s, then every so many rows further up.
        Refresh(*sheetTarget, sheet, layers, grid, range, {firstRow + sheet, rows, sheets}, look);
        drawnAt[std::size_t(sheet)] = now;
        drawnFor[std::size_t(sheet)] = frameId;
    }
    return true;
}

// Brings one picture or sheet up to date. The caller must have made sure of its size, and sets
// drawnFor afterwards.
void TexelPass::Refresh(Texture& picture, int slice, const Layers& layers, const Grid& grid, const Range& range, Rows rows, std::uint64_t look) {
    constexpr std::uint64_t Between = 1;  // two looks
    const auto sheet = std::size_t(slice);
    // Real time since this sheet's own last refresh, as sheets take turns and may wait several
    // frames.
    const double now = Time::Real(), since = now - std::exchange(drawnWhen[sheet], now);
    // Mixing needs an earlier picture of the same range, or one carried over; without either, the
    // sheet is drawn outright.
    const bool drifts = carriesOver || (layers.drift > 0 && drawnAs[sheet] != 0 && drawnFor[sheet] == frameId);
    if (carriesOver) {
        // Taking the slice off gives the sheets' common first row. Both first rows are multiples
        // of the step, so the division is exact: from 16 to 8 with 4 sheets is -2 rows within a
        // sheet.
        const int down = (rows.first - slice - seen.firstRow) / rows.step;
        // After the swap this picture still holds an older frame, which must not show beside the
        // part that is copied in.
        DirectDrawing(picture, slice).Clear(Color::Black());
        Blend(picture, slice, *former, {float(seen.width), float(seen.rows), float(range.left - seen.left), float(down)}, 1);
    }
    if (drifts) {
        // What is seen goes a little way towards what is there now. The faster that changes, the less of it shows.
        const int width = range.Width(), height = rows.count;
        // One picture serves all sheets in turn, since each is mixed in before the next is drawn.
        if (!newest || newest->Width() < width || newest->Height() < height) {
            newest = Texture::CreateTarget(RoundedUp(width), RoundedUp(height), picture.Format());
            if (newest) newest->name = "SurfaceTexelRT Newest";
        }
        if (newest) {
            DrawRows(*newest, 0, layers, grid, range, rows);
            // After 0.1 seconds with a drift of 0.4 the share is 1 - exp(-0.25), about 0.22. Two
            // steps of 0.05 come to the same, so the frame rate doesn't change the pace. The drift
            // is above 0 here, as both ways into this branch ask for it.
            Blend(picture, slice, *newest, {float(width), float(height), 0, 0}, 1 - float(std::exp(-since / double(layers.drift))));
        }
    } else if (drawnAs[sheet] != look) {
        DrawRows(picture, slice, layers, grid, range, rows);
    }
    // Between isn't 0, so the drift can go on next time, and it differs from a real look, so the
    // first refresh after the drift draws the fruit outright.
    drawnAs[sheet] = drifts ? Between : look;
}

void TexelPass::Blend(Texture& picture, int slice, Texture& from, Vec4 part, float share) {
    static const ShaderId mainTex("_MainTex"), sheetsTex("_SheetsTex"), sheets("_Sheets"), sheet("_Sheet"), place("_From"), shareOf("_Share");
    if (!mixing) {
        mixing = Assets::Load<Material>("Materials/SurfaceDrift")->Copy();
        page = Mesh::Create();
        page->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255, 255});
        page->Changed();
    }
    // Sheets and single pictures are bound to different textures of the material, and the number
    // beside them tells it which one to read. The slice matters for an array alone.
    const bool array = from.Slices() > 1;
    mixing->SetTexture(array ? sheetsTex : mainTex, &from);
    mixing->SetFloat(sheets, array ? 1 : 0);
    mixing->SetFloat(sheet, float(slice));
    mixing->SetVector(place, part);
    mixing->SetFloat(shareOf, share);
    DirectDrawing drawing(picture, slice);
    drawing.Draw(*page, *mixing);
}

// Each pixel covers one texel, in every so many rows.
void TexelPass::DrawRows(Texture& picture, int slice, const Layers& layers, const Grid& grid, const Range& columns, Rows rows) {
    // Puts the middle of each pixel on the middle of its row. With a step of 4 and a first row of
    // 8, the bottom lies at 6.5; the lowest pixel spans 6.5 to 10.5, and its middle is 8.5, the
    // middle of row 8.
    const float bottom = grid.tileWorld.y + (float(rows.first) + 0.5f - 0.5f * float(rows.step)) / grid.texels;
    DirectDrawing drawing(picture, slice);
    drawing.Clear(Color::Clear());
    // Targets are rounded up and may be larger than the range, so just their lower left part is
    // drawn to.
    drawing.Viewport(0, 0, columns.Width(), rows.count);
    drawing.Projection({grid.tileWorld.x + float(columns.left) / grid.texels, bottom, float(columns.Width()) / grid.texels, float(rows.count * rows.step) / grid.texels});
    // The under layer goes first, so that the top one is drawn over it.
    if (layers.under) drawing.Draw(*layers.quad, *layers.under, 0, layers.place);
    drawing.Draw(*layers.quad, *layers.top, NothingSpecial(layers) ? StillPass : 0, layers.place);
}

// --- Targets: they only grow ---

TextureFormat TexelPass::Format() {
    const bool floats = !Platform::IsMobile() && Texture::Supports(TextureFormat::RgbaFloat, true);
    return floats ? TextureFormat::RgbaFloat : TextureFormat::RgbaHalf;
}

bool TexelPass::EnsureTarget(int width, int height) {
    if (target && target->Width() >= width && target->Height() >= height) return true;
    // Neither side gets smaller than before, so views that are wide and tall by turns don't make a
    // new target each time. The old size has to be read before the target is let go.
    const int newWidth = RoundedUp(std::max(width, TargetWidth())), newHeight = RoundedUp(std::max(height, TargetHeight()));
    target.Reset();
    // The new target holds no fruit yet, and a look that seemed unchanged would leave it that way.
    drawnAs = {};
    for (TextureFormat format : {Format(), TextureFormat::RgbaHalf}) {
        target = Texture::CreateTarget(newWidth, newHeight, format);
        if (!target) continue;
        target->name = "SurfaceTexelRT";
        return true;
    }
    Unavailable = true;
    Log::Warning("[SurfaceRenderer] 텍셀 RT(ARGBFloat · ARGBHalf)를 만들 수 없다 — 이 세션은 텍셀 패스 없이 화면 해상도로 그린다(래치).");
    return false;
}

bool TexelPass::EnsureSheets(int width, int rows, int sheets) {
    // The number of slices has to match exactly, while width and rows may be larger than asked.
    if (sheetTarget && sheetTarget->Slices() == sheets && sheetTarget->Width() >= width && sheetTarget->Height() >= rows) return true;
    const int newWidth = RoundedUp(std::max(width, sheetTarget ? sheetTarget->Width() : 0));
    sheetTarget = Texture::CreateTarget(newWidth, RoundedUp(rows), TextureFormat::RgbaHalf, Filter::Point, sheets);
    if (sheetTarget) {
        sheetTarget->name = "SurfaceTexelRT Sheets";
        drawnAs = {};
        // No sheet counts as fresh after this, so DrawSheets fills the whole array in the same
        // frame.
        ++frameId;
        return true;
    }
    Unavailable = true;
    Log::Warning("[SurfaceRenderer] 텍셀 RT 배열을 만들 수 없다 — 이 세션은 텍셀 패스 없이 화면 해상도로 그린다(래치).");
    return false;
}

int TexelPass::TargetWidth() const { return target ? target->Width() : 0; }
int TexelPass::TargetHeight() const { return target ? target->Height() : 0; }

bool TexelPass::FloorCrop() {
    // Asked once and kept until ResetStatics. Any value but 0 leaves the crop on.
    if (floorCrop < 0) floorCrop = DevArgs::ValueAfter("-perffloorcrop") != "0";
    return floorCrop > 0;
}

void TexelPass::ResetStatics() {
    Unavailable = false;
    floorCrop = -1;
}

} // namespace Marrowvane
