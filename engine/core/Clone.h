#pragma once
// How the authored fields of a component get into its copy. A field may be any value that can be assigned; references to
// objects inside the copied tree, also in lists and in records, then point into the copy.

#include "engine/core/Object.h"

#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine::Detail {

// Notes where the fields of an object lie, in their order.
struct FieldPlaces {
    std::vector<void*> places;
    template <class F> void operator()(std::string_view, F& field) { places.push_back(&field); }
};

template <class T> concept HasFields = requires(T& t, FieldPlaces& places) { t.Fields(places); };

struct Redirector {
    template <class F> void operator()(std::string_view, F& field) { Redirect(field); }

    template <class T> static void Redirect(Ref<T>& ref) { ref = Objects::Twin(ref); }
    template <class T> static void Redirect(std::vector<T>& list) {
        if constexpr (!std::is_same_v<T, bool>) for (T& entry : list) Redirect(entry);
    }
    template <class T> static void Redirect(T& value) {
        if constexpr (HasFields<T>) {
            Redirector inner;
            value.Fields(inner);
        }
    }
};

struct FieldCopier {
    const std::vector<void*>& from;
    std::size_t next = 0;
    template <class F> void operator()(std::string_view, F& field) {
        field = *static_cast<const F*>(from[next++]);
        Redirector::Redirect(field);
    }
};

template <class T> void CopyFields(T& from, T& to) {
    FieldPlaces places;
    from.Fields(places);
    FieldCopier copier{places.places};
    to.Fields(copier);
}

} // namespace Engine::Detail
