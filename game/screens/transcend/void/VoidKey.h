#pragma once

#include <cstdint>
#include <string_view>

namespace Marrowvane {

// Names whatever the pointer can be over in the void. Ids are those of the board, which live as long as the program.
struct VoidKey {
    enum Kind : std::uint8_t {
        None,
        Branch, Trunk, Homeward, Origin,  // in the tree
        Door, Item,                       // a door's card, something to buy
        CycleLine, Dust, Stars, Head,     // readings; Head is both in one
        Pause, Chip, Tab,                 // only on phones: a door's chip, the tab of the shop
    };
    Kind kind = None;
    std::string_view id{};

    explicit operator bool() const { return kind != None; }
    bool operator==(const VoidKey&) const = default;
};

} // namespace Marrowvane
