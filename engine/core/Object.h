#pragma once
// What everything that can be destroyed has in common, and how one holds on to it.

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

namespace Engine {

// A thing of the game that is destroyed by hand: nodes, components, textures, sprites, materials, clips.
// It lives on the main thread.
class Object {
public:
    std::string name;

    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    // A whole number that no other object of this run ever has.
    std::int64_t Id() const { return std::int64_t(generation) << 32 | slot; }
    // True from the call of Destroy on, but for its own last callbacks: there it finds itself as before.
    bool Gone() const { return hidden; }
    // True from the call of Destroy on, in the last callbacks too.
    bool DestroyCalled() const { return destroyed; }

protected:
    Object();
    virtual ~Object();
    // Runs in the call of Destroy: hides what goes with the object.
    virtual void Vanish() {}
    // Runs when the object is taken down at the end of the frame, before it is freed.
    virtual void TakenDown() {}

private:
    friend struct Objects;
    friend struct Lifecycle;
    template <class T> friend class Ref;
    std::uint32_t slot, generation;
    Object* twin = nullptr;  // its copy, while a tree is cloned
    bool hidden = false, destroyed = false, takenDown = false;
};

// Destroys an object at the end of this frame; from now on every reference to it reads as none.
// Of a node the whole subtree goes. None is allowed, and so is a second call.
void Destroy(Object* object);
// The same at once, callbacks included. For tests, and for code that rebuilds a window within one call.
void DestroyNow(Object* object);

template <class T> class Ref;

// The table behind the references.
struct Objects {
    struct Slot {
        Object* object;           // what a reference reads: none once destroyed
        std::uint32_t generation; // counts up with every object in this slot
    };
    static Slot& At(std::uint32_t slot) { return pages[slot >> 12][slot & 4095]; }
    static Slot* pages[1 << 16];

    // How many objects exist that weren't taken down; tests look for leaks with it.
    static int Count();
    // Runs the last callbacks of all that was destroyed, and frees it. Called by the frame, never inside a callback.
    static void TakeDown();

    // For objects that consist of others.
    static void MarkDestroyed(Object& object);         // goes with another one, which takes it down
    static void Show(Object& object, bool shown);      // while it is taken down, references to it read as before
    static void LetGo(Object& object);                 // taken down: freed at the end of the frame

    // While a tree is cloned, each of its objects knows its copy.
    static void SetTwin(Object& object, Object* twin) { object.twin = twin; }
    static Object* GetTwin(const Object& object) { return object.twin; }
    template <class T> static Ref<T> Twin(const Ref<T>& ref);  // leads to the copy if there is one
};

// A weak reference. It reads as none once its object is destroyed, and still equals itself then.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) {
        if (object) { slot = object->slot; generation = object->generation; }
    }
    template <class U> requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : slot(other.slot), generation(other.generation) {}

    T* Get() const { return static_cast<T*>(GetObject()); }
    // The same for who knows the class only by name.
    Object* GetObject() const {
        if (!generation) return nullptr;
        const Objects::Slot& s = Objects::At(slot);
        return s.generation == generation ? s.object : nullptr;
    }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    operator T*() const { return Get(); }
    explicit operator bool() const { return GetObject() != nullptr; }

    // Two references are equal when they mean the same object, dead or alive; next to a pointer or none, a destroyed one is none.
    template <class U> bool operator==(const Ref<U>& other) const { return Same(other); }
    template <class U> bool Same(const Ref<U>& other) const { return slot == other.slot && generation == other.generation; }
    // Was set once, whatever became of it.
    bool WasSet() const { return generation != 0; }
    std::int64_t Id() const { return std::int64_t(generation) << 32 | slot; }

private:
    template <class U> friend class Ref;
    friend struct Objects;
    std::uint32_t slot = 0, generation = 0;
};

template <class T> Ref<T> Objects::Twin(const Ref<T>& ref) {
    if (!ref.generation) return ref;
    const Slot& s = At(ref.slot);
    if (s.generation != ref.generation || !s.object || !s.object->twin) return ref;
    Ref<T> twin;
    twin.slot = s.object->twin->slot;
    twin.generation = s.object->twin->generation;
    return twin;
}

// Holds an object that belongs to its holder and goes with it.
template <class T> class Owned {
public:
    Owned() = default;
    Owned(T* object) : ref(object) {}
    Owned(Owned&& other) noexcept : ref(std::exchange(other.ref, {})) {}
    Owned& operator=(Owned&& other) noexcept {
        if (this != &other) { Reset(); ref = std::exchange(other.ref, {}); }
        return *this;
    }
    Owned& operator=(T* object) {
        if (ref.Get() != object) { Reset(); ref = object; }
        return *this;
    }
    ~Owned() { Reset(); }

    void Reset() { if (Object* object = ref.GetObject()) Destroy(object); ref = {}; }
    T* Release() { T* object = ref.Get(); ref = {}; return object; }
    T* Get() const { return ref.Get(); }
    T* operator->() const { return ref.Get(); }
    T& operator*() const { return *ref.Get(); }
    operator T*() const { return ref.Get(); }
    explicit operator bool() const { return ref.Get() != nullptr; }

private:
    Ref<T> ref;
};

} // namespace Engine

template <class T> struct std::hash<Engine::Ref<T>> {
    std::size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<std::int64_t>()(ref.Id()); }
};
