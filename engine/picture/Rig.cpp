/*
 * Plays keyframed clips on the child nodes of every enabled rig. AdvanceAll lets a rig choose its
 * state from triggers and switches, puts the parts of the old clip back to rest when the state
 * changes, and then poses the new one. Poses are offsets from the rest pose, which is recorded
 * when a part is first looked up. Triggers last until the end of the next AdvanceAll, switches
 * until they are set otherwise.
 */
#include "engine/picture/Rig.h"

#include "engine/core/Maths.h"
#include "engine/core/Time.h"
#include "engine/picture/Renderer.h"

#include <algorithm>

namespace Engine {
namespace {

std::vector<Rig*>& Live() {
    // Never destroyed, so that a rig disabled while the program ends can still take itself off the
    // list.
    static auto& rigs = *new std::vector<Rig*>;
    return rigs;
}

bool Holds(const std::vector<std::string>& names, std::string_view name) { return std::ranges::find(names, name) != names.end(); }

} // namespace

void Rig::Enabled() { Live().push_back(this); }
void Rig::Disabled() { std::erase(Live(), this); }

void Rig::SetSwitch(std::string_view name, bool value) {
    // Leaving early when nothing changes keeps each name in the list at most once.
    if (value == GetSwitch(name)) return;
    if (value) on.emplace_back(name);
    else std::erase(on, name);
}
bool Rig::GetSwitch(std::string_view name) const { return Holds(on, name); }
void Rig::Trigger(std::string_view name) {
    if (!Holds(triggered, name)) triggered.emplace_back(name);
}

std::string_view Rig::Playing() const { return playing >= 0 ? std::string_view(states[std::size_t(playing)].clip) : std::string_view(); }

// Triggers come first, then a triggered clip that is still running, then the first state whose
// switch condition holds. -1 means that none fits.
int Rig::Choose() {
    const auto clipOf = [&](const State& state) {
        return std::ranges::find(clips, state.clip, &Clip::name);
    };
    for (std::size_t i = 0; i < states.size(); ++i)
        if (states[i].trigger && std::erase(triggered, states[i].condition)) {
            playing = -1;  // begins anew, also after itself
            return int(i);
        }
    if (playing >= 0 && states[std::size_t(playing)].trigger) {
        const auto clip = clipOf(states[std::size_t(playing)]);
        // A triggered state holds for one length of its clip, even if that clip loops. If the clip
        // is missing, it gives way at once.
        if (clip != clips.end() && time < clip->length) return playing;
    }
    for (std::size_t i = 0; i < states.size(); ++i) {
        const std::string& condition = states[i].condition;
        if (states[i].trigger) continue;
        // An empty condition holds without any switch, so such a state belongs last. "!walk" holds
        // while the switch "walk" is off.
        if (condition.empty() || (condition[0] == '!' ? !GetSwitch(std::string_view(condition).substr(1)) : GetSwitch(condition))) return int(i);
    }
    return -1;
}

// A clip asks for its parts in the same order in every frame, so it's mostly the one behind the last.
Rig::Part* Rig::Find(const std::string& name) {
    for (std::size_t i = 0; i < parts.size(); ++i) {
        // Begins behind the last hit and wraps round, so each part is tried once.
        found = found + 1 < parts.size() ? found + 1 : 0;
        if (Part& part = parts[found]; part.name == name) return part.node ? &part : nullptr;
    }
    Node* node = GetNode().Find(name);
    // A name without a node is stored as well, which spares searching the tree for it again.
    // Adding may move the list, so a pointer returned earlier must not be used after another Find.
    parts.push_back({name, node, {}, 0, {1, 1}});
    if (!node) return nullptr;
    parts.back().position = node->LocalPosition();
    parts.back().angle = node->LocalAngle();
    parts.back().scale = node->LocalScale();
    return &parts.back();
}

void Rig::Rest(const Clip& clip) {
    // Tracks without keys are passed over because Show never moves their parts. Sprites set by a
    // track stay as they are.
    for (const Track& track : clip.tracks)
        if (const Part* part = track.keys.empty() ? nullptr : Find(track.part)) {
            part->node->SetLocalPosition(part->position);
            part->node->SetLocalAngle(part->angle);
            part->node->SetLocalScale(part->scale);
        }
}

void Rig::Show(const Clip& clip) {
    // With length 2, time 5 shows 1 in a looping clip and the end pose at 2 in another. A length
    // of zero avoids the division and shows time 0.
    const float at = clip.loop && clip.length > 0 ? float(std::fmod(time, double(clip.length))) : float(std::min(time, double(clip.length)));
    for (const Track& track : clip.tracks) {
        const Part* part = Find(track.part);
        if (!part) continue;
        if (!track.keys.empty()) {
            std::size_t next = 0;
            while (next < track.keys.size() && track.keys[next].at <= at) ++next;
            // The keys must be sorted by time. Before the first and after the last one both
            // references name the same key, and the share becomes 0.
            const Key &a = track.keys[next ? next - 1 : 0], &b = track.keys[std::min(next, track.keys.size() - 1)];
            const float share = b.at > a.at ? (at - a.at) / (b.at - a.at) : 0;
            const Vec2 moved = Lerp(a.position, b.position, share);
            part->node->SetLocalPosition(part->position + Vec3(moved));
            part->node->SetLocalAngle(part->angle + Lerp(a.angle, b.angle, share));
            part->node->SetLocalScale(part->scale * Lerp(a.scale, b.scale, share));
        }
        const Picture* picture = nullptr;
        // The last entry that has been reached wins; before the first one the sprite is left
        // alone.
        for (const Picture& each : track.pictures)
            if (each.at <= at) picture = &each;
        if (picture)
            if (auto* renderer = part->node->Get<SpriteRenderer>()) renderer->SetSprite(picture->sprite);
    }
}

void Rig::AdvanceAll() {
    // Nothing called in this loop may enable or disable a rig, as that would change the list under
    // it.
    for (Rig* rig : Live()) {
        if (rig->Gone()) continue;  // its parts read as none already
        // The old state is read first, because Choose resets it when a trigger fires; a state that
        // triggers itself again thus counts as a change.
        const int before = rig->playing, next = rig->Choose();
        const auto clipOf = [&](int state) {
            return state < 0 ? rig->clips.end() : std::ranges::find(rig->clips, rig->states[std::size_t(state)].clip, &Clip::name);
        };
        if (next != rig->playing) {
            // Without this, parts that the new clip does not move would stay where the old one
            // left them.
            if (const auto clip = clipOf(before); clip != rig->clips.end()) rig->Rest(*clip);
            rig->playing = next;
            rig->time = 0;
        } else {
            rig->time += double(Time::Delta()) * double(rig->speed);
        }
        if (const auto clip = clipOf(next); clip != rig->clips.end()) rig->Show(*clip);
    }
    // Triggers that no state knows are forgotten.
    for (Rig* rig : Live()) rig->triggered.clear();
}

} // namespace Engine
