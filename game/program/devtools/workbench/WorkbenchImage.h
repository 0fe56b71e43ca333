#pragma once

#include "engine/picture/Sprite.h"
#include "Engine.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace Marrowvane {

// A picture that may be laid on the fruit: a file, or the part of a texture that a sprite shows.
struct WorkbenchImage {
    std::string file;  // below assets/, without its ending
    Ref<Sprite> sprite;
    std::string name;

    explicit operator bool() const { return !file.empty() || sprite; }
    bool operator==(const WorkbenchImage& other) const { return file == other.file && sprite == other.sprite; }

    // Its pixels as they are now, in a texture of their own, which repeats. What can't be read throws a std::runtime_error
    // that says why.
    Owned<Texture> Copy() const;
};

// All pictures that could be a skin. Files that change or come while the program runs are seen after the next reading.
class WorkbenchImages {
public:
    std::vector<WorkbenchImage> all;
    void Read();
    Texture* Show(const WorkbenchImage& image);  // none when it can't be read

private:
    std::unordered_map<std::string, Owned<Texture>> shown;  // by file
};

} // namespace Marrowvane
