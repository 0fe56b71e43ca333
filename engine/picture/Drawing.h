#pragma once
// Drawing at once, and pictures of what was drawn.

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <functional>
#include <memory>
#include <span>

namespace Engine {

// Draws into a target at once. Projections and the target bound before come back at the end of its life.
class DirectDrawing {
public:
    explicit DirectDrawing(Texture& target, int slice = 0);
    ~DirectDrawing();
    void Clear(Color color);
    void Viewport(int x, int y, int width, int height);
    void Projection(Rect view);  // what the target shows; default: 0 to 1 both ways
    void Draw(const Mesh& mesh, Material& material, int pass = 0, const Affine& place = {}, const ShaderValues* values = nullptr);
private:
    struct Saved;
    Saved* saved;
};

namespace Picture {

// False in runs without any picture: nothing is drawn then, and everything else works.
bool Available();

// The finished frame with its canvases, handed over at the end of this frame, bottom row first.
void Capture(std::function<void(int width, int height, std::span<const Color32> pixels)> taken);
// The same into a texture whose pixels can be read.
void CaptureTo(std::function<void(Texture* picture)> taken);
bool SavePng(const std::string& path, int width, int height, std::span<const Color32> pixelsBottomFirst);

// A read-back that doesn't stall: done some frames later, or when it is waited for. An earlier one's array can be used again.
struct Reading { bool done = false, failed = false; std::vector<Color32> pixels; };
std::shared_ptr<const Reading> ReadLater(Texture& target, std::shared_ptr<const Reading> again = nullptr);
void FinishReadings();

// Whether shaders of the last layer can read the picture below it ("_SceneCopy").
bool CanReadPictureBelow();

// A moment of game time as shaders see it beside their clock. It starts over every hour: write such values anew in each frame.
float ShaderClock(double gameTime);

// Makes a material's program early, by drawing nothing with it. Each of these takes one of its own.
enum class DrawnOn { Meshes, Sprites, Particles };
void WarmUp(Material& material, DrawnOn what = DrawnOn::Sprites);

// Another number after every change of what the material shows, be it by the game's clock.
std::uint64_t StateOf(const Material& material);

struct Counters { int drawCalls = 0, vertices = 0, uploads = 0, programs = 0; double pixels = 0; };  // programs: made anew
const Counters& LastFrame();
// Pixels are counted only on demand: all that are painted, cleared or copied, each as often as that happens.
void CountPixels(bool on);

// Leaves out the drawing of frames that nobody captures; everything else in them happens. For scripted runs.
void DrawOnlyCaptures(bool on);
// The next frame shows the picture of this one once more, for whoever needs its time: nothing is drawn in it.
void ShowAgain();
// Whether this frame is drawn, for whoever prepares costly pictures.
bool DrawsThisFrame();
// … and something of the world is seen in it. Before Camera::OnBeginFrame that is taken from the last picture.
bool ShowsWorld();

// Registers what the picture does in a frame and how its assets are loaded. Called once, at the start of the program.
void Install();

} // namespace Picture
} // namespace Engine
