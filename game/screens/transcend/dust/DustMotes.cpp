/*
 * Throws small glyphs from a spot, lets them hang and then bends them home along curves. Build
 * makes the nodes once, hidden, and has to come first; Launch claims free motes and gives each an
 * equal share of the sum; Step moves the live ones and hands each share to the callback on
 * landing. The live flag divides the work: Launch takes only motes without it, Step only those
 * with it.
 */
#include "transcend/dust/DustMotes.h"

#include "kit/TT.h"
#include "kit/UiMotion.h"
#include "transcend/void/VoidGlyphs.h"

namespace Marrowvane {
namespace {

constexpr float SpraySeconds = 0.25f, FlySeconds = 0.55f, Stagger = 0.07f;
constexpr float Fan = 1.2f;  // radians to either side
constexpr float SlowestSpray = 260, FastestSpray = 480, ArcHeight = 160, ArcSway = 30;
constexpr int Glyph = int(std::size(VoidGlyphs::Dust)), Side = Glyph + 2;

// The glyph of dust with an outline.
Texture* PaintMote() {
    // Answers false outside the glyph, so the loops may run one texel past each edge, where the
    // outline needs room.
    const auto lit = [](int x, int y) { return x >= 0 && y >= 0 && x < Glyph && y < Glyph && VoidGlyphs::Dust[std::size_t(y)][std::size_t(x)] == '#'; };
    std::vector<Color32> texels;
    for (int y = -1; y <= Glyph; ++y)
        for (int x = -1; x <= Glyph; ++x) {
            Color32 color = lit(x, y) ? TT::Paper : Color32();
            // Walks the 3 by 3 neighbourhood, 0 being up-left and 4 the texel itself, and stops at
            // the first colour; a lit texel thus stays Paper.
            for (int near = 0; near < 9 && !color.a; ++near)
                if (lit(x + near % 3 - 1, y + near / 3 - 1)) color = TT::Ink;
            texels.push_back(color);
        }
    Texture* texture = Texture::Create(Side, Side);
    texture->UploadTopFirst(texels);
    return texture;
}

Node* Put(Node& canvas, const char* name, float size) {
    Node* node = Node::CreateRect(name, &canvas);
    node->SetAnchor({0, 0});
    node->SetSizeDelta({size, size});
    node->SetActive(false);
    return node;
}

} // namespace

void DustMotes::Build(Node& canvas) {
    constexpr std::pair<Color32, float> Trail[] = {{TT::Mid, 9}, {TT::Deep, 6}};
    picture = PaintMote();
    for (Mote& mote : motes) {
        mote.view = Put(canvas, "Mote", UiMotion::Texel * Side);
        auto* image = mote.view->Add<RawImage>();
        image->SetTexture(picture);
        image->takesPointers = false;
        for (std::size_t i = 0; i < mote.trail.size(); ++i) {
            mote.trail[i] = Put(canvas, "Trail", Trail[i].second);
            auto* square = mote.trail[i]->Add<Image>();
            square->SetColor(Trail[i].first);
            square->takesPointers = false;
            mote.trail[i]->MoveToBack();
        }
    }
}

void DustMotes::Show(const Mote& mote, bool on) {
    mote.view->SetActive(on);
    for (const auto& square : mote.trail) square->SetActive(on);
}

float DustMotes::Launch(Vec2 from, double sum) {
    // A sum of 99 gives log10(100) * 2 + 3 = 7 motes; the clamp keeps it from 3 to 12.
    const int count = Clamp(RoundToInt(std::log10(sum + 1) * 2 + 3), 3, int(motes.size()));
    int launched = 0;
    for (Mote& mote : motes) {
        if (mote.live || launched == count) continue;
        const float angle = (Random::Value() * 2 - 1) * Fan, speed = Random::Range(SlowestSpray, FastestSpray);
        mote.live = true;
        mote.homing = false;
        mote.since = Time::Real();
        mote.value = sum / count;
        // Each mote hangs 0.07 s longer than the one before, so they land one after another.
        mote.spraySeconds = SpraySeconds + Stagger * float(launched++);
        mote.from = from;
        mote.speed = Vec2{std::sin(angle), std::cos(angle)} * speed;
        mote.last.fill(UiMotion::Snap(from));
        Show(mote, true);
    }
    return SpraySeconds + Stagger * float(count) + FlySeconds;
}

// It is thrown out, slows down and hangs.
Vec2 DustMotes::Spray(const Mote& mote, float age) {
    const float t = std::min(age, SpraySeconds);
    // The speed falls with 1 - 3.6t, to a tenth at the cap of 0.25 s. By then the mote has gone
    // 0.1375 of its speed, 66 units at 480.
    return mote.from + mote.speed * (t - 1.8f * t * t);
}

void DustMotes::Step(Vec2 home, const std::function<void(double value)>& arrive) {
    for (Mote& mote : motes) {
        if (!mote.live) continue;
        const auto age = float(Time::Real() - mote.since);
        // The exchange lets this run once per flight. Turn and bend are fixed then, but home is
        // read afresh in each step, so the curve still ends at a home that moves.
        if (age >= mote.spraySeconds && !std::exchange(mote.homing, true)) {
            mote.turn = Spray(mote, age);
            mote.bend = {(home.x + mote.turn.x) / 2 + Random::Range(-ArcSway, ArcSway), std::max(home.y, mote.turn.y) + ArcHeight};
        }
        const float way = (age - mote.spraySeconds) / FlySeconds;
        if (way >= 1) {
            // Freed before the callback, so that Flying() no longer counts this mote inside it.
            mote.live = false;
            Show(mote, false);
            arrive(mote.value);
            continue;
        }
        std::shift_right(mote.last.begin(), mote.last.end(), 1);
        mote.last[0] = UiMotion::Snap(mote.homing ? Bezier(mote.turn, mote.bend, home, SmoothStep(0, 1, way)) : Spray(mote, age));
        mote.view->SetAnchoredPosition(mote.last[0]);
        for (std::size_t i = 0; i < mote.trail.size(); ++i) mote.trail[i]->SetAnchoredPosition(mote.last[i + 1]);
    }
}

} // namespace Marrowvane
