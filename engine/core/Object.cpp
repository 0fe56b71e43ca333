/*
 * Gives objects their slots and frees them in stages. Doom hides an object from its references and
 * queues it, Lifecycle::TakeDown runs its last callback and moves it to the dead list, and
 * Objects::TakeDown deletes what is there. Memory thus stays valid for calls still running on a
 * destroyed object.
 */
#include "engine/core/Object.h"

#include "engine/core/Lifecycle.h"

#include <vector>

namespace Engine {

Objects::Slot* Objects::pages[1 << 16];

namespace {

// Never freed: objects that belong to static variables go after everything else.
struct Table {
    std::vector<std::uint32_t> freeSlots;
    std::uint32_t slots = 0;
    int count = 0;
    std::vector<Object*> doomed;  // destroyed, in this order, but not taken down
    std::vector<Object*> dead;    // taken down, but still in memory for whoever is in the middle of a call
};
Table& Known() {
    static Table& table = *new Table;
    return table;
}

} // namespace

Object::Object() {
    Table& table = Known();
    if (table.freeSlots.empty()) {
        slot = table.slots++;
        // Pages hold 4096 slots and never move: slot 5000 is place 904 of page 1.
        Objects::Slot*& page = Objects::pages[slot >> 12];
        if (!page) page = new Objects::Slot[4096]{};
    } else {
        slot = table.freeSlots.back();
        table.freeSlots.pop_back();
    }
    Objects::Slot& own = Objects::At(slot);
    // Counting starts at 1, so that generation 0 can mean none, and references to the slot's
    // former object no longer match.
    generation = ++own.generation;
    own.object = this;
    ++table.count;
}

Object::~Object() {
    Table& table = Known();
    Objects::At(slot).object = nullptr;
    table.freeSlots.push_back(slot);
    if (!takenDown) --table.count;
}

void Destroy(Object* object) {
    if (object) Lifecycle::Doom(*object);
}

void DestroyNow(Object* object) {
    if (!object) return;
    // The object ends up in both lists; the later round over the doomed ones skips it, as it is
    // already taken down.
    Lifecycle::Doom(*object);
    Lifecycle::TakeDown(*object);
}

void Lifecycle::Doom(Object& object) {
    if (object.destroyed) return;
    object.Vanish();
    Objects::MarkDestroyed(object);
    Known().doomed.push_back(&object);
}

void Lifecycle::TakeDown(Object& object) {
    if (object.takenDown) return;
    object.TakenDown();
    Objects::LetGo(object);
}

int Objects::Count() { return Known().count; }

void Objects::TakeDown() {
    Table& table = Known();
    while (!table.doomed.empty() || !table.dead.empty()) {
        for (std::size_t i = 0; i < table.doomed.size(); ++i) Lifecycle::TakeDown(*table.doomed[i]);  // may destroy more
        table.doomed.clear();
        Lifecycle::ForgetDead();
        // Emptied before deleting, because destructors may doom further objects, which the outer
        // loop then picks up.
        for (Object* object : std::exchange(table.dead, {})) delete object;  // may destroy what it owned
    }
}

void Objects::MarkDestroyed(Object& object) {
    object.destroyed = true;
    Show(object, false);
}

void Objects::Show(Object& object, bool shown) {
    object.hidden = !shown;
    At(object.slot).object = shown ? &object : nullptr;
}

void Objects::LetGo(Object& object) {
    if (object.takenDown) return;
    object.takenDown = true;
    Show(object, false);
    Table& table = Known();
    --table.count;
    table.dead.push_back(&object);
}

} // namespace Engine
