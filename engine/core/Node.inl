#pragma once

namespace Engine {
namespace Detail {

// The components of exactly one class, in the order of creation, also those on inactive nodes.
std::span<Component* const> Instances(const ComponentType& type);
// The classes that are this one or derived from it, as far as components of them were made.
std::span<const ComponentType* const> Kinds(const ComponentType& type);
Component* FindFirst(const ComponentType& type, bool inactive);
void FindAll(const ComponentType& type, bool inactive, std::vector<Component*>& found);

} // namespace Detail

template <class T> T* Component::Get() const { return node->Get<T>(); }

template <class T> T* Node::Get() const {
    for (Component* component : components)
        if (component->Is<T>() && !component->Gone()) return static_cast<T*>(component);
    return nullptr;
}

template <class T> T* Node::InParents(bool inactive) const {
    for (const Node* node = this; node; node = node->parent)
        if (inactive || node->activeInTree)
            if (T* found = node->Get<T>()) return found;
    return nullptr;
}

template <class T> T* Node::InChildren(bool inactive) const {
    if (!inactive && !activeInTree) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const Node* child : children)
        if (T* found = child->InChildren<T>(inactive)) return found;
    return nullptr;
}

template <class T> void Node::AllInChildren(std::vector<T*>& found, bool inactive) const {
    if (!inactive && !activeInTree) return;
    for (Component* component : components)
        if (component->Is<T>() && !component->Gone()) found.push_back(static_cast<T*>(component));
    for (const Node* child : children) child->AllInChildren(found, inactive);
}

template <class T> std::vector<T*> Node::AllInChildren(bool inactive) const {
    std::vector<T*> found;
    AllInChildren(found, inactive);
    return found;
}

template <class T> T* FindFirst(bool inactive) { return static_cast<T*>(Detail::FindFirst(TypeOf<T>(), inactive)); }

template <class T> std::vector<T*> FindAll(bool inactive) {
    std::vector<Component*> components;
    Detail::FindAll(TypeOf<T>(), inactive, components);
    std::vector<T*> found;
    found.reserve(components.size());
    for (Component* component : components) found.push_back(static_cast<T*>(component));
    return found;
}

} // namespace Engine
