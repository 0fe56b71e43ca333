#pragma once

#include "Engine.h"

#include <string>

namespace Marrowvane {

class CodexGrid;
class RelicDetail;
class RelicSystem;
struct RelicDef;

// The page on which the collection is looked at: all cards on the left, and on the right the one that was pressed, or what
// all of them do together.
class CodexPage final : public Component {
public:
    void Build(const RelicSystem* relics);  // without relics there will be no cards
    void Refresh(const RelicSystem& relics);
    void Select(int index);                  // in the catalogue; −1 or one that doesn't exist: none
    void Press(int index);                   // the selected one again: none

    static std::string SeenKey(const RelicDef& relic);

private:
    Ref<CodexGrid> grid;
    Ref<RelicDetail> detail;
    int selected = -1;
};

} // namespace Marrowvane
