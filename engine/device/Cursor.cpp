#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/picture/CanvasDrawing.h"
#include "engine/picture/Texture.h"
#include "engine/picture/Window.h"

#include <SDL.h>

#include <map>
#include <tuple>

namespace Engine {
namespace {

Cursor::Look look;
bool visible = true;

// One cursor of the system for each picture and hotspot; the game has a handful.
SDL_Cursor* SystemCursor() {
    static std::map<std::tuple<std::int64_t, int, int>, SDL_Cursor*> made;
    Texture* image = look.image;
    if (!image || !image->Readable()) return SDL_GetDefaultCursor();
    int x = int(look.hotspot.x), y = int(look.hotspot.y);
    SDL_Cursor*& cursor = made[{image->Id(), x, y}];
    if (!cursor) {
        int width = image->Width(), height = image->Height();
        SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
        if (!surface) return SDL_GetDefaultCursor();
        auto* rows = static_cast<std::uint8_t*>(surface->pixels);
        for (int row = 0; row < height; ++row)
            std::copy_n(image->Pixels().data() + (height - 1 - row) * width, width, reinterpret_cast<Color32*>(rows + row * surface->pitch));
        cursor = SDL_CreateColorCursor(surface, x, y);
        SDL_FreeSurface(surface);
    }
    return cursor ? cursor : SDL_GetDefaultCursor();
}

// Where the window shows nothing of the picture, the system has to draw it.
bool besidePicture = false;
bool DrawsItself() { return look.drawnByProgram && look.image && visible && !besidePicture && !Device::IsPhone(); }

// Where which picture of it stands in the frame.
struct Place {
    std::int64_t image = 0;
    Rect area;
    bool operator==(const Place&) const = default;
} drawn;

Place Now() {
    if (!DrawsItself()) return {};
    Vec2 mouse = Input::MousePosition();
    const Vec2 size = look.image->Size();
    return {look.image->Id(), {mouse.x - look.hotspot.x, mouse.y + 1 + look.hotspot.y - size.y, size.x, size.y}};
}

void Show();

void Repaint(ChangedParts& changed) {
    const bool beside = Input::MouseGone() && SDL_GetMouseFocus();
    if (std::exchange(besidePicture, beside) != beside) Show();
    const Place now = Now();
    if (drawn == now) return;
    changed.Add(drawn.area);
    changed.Add(now.area);
}

void Draw() {
    drawn = Now();
    if (!DrawsItself()) return;
    Texture& image = *look.image;
    const Vec2 size = drawn.area.Size();
    const Vertex corners[] = {{{0, 0}, {255, 255, 255}, {0, 0}}, {{0, size.y}, {255, 255, 255}, {0, 1}},
                              {{size.x, size.y}, {255, 255, 255}, {1, 1}}, {{size.x, 0}, {255, 255, 255}, {1, 0}}};
    const std::uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
    CanvasBatch batch;
    batch.vertices = corners;
    batch.indices = triangles;
    batch.place.tx = drawn.area.x;
    batch.place.ty = drawn.area.y;
    batch.texture = &image;
    DrawCanvasBatches({&batch, 1});
}

// A phone has no cursor to change: the arrow of the mouse that stands for a finger stays as it is.
void Show() {
    if (!Window::Handle() || Device::IsPhone()) return;
    SDL_SetCursor(SystemCursor());
    SDL_ShowCursor(visible && !DrawsItself() ? SDL_ENABLE : SDL_DISABLE);
}

} // namespace

void Cursor::Set(Texture* image, Vec2 hotspotFromTopLeft, bool drawnByProgram) {
    look = {image, hotspotFromTopLeft, drawnByProgram};
    if (drawnByProgram) {
        // Only now, so that it is drawn after the canvases.
        static bool listening = (OnRepaint.Add(Repaint), OnDrawCanvases.Add(Draw), true);
        (void)listening;
    }
    Show();
}
void Cursor::SetVisible(bool show) {
    visible = show;
    Show();
}
bool Cursor::Visible() { return visible; }
const Cursor::Look& Cursor::Current() { return look; }

} // namespace Engine
