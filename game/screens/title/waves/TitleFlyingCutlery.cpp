/*
 * Lets one piece of cutlery at a time leap along an arc from under the middle wave and fall back
 * into it. Build loads the drawings and the display; after that Step decides by the clock of the
 * waves when to leap, tests the water and ends the flight, while Render only shows the pose of the
 * moment. A flight stores its start time, not its position, so PoseAt can work out the pose for
 * any age.
 */
#include "title/waves/TitleFlyingCutlery.h"

#include "engine/core/Assets.h"
#include "title/art/TitleLayout.h"
#include "title/waves/TitleFruitWaves.h"

#include <numbers>

namespace Marrowvane {

void TitleFlyingCutlery::Build() {
    constexpr int seed = 9173;
    chance = Mulberry(std::uint32_t(TitleFruitWaves::RandomSeed + seed));
    for (const char* piece : {"fork", "spatula", "knife", "kunai", "machete"}) {
        auto* texture = Assets::Load<Texture>(std::string("Art/Cutlery/") + piece);
        arts.push_back(TitlePixels::Read(texture, true));
        arts.back().MakeSprite(texture, "Title Flying Cutlery");
    }
    display = waves.MakeDisplay("Title Flying Cutlery", TitleFruitWaves::FlightOrder, waves.ClipMaterial());
}

void TitleFlyingCutlery::Leap() {
    const TitleWaveSettings& settings = waves.Settings();
    if (!waves.MiddleVisible() || !settings.flyingCutlery || arts.empty()) return;
    const auto draw = [&] { return chance.NextDouble(); };
    // The draw has to stay below 1, or the index would run past the last drawing.
    const TitlePixels* art = &arts[std::size_t(draw() * double(arts.size()))];
    TitleFruitWaveMath::Flight motion{};
    // With hamsterX at 100 and draws of 0.5, the leap starts at 100 + 50 + 40 = 190 and ends at
    // 190 - 110 - 37.5 = 42.5, so it goes to the left.
    motion.startX = std::min(360.0, double(settings.hamsterX) + 50 + draw() * 80);
    motion.endX = std::max(22.0, motion.startX - 110 - draw() * 75);
    motion.duration = 2.5 + draw() * 0.5;
    motion.height = double(settings.jumpHeight);
    motion.startAngle = std::numbers::pi;
    motion.turns = -1.15;
    // The heights of both ends stay unset here, as PoseAt fills them in. An infinite previous gap
    // counts as under water, so the first pixel above the surface is an exit.
    flight = {motion, art, waves.Clock(), std::numeric_limits<double>::infinity()};
    Schedule();
}

// Between 0.8 and 1.2 times the interval, counted from the leap itself and not from the landing:
// an interval of 10 gives 8 to 12 seconds.
void TitleFlyingCutlery::Schedule() { nextJump = waves.Clock() + (chance.NextDouble() * 0.4 + 0.8) * double(waves.Settings().jumpInterval); }

// Both ends of the way lie under the wave, wherever it is by now.
TitleFruitWaveMath::Pose TitleFlyingCutlery::PoseAt(double age) const {
    TitleFruitWaveMath::Flight now = flight->motion;
    const int radius = CeilToInt(flight->art->Diagonal() / 2);
    now.startY = TitleFruitWaveMath::SubmergedWaveY(now.startX, radius, waves.MiddleSurface());
    now.endY = TitleFruitWaveMath::SubmergedWaveY(now.endX, radius, waves.MiddleSurface());
    return TitleFruitWaveMath::FlightPose(now, age);
}

void TitleFlyingCutlery::Step() {
    if (!waves.MiddleVisible() || !waves.Settings().flyingCutlery) {
        Drop();
        // The next leap keeps moving away while the cutlery is hidden, so none is overdue when it
        // comes back.
        return Schedule();
    }
    if (flight) {
        // Tested before the flight may end, with the age held at the duration, so a dive in the
        // last step still splashes.
        TestWater();
        if (waves.Clock() - flight->started <= flight->motion.duration) return;
        Drop();
    }
    if (waves.Clock() >= nextJump) Leap();
}

// Splashes where the piece's own pixels leave or enter the water, as seen on this screen.
void TitleFlyingCutlery::TestWater() {
    const Camera* view = waves.View();
    const double pixels = view ? double(view->PixelRect().height) : 0;
    const double scale = pixels >= 1 ? pixels / TitleLayout::ReferenceHeight : 4;
    // The left edge of a view centred on the reference width; it is negative when the view is
    // wider.
    const double left = view ? TitleLayout::ReferenceWidth / 2 - double(view->Aspect()) * TitleLayout::ReferenceHeight / 2 : 0;
    const TitlePixels& art = *flight->art;
    const auto gap = TitleFruitWaveMath::SpriteSurfaceGap(PoseAt(std::min(flight->motion.duration, waves.Clock() - flight->started)), art.W, art.H,
                                                          [&](int column, int row) { return art.Opaque(column, row); }, waves.MiddleSurface(), scale, left);
    const auto crossing = TitleFruitWaveMath::WaterCrossing(std::exchange(flight->previousGap, gap.gap), gap.gap);
    if (crossing == TitleFruitWaveMath::Crossing::None) return;
    ++(crossing == TitleFruitWaveMath::Crossing::Exit ? exitSplashes : entrySplashes);
    waves.fragments.Splash(gap.x);
}

void TitleFlyingCutlery::Render() {
    // Without a flight the default pose is invisible, so the flight is only read below when there
    // is one.
    const auto pose = flight ? PoseAt(waves.Clock() - flight->started) : TitleFruitWaveMath::Pose{};
    const bool shown = waves.Shows(waves.Settings().flyingCutlery && pose.visible);
    display->SetEnabled(shown);
    if (shown) waves.SetPose(display, flight->art->sprite, pose);
}

} // namespace Marrowvane
