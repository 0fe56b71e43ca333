/*
 * Fills the table of driver functions, either by looking up each name with gl in front, stopping
 * at the first that is missing, or with empty functions.
 */
#include "engine/picture/driver/Gl.h"

#include <type_traits>

namespace Engine {

GlFunctions gl;

namespace {

template <class F> struct Nothing;
// Taking the pointer type apart gives every entry a function of exactly its own signature.
template <class R, class... Args> struct Nothing<R (*)(Args...)> {
    static R Do(Args...) { if constexpr (!std::is_void_v<R>) return R{}; }
};

} // namespace

const char* GlFunctions::Load(void* (*find)(const char* name)) {
#define ENGINE_GL_FIND(name) \
    this->name = reinterpret_cast<decltype(this->name)>(find("gl" #name)); \
    if (!this->name) return "gl" #name;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_FIND)
#undef ENGINE_GL_FIND
    return nullptr;
}

GlFunctions GlFunctions::Empty() {
    GlFunctions empty;
#define ENGINE_GL_EMPTY(name) empty.name = &Nothing<decltype(empty.name)>::Do;
    ENGINE_GL_FUNCTIONS(ENGINE_GL_EMPTY)
#undef ENGINE_GL_EMPTY
    return empty;
}

} // namespace Engine
