#pragma once
// A shader's file, read: what it declares, how its passes blend, and the programs made of it so far.

#include "engine/picture/driver/PictureDriver.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

namespace Gpu {

// One compiled combination of shape, pass and keywords.
struct Program {
    GLuint handle = 0;  // 0: it couldn't be made
    struct Value { ShaderId id; GLint location; GLenum type; GLsizei count; Vec4 sent; bool known; };
    std::vector<Value> values;
    struct Sampler { ShaderId id; int unit; GLenum kind; };
    std::vector<Sampler> samplers;

    // What every shader gets, and what it was told last.
    GLint viewAxes, viewPlace, modelAxes, modelPlace, time, targetSize;
    Affine view{0, 0, 0, 0, 0, 0}, model{0, 0, 0, 0, 0, 0};
    float clock = -1;
    Vec4 size;
    std::uint32_t materialVersion = 0, rendererVersion = 0, globalVersion = 0;
    bool told = false;
};

} // namespace Gpu

struct Shader::Source {
    // Text for each stage; lines that belong to the other are empty, so that numbers in messages are right.
    std::string vertex, fragment;
    std::vector<std::string> files;  // of the text and what it includes, by the number in the driver's messages
    bool ownVertex = false;

    std::vector<ShaderId> declared;
    struct Default { ShaderId id; Vec4 value; };
    std::vector<Default> defaults;
    std::vector<std::string> keywords;  // those that the text asks for

    // Each factor is a number or stands in a property.
    struct Factor { int number; std::optional<ShaderId> property; };
    struct Pass { Factor source{5, {}}, destination{10, {}}; bool subtract = false; std::optional<ShaderId> channels; };
    std::array<Pass, 4> passes;

    // A number of the material that chooses the program: property, how many there are, the keywords that win over it.
    std::optional<ShaderId> choice;
    std::string choiceKeyword;
    int choices = 0;

    int context = 0;
    bool complained = false;
    std::vector<std::pair<std::uint64_t, std::unique_ptr<Gpu::Program>>> programs;
};

} // namespace Engine
