#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Marrowvane {

// Replays the purchases of the last cycle, in their order, as far as the tree and the jam allow.
class RetraceWalker {
public:
    using LevelOf = std::function<int(const std::string&)>;
    using Test = std::function<bool(const std::string&)>;

    explicit RetraceWalker(std::vector<std::string> path);
    bool Done() const { return cursor >= path.size(); }
    bool Bought(std::size_t entry, const LevelOf& levelOf) const;
    // The next node to buy, or none.
    const std::string* Next(const LevelOf& levelOf, const Test& usable, const Test& affordable);

private:
    std::vector<std::string> path;
    std::vector<int> rankAt;  // the rank that each entry buys
    std::size_t cursor = 0;
};

} // namespace Marrowvane
