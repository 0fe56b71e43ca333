// Textures on the driver: made and refreshed when something is drawn with them.

#include "engine/picture/driver/PictureDriver.h"
#include "engine/picture/driver/Surface.h"

#include "engine/core/Log.h"

#include <algorithm>

namespace Engine {
namespace {

struct Format { GLint internal; GLenum type; };
// Half floats are handed over as full floats too, and the driver narrows them to 16 bits itself.
Format FormatOf(TextureFormat format) {
    switch (format) {
        case TextureFormat::RgbaHalf: return {GL_RGBA16F, GL_FLOAT};
        case TextureFormat::RgbaFloat: return {GL_RGBA32F, GL_FLOAT};
        default: return {GL_RGBA8, GL_UNSIGNED_BYTE};
    }
}

GLenum KindOf(const Texture& texture) { return texture.Slices() > 1 ? GL_TEXTURE_2D_ARRAY : GL_TEXTURE_2D; }

// The driver's record is made at first use, even for a const texture. After a change of context it
// starts over without deleting anything, since its names went with the old context.
Texture::Driver& DriverOf(const Texture& texture) {
    if (!texture.driver) texture.driver = new Texture::Driver;
    if (texture.driver->context != Gpu::context) {
        *texture.driver = {};
        texture.driver->context = Gpu::context;
    }
    return *texture.driver;
}

GLuint single = 0, singleTransparent = 0, singleArray = 0;
int singleContext = 0;

// Made once for each context; White and Nothing both call this first, so their handles belong to
// the present one.
void MakeSingles() {
    if (singleContext == Gpu::context) return;
    singleContext = Gpu::context;
    const Color32 white{255, 255, 255, 255}, none;
    const auto make = [](GLenum kind, const Color32& color) {
        GLuint handle = 0;
        gl.GenTextures(1, &handle);
        Gpu::BindTexture(Gpu::UploadUnit, kind, handle);
        if (kind == GL_TEXTURE_2D) gl.TexImage2D(kind, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &color);
        else gl.TexImage3D(kind, 0, GL_RGBA8, 1, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &color);
        // Without this the driver would expect smaller levels, which don't exist here, and would
        // treat the texture as incomplete.
        gl.TexParameteri(kind, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        gl.TexParameteri(kind, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        return handle;
    };
    single = make(GL_TEXTURE_2D, white);
    singleTransparent = make(GL_TEXTURE_2D, none);
    singleArray = make(GL_TEXTURE_2D_ARRAY, none);
}

// What a caller drew into before comes back at the end.
struct TargetKept {
    // Read when the object is made, so it has to be declared before the first SetTarget of its
    // scope.
    Gpu::Target before = Gpu::CurrentTarget();
    ~TargetKept() { Gpu::SetTarget(before); }
};

} // namespace

GLuint PictureDriver::White() { MakeSingles(); return single; }
GLuint PictureDriver::Nothing(GLenum kind) { MakeSingles(); return kind == GL_TEXTURE_2D ? singleTransparent : singleArray; }

// Brings the driver's copy up to date and returns its name. Storage is made once; a later version
// is written into the same storage, so framebuffers made for it stay attached, and the size has to
// stay what it was. Filter and wrap are followed apart from the version.
GLuint PictureDriver::Handle(const Texture& texture) {
    Texture::Driver& driver = DriverOf(texture);
    const GLenum kind = KindOf(texture);
    if (driver.uploaded != texture.version) {
        const bool fresh = !driver.handle;
        if (fresh) gl.GenTextures(1, &driver.handle);
        Gpu::BindTexture(Gpu::UploadUnit, kind, driver.handle);
        const Format format = FormatOf(texture.format);
        const void* contents = nullptr;  // a target begins without any
        if (format.type == GL_FLOAT) {
            if (!texture.floats.empty()) contents = texture.floats.data();
        } else if (!texture.Stored().empty()) {
            contents = texture.Stored().data();
        }
        if (kind == GL_TEXTURE_2D_ARRAY) {
            if (fresh) gl.TexImage3D(kind, 0, format.internal, texture.width, texture.height, texture.slices, 0, GL_RGBA, format.type, nullptr);
        } else if (fresh) {
            gl.TexImage2D(kind, 0, format.internal, texture.width, texture.height, 0, GL_RGBA, format.type, contents);
        } else if (contents) {
            gl.TexSubImage2D(kind, 0, 0, 0, texture.width, texture.height, GL_RGBA, format.type, contents);
        }
        ++counters.uploads;
        // Has to be set before the clearing below: Framebuffer calls Handle while the versions
        // differ, and the two would call each other without end.
        driver.uploaded = texture.version;
        // Storage made without contents holds undefined texels, so each slice is cleared through
        // its own framebuffer.
        if (fresh && !contents) {  // a new one is transparent
            TargetKept kept;
            for (int slice = 0; slice < texture.slices; ++slice) {
                Gpu::SetTarget({Framebuffer(texture, slice), 0, 0, texture.width, texture.height, {}});
                Gpu::Clear(Color::Clear());
            }
        }
        // Comes after the upload because the driver has taken its copy by then and no longer reads
        // from the pointer.
        if (texture.pixels.empty()) const_cast<Texture&>(texture).handedOver = {};
    }
    // These settings belong to the texture object, so they are sent the first time and then only
    // when one differs.
    if (!driver.sampled || driver.filter != texture.filter || driver.wrap != texture.wrap) {
        driver.sampled = true;
        driver.filter = texture.filter;
        driver.wrap = texture.wrap;
        Gpu::BindTexture(Gpu::UploadUnit, kind, driver.handle);
        const GLint filter = texture.filter == Filter::Point ? GL_NEAREST : GL_LINEAR;
        gl.TexParameteri(kind, GL_TEXTURE_MIN_FILTER, filter);
        gl.TexParameteri(kind, GL_TEXTURE_MAG_FILTER, filter);
        gl.TexParameteri(kind, GL_TEXTURE_WRAP_S, texture.wrap == TextureWrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT);
        // Repeat repeats both ways and Clamp neither; any other wrap repeats across and clamps up
        // and down.
        gl.TexParameteri(kind, GL_TEXTURE_WRAP_T, texture.wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    }
    return driver.handle;
}

// Repeating or smoothing could reach the neighbours on a sheet, so only clamped point textures
// qualify, and only while their pixels are still here. A side of 512 takes 520 with its edge and
// rounding, so three such pictures fit side by side in 2048.
bool PictureDriver::FitsSheet(const Texture& texture) {
    return !texture.pixels.empty() && texture.wrap == TextureWrap::Clamp && texture.filter == Filter::Point &&
           texture.width <= Gpu::Sheets::LargestPicture && texture.height <= Gpu::Sheets::LargestPicture;
}

// Sets sheet and window only when it returns true. The place is taken once and kept until Release,
// while the pixels are sent again for each new version.
bool PictureDriver::OnSheet(const Texture& texture, GLuint& sheet, Rect& window) {
    if (!FitsSheet(texture)) return false;
    Texture::Driver& driver = DriverOf(texture);
    if (!driver.place) driver.place = Gpu::sheets.Take(texture.width, texture.height);
    // Counted apart from uploaded, as a texture may have a place on a sheet and a handle of its
    // own, each refreshed when it is asked for.
    if (driver.placed != texture.version) {
        driver.placed = texture.version;
        Gpu::sheets.Upload(driver.place, texture.pixels);
        ++counters.uploads;
    }
    sheet = Gpu::sheets.Handle(driver.place);
    window = Gpu::sheets.Window(driver.place);
    return true;
}

// Gives the framebuffer of one slice, made when first asked for and kept in the record.
GLuint PictureDriver::Framebuffer(const Texture& texture, int slice) {
    Texture::Driver& driver = DriverOf(texture);
    // The texture needs its storage before it can be attached. Handle may come back here to clear
    // a new one, so the reference into the list is taken only afterwards, and the framebuffer may
    // then exist already.
    if (driver.uploaded != texture.version) Handle(texture);
    driver.framebuffers.resize(std::size_t(texture.slices));
    GLuint& framebuffer = driver.framebuffers[std::size_t(std::clamp(slice, 0, texture.slices - 1))];
    if (framebuffer) return framebuffer;
    TargetKept kept;
    gl.GenFramebuffers(1, &framebuffer);
    Gpu::SetTarget({framebuffer, 0, 0, texture.width, texture.height, {}});
    if (texture.slices > 1) gl.FramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, driver.handle, 0, slice);
    else gl.FramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, driver.handle, 0);
    if (texture.likeScreen) {
        // One stencil serves all slices, as they have the same size.
        if (!driver.stencil) driver.stencil = Gpu::MakeStencil(texture.width, texture.height);
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, driver.stencil);
    }
    // The name is kept and returned even so, which means the message comes once for each
    // framebuffer and not at every drawing.
    if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Log::Error("[Picture] the driver can't draw into '{}' ({} × {})", texture.name, texture.width, texture.height);
    return framebuffer;
}

// For those who are about to draw: the count makes Changes differ although the version stays.
// Reading goes to Framebuffer directly and so doesn't count as a change.
Gpu::Target PictureDriver::Into(const Texture& texture, int slice, const Affine& view) {
    ++DriverOf(texture).drawings;
    return {Framebuffer(texture, slice), 0, 0, texture.width, texture.height, view};
}

// Version 3 drawn into twice gives 5. The state numbers mix this in, so a drawing into the texture
// is noticed like new pixels.
std::uint32_t PictureDriver::Changes(const Texture& texture) { return texture.version + DriverOf(texture).drawings; }

// Tells whether the part under uv has no texel with alpha below 255. False may also mean that it
// wasn't looked at closely.
bool PictureDriver::Opaque(const Texture& texture, const Rect& uv) {
    Texture::Driver& driver = DriverOf(texture);
    const std::vector<Color32>& stored = texture.Stored();
    // With no pixels here, the texture's own flag counts, or what an earlier search found for this
    // same version.
    if (stored.empty()) return texture.opaque || (driver.opaque && driver.searched == texture.version);
    // The whole picture is searched once for each version; the exchange marks it as searched in
    // the same step.
    if (std::exchange(driver.searched, texture.version) != texture.version)
        driver.opaque = std::ranges::all_of(stored, [](Color32 texel) { return texel.a == 255; });
    constexpr std::size_t small = 4096;  // texels: larger ones are looked at only once
    const bool within = uv.Left() >= 0 && uv.Bottom() >= 0 && uv.Right() <= 1 && uv.Top() <= 1;
    // The part is searched only in pictures of up to 4096 texels, such as 64 × 64, and only for
    // point filtering, as smoothing would mix in texels from outside it.
    if (driver.opaque || stored.size() > small || !within || texture.filter != Filter::Point) return driver.opaque;
    // The 0.01 absorbs rounding errors. At width 16, uv from 0.25 to 0.5 gives 4.01 and 7.99, so
    // columns 4 to 7; an end that came out as 8.00001 would otherwise add column 8.
    const int left = int(uv.Left() * float(texture.width) + 0.01f), right = int(std::ceil(uv.Right() * float(texture.width) - 0.01f));
    const int bottom = int(uv.Bottom() * float(texture.height) + 0.01f), top = int(std::ceil(uv.Top() * float(texture.height) - 0.01f));
    for (int y = bottom; y < top; ++y)
        for (int x = left; x < right; ++x)
            if (stored[std::size_t(y * texture.width + x)].a < 255) return false;
    return true;
}

// Takes the record off the texture and deletes it in any case, but the driver's objects only if
// their context is still the present one.
void PictureDriver::Release(Texture& texture) {
    Texture::Driver* driver = std::exchange(texture.driver, nullptr);
    if (!driver) return;
    if (driver->context == Gpu::context && Gpu::context) {
        for (GLuint framebuffer : driver->framebuffers)
            if (framebuffer) {
                // Deleting the bound framebuffer would leave CurrentTarget reporting a name that
                // is gone.
                if (Gpu::CurrentTarget().framebuffer == framebuffer) Gpu::SetTarget({});
                gl.DeleteFramebuffers(1, &framebuffer);
            }
        if (driver->stencil) gl.DeleteRenderbuffers(1, &driver->stencil);
        if (driver->handle) Gpu::DeleteTexture(driver->handle);
        Gpu::sheets.Free(driver->place);
    }
    delete driver;
}

// Row 0 is the row that was uploaded first, so x and y count as in the stored pixels. Floats are
// read as such and become a Color32 on return.
Color32 PictureDriver::ReadPixel(const Texture& texture, int slice, int x, int y) {
    TargetKept kept;
    Gpu::SetTarget({Framebuffer(texture, slice), 0, 0, texture.width, texture.height, {}});
    if (FormatOf(texture.format).type == GL_FLOAT) {
        Color color;
        gl.ReadPixels(x, y, 1, 1, GL_RGBA, GL_FLOAT, &color);
        return color;
    }
    Color32 color;
    gl.ReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &color);
    return color;
}

// Float textures take the way through ReadFloats, four numbers to a pixel, and Color turns them
// into bytes. The list is resized to the whole picture, whatever it held.
void PictureDriver::ReadPixels(const Texture& texture, int slice, std::vector<Color32>& pixels) {
    if (FormatOf(texture.format).type == GL_FLOAT) {
        std::vector<float> floats;
        ReadFloats(texture, slice, floats);
        pixels.resize(floats.size() / 4);
        for (std::size_t i = 0; i < pixels.size(); ++i) pixels[i] = Color{floats[4 * i], floats[4 * i + 1], floats[4 * i + 2], floats[4 * i + 3]};
        return;
    }
    TargetKept kept;
    pixels.resize(std::size_t(texture.width) * std::size_t(texture.height));
    Gpu::SetTarget({Framebuffer(texture, slice), 0, 0, texture.width, texture.height, {}});
    gl.ReadPixels(0, 0, texture.width, texture.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
}

// Four floats for each pixel, row after row: 2 × 2 pixels give 16. As with any such reading, the
// driver has to finish its drawing first.
void PictureDriver::ReadFloats(const Texture& texture, int slice, std::vector<float>& floats) {
    TargetKept kept;
    floats.resize(std::size_t(texture.width) * std::size_t(texture.height) * 4);
    Gpu::SetTarget({Framebuffer(texture, slice), 0, 0, texture.width, texture.height, {}});
    gl.ReadPixels(0, 0, texture.width, texture.height, GL_RGBA, GL_FLOAT, floats.data());
}

void PictureDriver::Copy(const Texture& from, const Texture& to, const Rect& place, Vec2 toPlace) {
    // Both are fetched before anything is bound, because making a framebuffer or uploading changes
    // the target. Into counts the copy as a drawing.
    const GLuint source = Framebuffer(from, 0), destination = Into(to, 0, {}).framebuffer;
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, source);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, destination);
    // Fractions are cut off, so 2.9 becomes 2. Both rectangles have the same size, and nothing is
    // scaled.
    const GLint x = GLint(place.x), y = GLint(place.y), width = GLint(place.width), height = GLint(place.height);
    const GLint toX = GLint(toPlace.x), toY = GLint(toPlace.y);
    gl.BlitFramebuffer(x, y, x + width, y + height, toX, toY, toX + width, toY + height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    gl.BindFramebuffer(GL_FRAMEBUFFER, Gpu::CurrentTarget().framebuffer);
}

} // namespace Engine
