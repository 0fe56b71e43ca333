#pragma once

#include "effects/DebrisBits.h"
#include "effects/DebrisColors.h"

#include <array>
#include <vector>

namespace Marrowvane {

// How the skin of a killed fruit flies apart along the wipe: brittle ones break cell by cell, others shed bits from the front
// or burst once. All of a kill is planned at once and carried out as its time comes.
class KillDebris {
public:
    explicit KillDebris(DebrisBits& bits) : bits(bits) { jobs.reserve(MostJobs); }
    void Plan(const DebrisColors& colors, Vec2 origin, float delay, bool rapid, float speed);
    void Step();
    void Clear() { jobs.clear(); }
    int Planned() const { return int(jobs.size()); }

private:
    static constexpr std::size_t MostJobs = 4096;
    struct Kill {
        DebrisColors colors;
        Vec2 origin;
        double start = 0;
        float reach = 12, speed = 1;  // of the wipe
        bool soft = false;
        float amount = 1, debris = 1, gleam = 1, white = 1;
        Rect view;
    };
    enum class What : std::uint8_t { Cell, Front, Burst };
    struct Job {
        double at;
        What what;
        std::uint8_t kill;
        Vec2 cell;
        float chance = 0;  // of the cell: the same at every kill
        int step = 0;
    };

    void Add(const Job& job) { if (jobs.size() < MostJobs) jobs.push_back(job); }
    void PlanCells(std::uint8_t index, float size);
    void PlanFront(std::uint8_t index, int steps, float seconds);
    void PlanBurst(std::uint8_t index);
    void BreakCell(const Kill& kill, Vec2 cell, float chance);
    void BreakCellSoftly(const Kill& kill, Vec2 cell, Vec2 away);
    void ShedFront(const Kill& kill, int step);
    void ShedOne(const Kill& kill, Vec2 at, Vec2 way, int number);
    void Burst(const Kill& kill);
    void Ripple(const Kill& kill);

    DebrisBits& bits;
    std::vector<Job> jobs;  // in no order
    std::array<Kill, 4> kills;
    std::uint8_t next = 0;
};

} // namespace Marrowvane
