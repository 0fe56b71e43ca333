/*
 * Copies a node with its components and everything below it. Both forms of Clone get an inactive
 * copy from CopyInactive and then hand it to Lifecycle::MatchTree. While the copy is made, each
 * original is linked to its twin through Objects; the Copier's destructor takes these links away
 * again.
 */
#include "engine/core/Lifecycle.h"
#include "engine/core/Rectangle.h"
#include "engine/core/Scene.h"

namespace Engine {

// Makes a copy of a tree in three passes: the nodes and components, each known as the twin of its original; the authored
// fields, whose references then lead to the twins; the callbacks.
struct Node::Copier {
    std::vector<Object*> originals;

    void Pair(Object& original, Object& copy) {
        Objects::SetTwin(original, &copy);
        originals.push_back(&original);
    }

    Node* CopyNodes(const Node& from, Node* parent) {
        Node* copy = new Node(from.name);
        Pair(const_cast<Node&>(from), *copy);
        copy->layer = from.layer;
        copy->localPosition = from.localPosition;
        copy->localAngle = from.localAngle;
        copy->localScale = from.localScale;
        copy->activeSelf = from.activeSelf;
        copy->activeInTree = false;  // until everything is in place
        copy->Enter(parent, parent ? parent->scene : Scenes::Active());
        if (from.rect) {
            copy->MakeRect();
            // The assignment below takes over the original's whole rectangle, but toldSize has to
            // stay the copy's own.
            const Vec2 size = copy->rect->toldSize;
            *copy->rect = *from.rect;
            copy->rect->toldSize = size;
            copy->rect->toTell = true;
            copy->rect->valid = false;
        }
        for (Component* component : from.components)
            if (!component->Gone()) CopyComponent(*component, *copy);
        for (const Node* child : from.children) CopyNodes(*child, copy);
        return copy;
    }

    void CopyComponent(Component& from, Node& to) {
        Component* copy = from.Type().make();
        copy->enabledSelf = from.enabledSelf;
        Lifecycle::Register(*copy, to, from.Type());
        Pair(from, *copy);
    }

    // Needs all nodes and components in place, since a field may refer to one further down the
    // tree. Classes without authored fields keep the defaults they were made with.
    void CopyFields() {
        for (Object* original : originals)
            if (auto* component = dynamic_cast<Component*>(original))
                if (const auto copyFields = component->Type().copyFields)
                    copyFields(*component, static_cast<Component&>(*Objects::GetTwin(*original)));
    }

    ~Copier() {
        // A link left behind would lead a later clone's references to this original into the old
        // copy.
        for (Object* original : originals) Objects::SetTwin(*original, nullptr);
    }
};

Node* Node::Clone(Node* newParent) const {
    Node* copy = CopyInactive(newParent);
    Lifecycle::MatchTree(*copy);
    return copy;
}

Node* Node::Clone(Node* newParent, Vec3 position, float angle) const {
    Node* copy = CopyInactive(newParent);
    // Placed before MatchTree, so that callbacks from there find the node where it belongs.
    copy->SetPosition(position);
    copy->SetAngle(angle);
    Lifecycle::MatchTree(*copy);
    return copy;
}

Node* Node::CopyInactive(Node* newParent) const {
    // Ends with this method and so before MatchTree, whose callbacks may then clone the same tree
    // without meeting old links.
    Copier copier;
    Node* copy = copier.CopyNodes(*this, newParent);
    copier.CopyFields();
    return copy;
}

} // namespace Engine
