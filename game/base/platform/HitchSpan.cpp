/*
 * A span opens with a name, gathers the time between one mark and the next in a string, and is
 * logged and forgotten when closed. The whole program shares one span, so opening another drops
 * the first unlogged.
 */
#include "platform/HitchSpan.h"

namespace Marrowvane {
namespace {

std::string title, steps;  // no title: no span is open
double started = 0, last = 0;  // milliseconds since the start

double Elapsed() { return (Time::Stopwatch() - started) * 1000; }

Routine CloseAfterRender() {
    co_await EndOfFrame();
    HitchSpan::End();
}

} // namespace

void HitchSpan::Open(std::string_view name) {
    title = name;
    steps.clear();
    last = 0;
    started = Time::Stopwatch();
}

void HitchSpan::Note(std::string_view step) {
    if (title.empty()) return;
    const double now = Elapsed();
    // Marks at 3 ms and 10 ms read 3.0 and 7.0.
    steps += fmt::format(" · {} {:.1f}", step, now - last);
    last = now;
}

void HitchSpan::Close() {
    if (title.empty()) return;
    Log::Info("[Span] {} total {:.1f} ms —{}", title, Elapsed(), steps);
    title.clear();
}

void HitchSpan::EndAfterRender(Component* host) {
    if (On && !title.empty() && host && host->ActiveAndEnabled()) host->StartRoutine(CloseAfterRender());
}

} // namespace Marrowvane
