#include "title/art/TitleLookSettings.h"

namespace Marrowvane {
namespace {

// Within its limits; what is no number becomes the usual value.
template <class T> void Bound(T& value, double low, double high, T usual) {
    value = std::isfinite(value) ? T(Clamp(double(value), low, high)) : usual;
}

void Bound(Color& c) {
    for (float* channel : {&c.r, &c.g, &c.b}) Bound(*channel, 0, 1, 0.f);
    c.a = 1;
}

void Bound(TitleWaveLayerSettings& layer, const TitleWaveLayerSettings& usual) {
    TitleFruitWaveMath::Layer& wave = layer.wave;
    Bound(wave.crest, 95, 190, usual.wave.crest);
    Bound(wave.valley, 110, 210, usual.wave.valley);
    Bound(wave.valleyX, 0, 384, usual.wave.valleyX);
    Bound(wave.valleyWidth, 30, 160, usual.wave.valleyWidth);
    Bound(wave.waveHeight, 0.2, 2, 1.0);
    Bound(wave.waveWidth, 0.5, 2, 1.0);
    Bound(wave.waveShift, -192, 192, 0.0);
    Bound(wave.drift, 0, 2, usual.wave.drift);
    if (wave.pattern == TitleFruitWaveMath::Pattern::Unknown) wave.pattern = usual.wave.pattern;
    Bound(layer.look.light, 0, 1.3, usual.look.light);
    Bound(layer.look.saturation, 0, 1, usual.look.saturation);
    Bound(layer.look.fog, 0, 1, usual.look.fog);
}

void Bound(TitleWaveSettings& waves) {
    const TitleWaveSettings usual;
    Bound(waves.speed, 4, 24, usual.speed);
    Bound(waves.pileHeight, -16, 16, usual.pileHeight);
    Bound(waves.depth, 0.4, 1.6, usual.depth);
    Bound(waves.hamsterX, 90, 280, usual.hamsterX);
    waves.hamsterScale = waves.hamsterScale > 1 ? 2 : 1;
    Bound(waves.jumpInterval, 6, 18, usual.jumpInterval);
    Bound(waves.jumpHeight, 25, 70, usual.jumpHeight);
    Bound(waves.fragmentAmount, 0.5, 2, usual.fragmentAmount);
    Bound(waves.airJumpMinHeight, 1, 80, usual.airJumpMinHeight);
    Bound(waves.airJumpMaxHeight, 1, 80, usual.airJumpMaxHeight);
    if (waves.airJumpMinHeight > waves.airJumpMaxHeight) std::swap(waves.airJumpMinHeight, waves.airJumpMaxHeight);
    for (std::size_t i = 0; i < waves.layers.size(); ++i) Bound(waves.layers[i], usual.layers[i]);
}

} // namespace

TitleLookSettings TitleLookSettings::SanitizedCopy() const {
    const TitleLookSettings usual;
    TitleLookSettings look = *this;
    Bound(look.logoX, -40, 40, usual.logoX);
    Bound(look.logoLift, -8, 20, usual.logoLift);
    Bound(look.rayStrength, 0, 1, usual.rayStrength);
    Bound(look.rayLength, 40, 260, usual.rayLength);
    Bound(look.rayWidth, 0.01, 0.2, usual.rayWidth);
    Bound(look.raySway, 0, 12, usual.raySway);
    Bound(look.rayRotationPeriod, 0, 600, usual.rayRotationPeriod);
    Bound(look.glowStrength, 0, 0.5, usual.glowStrength);
    Bound(look.rayOrigin.x, 0, 384, usual.rayOrigin.x);
    Bound(look.rayOrigin.y, 0, 216, usual.rayOrigin.y);
    Bound(look.patternOpacity, 0, 1, usual.patternOpacity);
    Bound(look.patternSpeed, -24, 24, usual.patternSpeed);
    for (Color* color : {&look.rayColor, &look.baseColor, &look.topColor, &look.bottomColor, &look.patternColor}) Bound(*color);
    Bound(look.waves);
    return look;
}

} // namespace Marrowvane
