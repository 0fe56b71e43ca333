/*
 * Turns a recorded list of node ids into ranks and finds the earliest entry that can be bought
 * now.
 */
#include "progression/RetraceWalker.h"

#include <unordered_map>

namespace Marrowvane {

RetraceWalker::RetraceWalker(std::vector<std::string> path) : path(std::move(path)) {
    std::unordered_map<std::string, int> times;
    // The path a, b, a gives the ranks 1, 1, 2. An empty id gets 0 and counts as bought.
    for (const std::string& id : this->path) rankAt.push_back(id.empty() ? 0 : ++times[id]);
}

bool RetraceWalker::Bought(std::size_t entry, const LevelOf& levelOf) const {
    return path[entry].empty() || levelOf(path[entry]) >= rankAt[entry];
}

const std::string* RetraceWalker::Next(const LevelOf& levelOf, const Test& usable, const Test& affordable) {
    while (!Done() && Bought(cursor, levelOf)) ++cursor;
    // What can't be bought yet stays ahead of the cursor and is offered again later.
    for (std::size_t i = cursor; i < path.size(); ++i) {
        const std::string& id = path[i];
        // Exactly one rank below, so that a node's ranks come in order.
        if (!Bought(i, levelOf) && levelOf(id) == rankAt[i] - 1 && usable(id) && affordable(id)) return &id;
    }
    return nullptr;
}

} // namespace Marrowvane
