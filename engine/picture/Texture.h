#pragma once
// Pictures in memory: loaded, written by code, or drawn into.

#include "engine/core/Geometry.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Engine {

enum class TextureFormat { Rgba8, R8, RgbaHalf, RgbaFloat };
enum class Filter { Point, Bilinear };
enum class TextureWrap { Clamp, Repeat, RepeatX };

// A texture. Its first row is the bottom one. New ones are transparent. Tests and runs without a picture use the
// processor's copy alone; the driver's copy is made when something is first drawn with it.
class Texture final : public Object {
public:
    static constexpr std::string_view AssetType = "texture";

    static Texture* Create(int width, int height, TextureFormat format = TextureFormat::Rgba8, Filter filter = Filter::Point);
    // Can be drawn into. None when the driver can't (also see failTargets).
    static Texture* CreateTarget(int width, int height, TextureFormat format = TextureFormat::Rgba8, Filter filter = Filter::Point, int slices = 1);
    static bool Supports(TextureFormat format, bool asTarget);
    static bool failTargets;  // tests: no target can be made

    int Width() const { return width; }
    int Height() const { return height; }
    int Slices() const { return slices; }
    Vec2 Size() const { return {float(width), float(height)}; }
    TextureFormat Format() const { return format; }

    Filter filter = Filter::Point;
    TextureWrap wrap = TextureWrap::Clamp;
    bool opaque = false;  // a target whose painter always fills all of it: what lies below isn't drawn
    bool likeScreen = false;  // a target that shows what the screen shows: made of the same kind, or drivers make all programs anew for it

    // The processor's copy, bottom row first, to read and to write; Apply uploads it before the next drawing.
    bool Readable() const { return !pixels.empty(); }
    std::span<Color32> Pixels() { return pixels; }
    std::span<const Color32> Pixels() const { return pixels; }
    Color32 Pixel(int x, int y) const { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }
    void Apply(bool dropPixels = false);

    // The whole picture from an array, in one of two orders of rows.
    void UploadBottomFirst(std::span<const Color32> rows);
    void UploadTopFirst(std::span<const Color32> rows);
    void UploadFloats(std::span<const float> rgba);  // for the half and float formats

    // The pixels of a texture that lives on the driver, bottom row first; also of a target. Waits for the driver.
    std::vector<Color32> ReadBack(int slice = 0) const;
    Color32 ReadBackPixel(int x, int y, int slice = 0) const;  // one of them; clear outside
    std::vector<float> ReadBackFloats(int slice = 0) const;  // four a texel, unclamped for the half and float formats
    void CopyTo(Texture& other) const;                                        // whole, same size
    void CopyTo(Texture& other, int x, int y, int width, int height, int toX, int toY) const;  // a rectangle, pixels included
    void Resize(int width, int height);  // a target; its picture is lost

    // The driver's side; engine/picture alone knows what it means.
    struct Driver;
    mutable Driver* driver = nullptr;

private:
    Texture() = default;
    ~Texture() override;
    friend struct PictureDriver;
    int width = 0, height = 0, slices = 1;
    TextureFormat format = TextureFormat::Rgba8;
    bool target = false;
    std::vector<Color32> pixels;
    // What was given up by the processor, until the driver has it; in runs without a picture for good.
    std::vector<Color32> handedOver;
    std::vector<float> floats;
    std::uint32_t version = 1;  // of the contents
    const std::vector<Color32>& Stored() const { return pixels.empty() ? handedOver : pixels; }
    std::vector<Color32>& Stored() { return pixels.empty() ? handedOver : pixels; }
};

} // namespace Engine
