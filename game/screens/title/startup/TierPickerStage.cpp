/*
 * Shows one large and six small pictures of fruit, each made of a quad in the world, a camera with
 * its own render target, and an image on the canvas. Build makes the nodes, Layout gives each view
 * its target and its place in the world, Refresh passes the look and that place to the materials,
 * and SpawnPieces needs the places to scatter forks in. Step then runs once a frame: it follows
 * the hops and ends by choosing which cameras paint. The images stay hidden until the whole set
 * has been painted. Release hands back the shared renderer and mask settings that Refresh took
 * over.
 */
#include "title/startup/TierPickerStage.h"

#include "engine/canvas/Graphic.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Renderer.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "kit/SurfaceShader.h"
#include "kit/UiKit.h"
#include "platform/Moment.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/ErosionMask.h"
#include "surfaces/SurfaceRenderer.h"

namespace Marrowvane {
namespace {

struct Wish { std::string_view surface, fruit; };
constexpr Wish Wishes[] = {
    {"glass", "strawberry"}, {"tanghulu", "grape"}, {"gilded", "orange"}, {"crystal", "pineapple"}, {"cosmic", "dragonfruit"}, {"nacre", "watermelon"},
};

constexpr int SortingOrder = -995;  // over the real fruit, under all that stands on it
constexpr float LargeShare = 0.58f, GapShare = 0.006f, TileGapShare = 0.004f;  // of the screen
constexpr float WorldGap = 0.2f;
constexpr int LargePieces = 3;

// The fruit's grid of texels in the world.
struct Grid {
    Vec2 origin;
    float texels;
    static Grid Now() {
        const Vec4 grid = GlobalShaderValues().GetVector(SurfaceShader::FruitTexel);
        // Texels per world unit come from the shader value; where that is not above zero, 36 keeps
        // Snap from dividing by zero.
        return {{grid.x, grid.y}, grid.z > 0 ? grid.z : 36};
    }
    // With the origin at 0 and 36 texels, 1.01 becomes 36.36 texels, rounds to 36 and comes back
    // as 1.
    Vec2 Snap(Vec2 at) const { return {origin.x + Round((at.x - origin.x) * texels) / texels, origin.y + Round((at.y - origin.y) * texels) / texels}; }
};

// How far a rectangle sticks out, on all sides together.
float Overflow(const Rect& rect, const Rect& inside) {
    // Each side counts only when it sticks out, so room to spare on one side never makes up for
    // overhang on another.
    return std::max(0.f, inside.Left() - rect.Left()) + std::max(0.f, rect.Right() - inside.Right()) + std::max(0.f, inside.Bottom() - rect.Bottom())
         + std::max(0.f, rect.Top() - inside.Top());
}

} // namespace

// --- What they show ---

std::array<TierPickerStage::Pair, TierPickerStage::Tiles> TierPickerStage::ChoosePairs(const LevelTable& levels) {
    // Compares the definitions by address, not by id.
    const auto same = [](const Pair& a, const Pair& b) { return a.fruit == b.fruit && a.surface == b.surface; };
    const auto holds = [&](const auto& pairs, const Pair& pair) { return std::ranges::any_of(pairs, [&](const Pair& each) { return same(each, pair); }); };
    const auto holdsSurface = [](const auto& pairs, const Pair& pair) {
        return std::ranges::any_of(pairs, [&](const Pair& each) { return each.surface == pair.surface; });
    };

    // All pairs of the road, those with a new surface first.
    std::vector<Pair> candidates;
    // The first pass takes a pair only if its surface is new, the second adds the rest. Levels A
    // on x, B on x and C on y give the order A-x, C-y, B-x.
    for (bool newSurface : {true, false})
        for (const LevelDef& level : levels.levels) {
            const Pair pair{level.fruit, level.surface};
            if (pair.fruit && pair.surface && !holds(candidates, pair) && !(newSurface && holdsSurface(candidates, pair))) candidates.push_back(pair);
        }
    // Finds a definition by id through the levels that use it. Fruit and surface are looked up
    // apart, so a wished pair need not occur together in one level.
    const auto met = [&](auto member, std::string_view id) {
        const auto found = std::ranges::find_if(levels.levels, [&](const LevelDef& level) { return level.*member && (level.*member)->id == id; });
        return found == levels.levels.end() ? nullptr : (*found).*member;
    };

    std::array<Pair, Tiles> chosen;
    // A wish counts only when both halves are found. Otherwise both pointers stay null, which is
    // why testing the fruit alone is enough later on.
    for (std::size_t i = 0; i < Tiles; ++i)
        if (const Pair wish{met(&LevelDef::fruit, Wishes[i].fruit), met(&LevelDef::surface, Wishes[i].surface)}; wish.fruit && wish.surface) chosen[i] = wish;
    for (Pair& pair : chosen) {
        if (pair.fruit) continue;
        // An empty place first gets a pair whose surface is not shown yet, then any pair not shown
        // yet. With too few pairs it stays empty, and Build logs that.
        auto found = std::ranges::find_if(candidates, [&](const Pair& each) { return !holds(chosen, each) && !holdsSurface(chosen, each); });
        if (found == candidates.end()) found = std::ranges::find_if(candidates, [&](const Pair& each) { return !holds(chosen, each); });
        if (found != candidates.end()) pair = *found;
    }
    return chosen;
}

// --- Building ---

TierPickerStage::TierPickerStage() = default;
TierPickerStage::~TierPickerStage() = default;

// The level table, the surface renderer and the main camera must exist by now, for they are
// dereferenced here.
void TierPickerStage::Build(Node& canvas) {
    stage = Node::Create("SurfaceTierPickerStage");
    // One unit square serves all quads. Its corner is at the origin, so Show can place it by a
    // rectangle's lower left corner and scale it by the rectangle's size.
    square = Mesh::Create();
    square->AddQuad({0, 0, 1, 1}, {0, 0, 1, 1}, {255, 255, 255});
    square->bounds = {0, 0, 1, 1};  // so that no other camera draws it
    square->Changed();

    const std::array<Pair, Tiles> pairs = ChoosePairs(*LevelController::Instance->Table());
    const Pair* shown = nullptr;  // in the large one: the first that something covers
    for (std::size_t i = 0; i < Tiles; ++i) {
        if (!pairs[i].fruit) Log::Warning("[SurfaceTierPicker] 미리보기 칸 {}/{}를 레벨 표에서 못 찾았다 — 빈 칸으로 둔다.", Wishes[i].surface, Wishes[i].fruit);
        else if (!shown || (shown->surface->style == SurfaceStyle::Raw && pairs[i].surface->style != SurfaceStyle::Raw)) shown = &pairs[i];
        // An empty pair gets a view too, with a camera and an image but no material or quad; the
        // other methods test for those.
        tiles[i] = MakeView(canvas, std::string(Wishes[i].surface), pairs[i]);
    }
    large = MakeView(canvas, "Demo", shown ? *shown : Pair{});
}

TierPickerStage::View TierPickerStage::MakeView(Node& canvas, const std::string& name, Pair pair) {
    View view;
    view.pair = pair;
    const Material* look = SurfaceRenderer::Instance->SourceMaterial();
    if (look && pair.fruit) {
        // Each view needs its own copy, because Configure writes the view's fruit, surface and
        // world rectangle into it.
        view.material = look->Copy();
        view.material->name = "TierPicker_" + name;
        auto* renderer = Node::Create("Quad_" + name, stage)->Add<MeshRenderer>();
        renderer->mesh = square.Get();
        renderer->SetMaterial(view.material);
        renderer->SetOrder(SortingOrder);
        view.quad = &renderer->GetNode();
    }
    const Camera& main = *Camera::Main();
    view.camera = Node::Create("Cam_" + name, stage)->Add<Camera>();
    view.camera->background = main.background;
    view.camera->layers = main.layers;
    view.camera->order = main.order - 2;
    // Has no target until Show gives it one, so Layout must come before the first Step; from then
    // on TakeTurns alone switches it.
    view.camera->SetEnabled(false);
    view.image = Node::CreateRect("Tile_" + name, &canvas)->Add<RawImage>();
    view.image->takesPointers = false;
    // TakeTurns shows the images once there is something on all of them.
    view.image->SetEnabled(false);
    return view;
}

// --- Places ---

TierPickerStage::Places TierPickerStage::Arrange(const std::array<Vec2, Tiles>& sizes, Rect around, Rect inside) {
    // Works out both arrangements in one go. The first three tiles make the upper row or the left
    // column, the last three the lower row or the right column.
    constexpr std::size_t Half = Tiles / 2;
    Places rows, columns;
    for (std::size_t first : {std::size_t(0), Half}) {
        // Starts with the two gaps between three tiles. Three widths of 2 make 6.4, so the tiles
        // begin at 3.2 and 1.0 left of the centre and 1.2 right of it.
        Vec2 sum{2 * WorldGap, 2 * WorldGap}, largest;
        for (std::size_t i = first; i < first + Half; ++i) {
            sum += sizes[i];
            largest = {std::max(largest.x, sizes[i].x), std::max(largest.y, sizes[i].y)};
        }
        const Vec2 centre = around.Centre();
        float x = centre.x - sum.x / 2, top = centre.y + sum.y / 2;
        for (std::size_t i = first; i < first + Half; ++i) {
            const Vec2 size = sizes[i];
            // Rectangles start at their lower left corner, so the lower row goes down by its
            // tallest tile, lest that one reach into the large picture. The left column does the
            // same with the widest.
            rows[i] = {x, first ? around.Bottom() - WorldGap - largest.y : around.Top() + WorldGap, size.x, size.y};
            columns[i] = {first ? around.Right() + WorldGap : around.Left() - WorldGap - largest.x, top - size.y, size.x, size.y};
            x += size.x + WorldGap;
            top -= size.y + WorldGap;
        }
    }
    const auto out = [&](const Places& places) {
        float sum = 0;
        for (const Rect& rect : places) sum += Overflow(rect, inside);
        return sum;
    };
    // Rows win a tie.
    return out(rows) <= out(columns) ? rows : columns;
}

void TierPickerStage::Layout(int width, int height, int preview, float scale) {
    const Grid grid = Grid::Now();
    // A height of 1080 over a half height of 5 gives 108 pixels a unit. World sizes are derived
    // from it, so fruit looks as large here as through the main camera.
    const float perUnit = float(height) / (2 * Camera::Main()->halfHeight);  // screen pixels
    const auto place = [&](View& view, int x, int top, Vec2 pixels, Rect world) {
        Show(view, pixels, world);
        UiKit::Hang(view.image->GetNode(), {0, 1}, Vec2{float(x), -float(top)} / scale, pixels / scale);
    };

    // The large one lies over the middle of the field.
    const int largeWidth = RoundToInt(LargeShare * float(width));
    const Vec2 pixels{float(largeWidth), float(std::max(preview, 1))}, size = pixels / perUnit;
    // Only the corner is moved to the texel grid; the size stays what the pixels ask for.
    const Vec2 corner = grid.Snap(PlayfieldBounds::PlayfieldRect.Centre() - size / 2);
    place(large, 0, 0, pixels, {corner.x, corner.y, size.x, size.y});

    // Two columns of three beside it.
    const auto gap = [](float share, int of) { return std::max(1, RoundToInt(share * float(of))); };
    // At a width of 1920 the large picture takes 1114 and the gap 12, so the tiles start at 1126
    // in columns of 397.
    const int left = largeWidth + gap(GapShare, width), column = (width - left) / 2, row = preview / 3;
    const int gapX = gap(TileGapShare, width), gapY = gap(TileGapShare, height);
    std::array<Vec2, Tiles> tilePixels, sizes;
    for (int i = 0; i < Tiles; ++i) {
        // The last column and row take what the division left over: a preview of 1000 has rows of
        // 333, 333 and 334.
        const int wide = i % 2 ? width - left - column : column, tall = i / 2 == 2 ? preview - 2 * row : row;
        tilePixels[std::size_t(i)] = {float(std::max(1, wide - gapX)), float(std::max(1, tall - gapY))};
        sizes[std::size_t(i)] = tilePixels[std::size_t(i)] / perUnit;
    }
    const ErosionMask* mask = ErosionMask::Instance;
    // Uses the large world rectangle just set above. Tiles should lie within the mask as far as
    // they can, since it holds the marks; without a mask a rectangle round the large picture
    // stands in.
    const Places places = Arrange(sizes, large.world, mask ? mask->WorldRect() : Rect::Around(large.world.Centre(), {20, 12}));
    for (int i = 0; i < Tiles; ++i) {
        const Rect& at = places[std::size_t(i)];
        const Vec2 snapped = grid.Snap(at.Min());
        // The place on the screen and the place in the world are independent. Tile 3 is on the
        // right of the middle row on the screen, yet it opens the second group in the world.
        place(tiles[std::size_t(i)], left + i % 2 * column, i / 2 * row, tilePixels[std::size_t(i)], {snapped.x, snapped.y, at.width, at.height});
    }
    // Makes the next TakeTurns paint all at once. During the first round it must not be cleared,
    // or that round would end in a single frame instead of one picture a frame.
    if (Painted()) drawing = false;  // nothing is on the new ones yet
    // The materials still hold the old world rectangles.
    Refresh();
}

// As fine as the world is drawn in play.
void TierPickerStage::Show(View& view, Vec2 pixels, Rect world) const {
    // A tile 389 pixels wide with a divisor of 2 gets a target 195 wide, rounded up.
    const float divisor = float(std::max(Camera::worldDivisor, 1));
    const int width = CeilToInt(pixels.x / divisor), height = CeilToInt(pixels.y / divisor);
    // A target of the right size is kept. A new one must go to both the camera, which paints it,
    // and the image, which shows it.
    if (!view.target || view.target->Width() != width || view.target->Height() != height) {
        view.target = Texture::CreateTarget(width, height);
        view.camera->target = view.target.Get();
        view.image->SetTexture(view.target);
    }
    // Configure and SpawnPieces read this later, so it has to match where the camera looks.
    view.world = world;
    view.camera->halfHeight = world.height / 2;
    view.camera->GetNode().SetPosition(world.Centre());
    if (!view.quad) return;
    view.quad->SetPosition(world.Min());
    view.quad->SetLocalScale(world.Size());
}

void TierPickerStage::Refresh() {
    for (const View& tile : tiles) Configure(tile);
    Configure(large);
    if (!large.material) return;
    // Debris and mask have one override each for the whole world, so the large picture's pair
    // decides for the small ones too.
    SurfaceRenderer::Instance->SetDebrisOverride(large.pair.fruit, large.pair.surface);
    if (!ErosionMask::Instance) return;
    ErosionMask::Instance->styleOverride = large.pair.surface->style;
    ErosionMask::Instance->shownApart = true;
}

void TierPickerStage::Configure(const View& view) const {
    // Past this test the pair is complete, as MakeView makes a material only for a pair with a
    // fruit.
    if (!view.material || !SurfaceRenderer::Instance) return;
    SurfaceRenderer::Instance->ConfigurePreview(view.material, view.pair.fruit, view.pair.surface, view.world);
    BindMask(view);
}

// Step repeats this each frame, so a mask or mask texture that appears or is replaced after
// Refresh still reaches the materials.
void TierPickerStage::BindMask(const View& view) const {
    const ErosionMask* mask = ErosionMask::Instance;
    if (!view.material || !mask || !mask->MaskTexture()) return;
    const Rect& rect = mask->WorldRect();
    const Vec2 size = mask->MaskTexture()->Size();
    view.material->SetTexture(SurfaceShader::ErosionMaskTex, mask->MaskTexture());
    view.material->SetVector(SurfaceShader::MaskTexel, {1 / size.x, 1 / size.y, 0, 0});
    view.material->SetVector(SurfaceShader::MaskRect, {rect.x, rect.y, rect.width, rect.height});
}

// --- The forks ---

void TierPickerStage::RemovePieces() {
    for (const Piece& piece : pieces)
        if (piece.piece) piece.piece->Remove();
    pieces.clear();
}

void TierPickerStage::SpawnPieces() {
    RemovePieces();
    // The same clock that Step compares the hops with.
    const double now = Time::Real();
    const Rect& field = large.world;
    const Rect area = Rect::FromEdges(field.Left() + 0.5f, field.Bottom() + 0.4f, field.Right() - 0.5f, field.Top() - 1);
    for (int i = 0; i < LargePieces; ++i) {
        const float share = Random::Range(0.25f, 0.75f), y = Random::Range(area.Bottom(), area.Top());
        // Each fork keeps to the middle half of its own third, so two are at least a sixth of the
        // width apart. The second one first hops 0.75 to 1.05 seconds from now.
        AddPiece(area, {area.x + area.width * Clamp01((share + float(i)) / LargePieces), y}, now + 0.3 + 0.45 * i + double(Random::Range(0.f, 0.3f)), Large);
    }
    for (int i = 0; i < Tiles; ++i) {
        const View& tile = tiles[std::size_t(i)];
        if (!tile.material) continue;
        const Rect& w = tile.world;
        // The maximum keeps the top above the bottom in a low tile: one unit high, it gives a room
        // from 0.3 to 0.35.
        const Rect room = Rect::FromEdges(w.Left() + 0.4f, w.Bottom() + 0.3f, w.Right() - 0.4f, std::max(w.Bottom() + 0.35f, w.Top() - 0.9f));
        const float x = Random::Range(room.Left(), room.Right());
        AddPiece(room, {x, Random::Range(room.Bottom(), room.Top())}, now + 0.6 + 0.25 * i, i);
    }
}

void TierPickerStage::AddPiece(Rect area, Vec2 at, double firstHop, int tile) {
    // Without a spawner, or when it returns null, nothing is added, so the list may be shorter
    // than planned.
    if (CutleryInstance* piece = CutlerySpawner::Instance ? CutlerySpawner::Instance->SpawnShowcase(at, area) : nullptr) {
        pieces.push_back({piece, firstHop, tile});
    }
}

void TierPickerStage::Step() {
    for (const View& tile : tiles) BindMask(tile);
    BindMask(large);
    const double now = Time::Real();
    for (Piece& each : pieces) {
        CutleryInstance* piece = each.piece;
        if (!piece) continue;
        if (!piece->IsGrounded()) {
            // Set for any fork off the ground, however it got there; the first grounded frame
            // after it counts as the landing.
            each.flying = true;
        } else if (std::exchange(each.flying, false)) {
            each.landedAt = now;
            // Replaces whatever time was set before. Forks in the large picture rest for a shorter
            // time.
            each.nextHop = now + double(each.tile != Large ? Random::Range(1.6f, 3.f) : Random::Range(0.35f, 1.1f));
        } else if (now >= each.nextHop && !piece->TryHop(HopSource::Auto)) {
            // A refused hop is tried again after a quarter second, not in every frame. After an
            // accepted one the time stays in the past until the landing sets it.
            each.nextHop = now + 0.25;
        }
    }
    // Comes last, to see this frame's take-offs and landings.
    TakeTurns();
}

// A picture of the fruit costs as much as all of play. At first they are made one a frame, for each may need a program of its own,
// and shown together. Then the large one is painted in every frame, a small one in every other while something flies there, and
// else when its turn comes: it only gleams. After frames that nobody saw, all are.
void TierPickerStage::TakeTurns() {
    constexpr double UntilCrumbsRest = 1;
    // Leaves before any state changes, so the first round waits until the curtain moment is over.
    if (Moment::Is(Moment::Curtain)) return;
    // Remembers whether this frame draws and asks whether the last one did; if not, every picture
    // is stale.
    const bool draws = Picture::DrawsThisFrame(), all = !std::exchange(drawing, draws);
    if (!draws) {  // nor does a minimised window paint any
        for (Camera* camera : stage->AllInChildren<Camera>()) camera->SetEnabled(false);
        return;
    }
    const bool making = !Painted() && !all;
    // In the first round the count picks the picture: 0 gives -1, the large one, and 1 to 6 give
    // tiles 0 to 5. Later the frame number picks a tile.
    const int turn = making ? painted - 1 : int(Time::Frame() % Tiles);
    const double now = Time::Real();
    large.camera->SetEnabled(turn == Large || !making);
    for (int i = 0; i < Tiles; ++i) {
        const bool busy = std::ranges::any_of(pieces, [&](const Piece& each) { return each.tile == i && (each.flying || now - each.landedAt < UntilCrumbsRest); });
        // An idle tile is painted once in six frames. The turn changes between even and odd with
        // each frame, so a busy tile gets every second one: at turn 2 busy tile 4 is painted and
        // busy tile 3 waits.
        tiles[std::size_t(i)].camera->SetEnabled(all || (making || !busy ? turn == i : (turn + i) % 2 == 0));
    }
    if (Painted()) return;
    // Painting all at once completes the round; otherwise the seventh picture does.
    painted = all ? Tiles + 1 : painted + 1;
    if (!Painted()) return;
    large.image->SetEnabled(true);
    for (const View& tile : tiles) tile.image->SetEnabled(true);
}

// The overrides and marks would otherwise outlast the picker, as they live in the shared renderer
// and mask. The images hang on the canvas given to Build, not on the stage, so destroying the
// stage leaves them there.
void TierPickerStage::Release() {
    RemovePieces();
    if (SurfaceRenderer::Instance) SurfaceRenderer::Instance->SetDebrisOverride(nullptr, nullptr);
    if (ErosionMask* mask = ErosionMask::Instance) {
        mask->styleOverride.reset();
        mask->shownApart = false;
        mask->Clear();
    }
    if (stage) Destroy(stage);
}

} // namespace Marrowvane
