/*
 * Holds the text keys that the hamster may say and picks among them by stage. Of gives the rules
 * and lines of an occasion from a table built once, and Pick draws one of its lines; Idle, Cycle
 * and Enter give the keys for their own moments. Chance, cooldown and life are only stored here,
 * not applied. IsPrattle goes by the spelling of a key alone, so the name given to a new key
 * decides whether it counts as prattle.
 */
#include "companion/DiVirLines.h"

#include <array>

namespace Marrowvane {

const DiVirLines::Occasion& DiVirLines::Of(Group group) {
    using enum Group;
    // Built at the first call and kept, so the returned reference stays valid. The views point at
    // string literals, which last as long as the program.
    static const auto occasions = [] {
        std::array<Occasion, std::size_t(Count)> all;
        // The lists go by stage, so an empty one has to be written as {} to reach a later stage or
        // the life at the end. The two pulls do so to live 90 seconds instead of 12.
        const auto set = [&](Group which, float chance, float cooldown, Keys first, Keys second = {}, Keys third = {}, Keys fourth = {}, float life = 12) {
            all[std::size_t(which)] = {chance, cooldown, life, {std::move(first), std::move(second), std::move(third), std::move(fourth)}};
        };
        set(Honey, 0.4f, 100, {"divir.re.honey1", "divir.re.honey2", "divir.re.honey3"}, {"divir.p1.re.honey"}, {"divir.p2.re.honey"}, {"divir.p3.re.honey"});
        set(HoneyMiss, 0.5f, 160, {"divir.re.honey_miss"});
        set(Jar, 0.4f, 150, {"divir.re.jar"});
        set(Sword, 0.4f, 150, {"divir.re.sword"});
        set(Portal, 0.4f, 150, {"divir.re.portal"});
        set(Crepe, 0.5f, 120, {"divir.re.crepe", "divir.re.crepe2"}, {}, {"divir.p2.re.crepe"});
        set(Fast, 0.35f, 200, {"divir.re.fast"});
        set(PotFull, 0.6f, 300, {"divir.re.potfull"}, {}, {"divir.p2.re.potfull"});
        set(Wall, 0.45f, 180, {"divir.re.wall1", "divir.re.wall2"}, {"divir.p1.re.wall"}, {"divir.p2.re.wall"}, {"divir.p3.re.wall"});
        set(Crowd, 0.5f, 180, {"divir.re.crowd"});
        set(Boss, 0.5f, 80, {"divir.re.boss1", "divir.re.boss2", "divir.re.boss3"}, {"divir.p1.re.boss", "divir.p1.re.boss2"},
            {"divir.p2.re.boss", "divir.p2.re.boss2"}, {"divir.p3.re.boss"});
        set(Sweep, 0.3f, 240, {"divir.re.sweep"}, {"divir.p1.re.sweep"}, {"divir.p2.re.sweep"});
        set(Run, 0.5f, 0, {"divir.re.run1", "divir.re.run2", "divir.re.run3", "divir.re.run4"}, {"divir.p1.re.run"}, {"divir.p2.re.run"});
        set(BoonBig, 0.6f, 120, {"divir.re.boon_big"});
        set(Boon, 0.2f, 180, {"divir.re.boon"});
        set(PullLegend, 0.6f, 120, {"divir.re.legend"}, {}, {}, {}, 90);
        set(Pull, 0.25f, 180, {"divir.re.pull"}, {}, {}, {}, 90);
        set(Harvest, 0.08f, 240, {"divir.re.harvest"});
        set(Golden, 0.35f, 180, {"divir.re.golden"});
        set(Flip, 0.5f, 80, {"divir.re.flip1", "divir.re.flip2", "divir.re.flip3"}, {"divir.p1.re.flip"}, {"divir.p2.re.flip"});
        set(FlipMiss, 0.5f, 160, {"divir.re.flip_miss"});
        set(Merge, 0.2f, 160, {"divir.re.merge", "divir.re.merge2"});
        set(Away, 1, 400, {"divir.re.away"}, {"divir.p1.re.away"}, {"divir.p2.re.away"});
        set(Back, 1, 0, {"divir.re.back"}, {"divir.p1.re.back"}, {"divir.p2.re.back"}, {"divir.p3.re.back"});
        set(Pet, 1, 0, {"hamster.touch", "divir.pet.ticklish", "divir.pet.hehe", "divir.pet.soft", "divir.pet.purr"}, {"divir.p1.pet.warm", "divir.p1.pet.again"},
            {"divir.p2.pet.tickle", "divir.p2.pet.purr"}, {"divir.p3.pet.heh", "divir.p3.pet.nice"});
        set(PetMany, 1, 60, {"divir.pet.many"}, {}, {"divir.p2.pet.many"}, {"divir.p3.pet.many"});
        set(Lift, 0.4f, 15, {"divir.lift.air", "divir.lift.high", "divir.lift.letgo", "divir.lift.wee", "divir.lift.gently"}, {"divir.p1.lift.before"},
            {"divir.p2.lift.high", "divir.p2.lift.wee"}, {"divir.p3.lift.high"});
        set(Drop, 0.4f, 15, {"divir.drop.dizzy", "divir.drop.home", "divir.drop.land", "divir.drop.safe", "divir.drop.again"}, {"divir.p1.drop.soft"},
            {"divir.p2.drop.land", "divir.p2.drop.dizzy"}, {"divir.p3.drop.bump"});
        set(Bump, 0.5f, 30, {"divir.bump.through", "divir.bump.sorry", "divir.bump.oops"}, {}, {"divir.p2.bump.move"});
        return all;
    }();
    // Count is the size of the table and not an occasion, so it must stay last and never be asked
    // for.
    return occasions[std::size_t(group)];
}

// Stages above 3 say nothing; stage has to be 0 or more, as it is used as an index.
std::string_view DiVirLines::Pick(Group group, int stage, Mulberry& chance) {
    if (stage > 3) return {};
    const Keys& own = Of(group).stages[stage];
    // Only stage 1 also draws on the lines of stage 0; otherwise an empty list stands in, so the
    // arithmetic below is the same for each stage.
    const Keys none, &before = stage == 1 ? Of(group).stages[0] : none;
    const std::size_t count = before.size() + own.size();
    // An occasion may have no lines in a stage, as HoneyMiss in stage 2; that must be caught
    // before an index is drawn.
    if (count == 0) return {};
    // The two lists count as one with equal odds. For Honey in stage 1 that is 3 + 1 = 4: 0 to 2
    // take a line of stage 0, 3 takes the stage's own.
    const auto at = std::size_t(chance.Below(int(count)));
    return at < before.size() ? before[at] : own[at - before.size()];
}

// Unlike Pick, this adds nothing by itself: an earlier line that should still be heard is listed
// again, as divir.idle.blub is in stages 1 and 2.
DiVirLines::Keys DiVirLines::Idle(int stage) {
    switch (stage) {
        case 0: return {"hamster.weird.spoon", "hamster.weird.stars", "hamster.weird.bubble", "divir.idle.smell", "divir.idle.blub", "divir.idle.hum",
                        "divir.idle.bite", "divir.idle.shiny", "divir.idle.wrist", "divir.idle.stir", "divir.idle.yawn", "divir.idle.cheeks", "divir.idle.sniff",
                        "divir.idle.cheer", "divir.idle.seed", "divir.idle.clink", "divir.idle.whisker", "divir.idle.taste", "divir.idle.paws", "divir.idle.count"};
        case 1: return {"divir.p1.idle.smell", "divir.p1.idle.bowl", "divir.p1.idle.window", "divir.p1.idle.handle", "divir.p1.idle.morning", "divir.p1.idle.sound",
                        "divir.p1.idle.strong", "divir.p1.idle.stars", "divir.p1.idle.seed", "divir.p1.idle.quiet", "divir.p1.idle.dream", "divir.p1.idle.sweet",
                        "divir.p1.idle.busy", "divir.p1.idle.blanket", "divir.p1.idle.far", "divir.p1.idle.small", "divir.idle.blub", "divir.idle.hum",
                        "divir.idle.stir", "divir.idle.smell"};
        case 2: return {"divir.p2.idle.warm", "divir.p2.idle.sleepy", "divir.p2.idle.smell", "divir.p2.idle.fruit", "divir.p2.idle.morning", "divir.p2.idle.window",
                        "divir.p2.idle.hungry", "divir.p2.idle.jam", "divir.p2.idle.hands", "divir.p2.idle.quiet", "divir.p2.idle.home", "divir.p2.idle.far",
                        "divir.p2.idle.seed", "divir.idle.blub"};
        case 3: return {"divir.p3.idle.warm", "divir.p3.idle.home", "divir.p3.idle.morning", "divir.p3.idle.nom", "divir.p3.idle.sleepy", "divir.p3.idle.sniff",
                        "divir.p3.idle.stars", "divir.p3.idle.cozy"};
        default: return {};
    }
}

// Stage 0 has no such lines and falls to the default.
DiVirLines::Keys DiVirLines::Cycle(int stage) {
    switch (stage) {
        case 1: return {"divir.p1.cycle.start", "divir.p1.cycle.light", "divir.p1.cycle.short", "divir.p1.cycle.berry", "divir.p1.cycle.quick", "divir.p1.cycle.together"};
        case 2: return {"divir.p2.cycle.again", "divir.p2.cycle.go", "divir.p2.cycle.human", "divir.p2.cycle.empty", "divir.p2.cycle.quick"};
        case 3: return {"divir.p3.cycle.start", "divir.p3.cycle.go", "divir.p3.cycle.human", "divir.p3.cycle.again"};
        default: return {};
    }
}

std::string_view DiVirLines::Enter(int stage) {
    // The index is the stage, so each entry has to keep its place.
    constexpr std::string_view Lines[] = {"", "divir.p1.enter", "divir.p2.enter", "divir.p3.enter"};
    return stage >= 0 && stage < int(std::size(Lines)) ? Lines[stage] : "";
}

bool DiVirLines::IsPrattle(std::string_view key) {
    const auto begins = [&](std::string_view start) { return key.starts_with(start); };
    // The size is tested first, so that key[7] and key[8] exist. divir.p1.re.honey passes by its
    // digit and dot, divir.pet.many fails here but passes by its prefix below, and divir.p2.enter
    // is ruled out by its ending.
    const bool ofStage = begins("divir.p") && key.size() > 8 && key[7] >= '0' && key[7] <= '9' && key[8] == '.' && !key.ends_with(".enter");
    return ofStage || begins("hamster.") || begins("divir.pet.") || begins("divir.idle.") || begins("divir.re.")
        || begins("divir.lift.") || begins("divir.drop.") || begins("divir.bump.");
}

} // namespace Marrowvane
