#pragma once
// Announcing a change to whoever listens.

#include "engine/core/Log.h"
#include "engine/core/Object.h"

#include <cstring>
#include <exception>
#include <functional>
#include <vector>

namespace Engine {

// Calls its listeners in the order in which they were added. A raise works on a snapshot: listeners may add, remove
// and destroy; one removed meanwhile still hears this raise, one whose owner was destroyed doesn't.
// An error in one listener is logged and keeps nothing from the others.
template <class... Args> class Event {
public:
    using Listener = std::function<void(Args...)>;

    // A method of an object; the connection ends with that object.
    template <class T, class Base> void Add(T* owner, void (Base::*method)(Args...)) {
        listeners.push_back({Key::Of(method), owner, true, [owner, method](Args... args) { (owner->*method)(args...); }});
    }
    template <class T, class Base> void Remove(T* owner, void (Base::*method)(Args...)) { RemoveKey(Key::Of(method), owner); }
    // A free function.
    void Add(void (*function)(Args...)) { listeners.push_back({Key::Of(function), nullptr, false, function}); }
    void Remove(void (*function)(Args...)) { RemoveKey(Key::Of(function), nullptr); }
    // Anything callable that lives as long as its owner; none lives for good.
    void Add(Object* owner, Listener listener) { listeners.push_back({{}, owner, owner != nullptr, std::move(listener)}); }
    void RemoveAll(Object* owner) {
        std::erase_if(listeners, [&](const Entry& e) { return e.owner.Same(Ref<Object>(owner)); });
    }
    void Clear() { listeners.clear(); }
    bool Empty() const { return listeners.empty(); }

    void Raise(Args... args) {
        if (listeners.empty()) return;
        const auto snapshot = listeners;
        bool orphaned = false;
        for (const Entry& entry : snapshot) {
            if (entry.owned && !entry.owner) { orphaned = true; continue; }
            try {
                entry.call(args...);
            } catch (const std::exception& error) {
                Log::Exception(error);
            }
        }
        if (orphaned) std::erase_if(listeners, [](const Entry& e) { return e.owned && !e.owner; });
    }
    void operator()(Args... args) { Raise(args...); }

private:
    // Which method or function it is, to find it again.
    struct Key {
        unsigned char bytes[16] = {};
        template <class F> static Key Of(F f) {
            static_assert(sizeof f <= 16);
            Key key;
            std::memcpy(key.bytes, &f, sizeof f);
            return key;
        }
        bool operator==(const Key&) const = default;
    };
    struct Entry {
        Key key;
        Ref<Object> owner;
        bool owned;
        Listener call;
    };
    void RemoveKey(const Key& key, Object* owner) {
        for (std::size_t i = 0; i < listeners.size(); ++i)
            if (listeners[i].key == key && listeners[i].owner.Same(Ref<Object>(owner))) {
                listeners.erase(listeners.begin() + std::ptrdiff_t(i));
                return;
            }
    }
    std::vector<Entry> listeners;
};

} // namespace Engine
