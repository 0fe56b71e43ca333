// The texts of the settings' choices, and which of them a language has.
#include "platform/GameSettings.h"
#include "text/Loc.h"

namespace Marrowvane {

using Texts = std::vector<std::string>;

const Texts& GameSettings::LabelSet::Texts() {
    if (version != Loc::Version()) {
        version = Loc::Version();
        texts.clear();
        for (const char* key : keys) texts.push_back(Loc::T(key));
    }
    return texts;
}

const Texts& GameSettings::PerfPresetLabels() {
    static LabelSet set{"settings.perf.quality", "settings.perf.performance", "settings.perf.saver"};
    return set.Texts();
}
const Texts& GameSettings::FontChoiceLabels() { static LabelSet set{"settings.font.pixel", "settings.font.readable"}; return set.Texts(); }
const Texts& GameSettings::ShakeLabels() { static LabelSet set{"settings.shake.off", "settings.shake.half", "settings.shake.full"}; return set.Texts(); }
const Texts& GameSettings::VibrationLabels() { static LabelSet set{"settings.shake.off", "settings.shake.half", "settings.shake.full"}; return set.Texts(); }
const Texts& GameSettings::TextSizeLabels() {
    static LabelSet set{"settings.text_size.normal", "settings.text_size.large", "settings.text_size.huge"};
    return set.Texts();
}
const Texts& GameSettings::MotionLabels() { static LabelSet set{"settings.motion.full", "settings.motion.less", "settings.motion.off"}; return set.Texts(); }
const Texts& GameSettings::DamageNumberLabels() {
    static LabelSet set{"settings.damage_numbers.all", "settings.damage_numbers.big", "settings.damage_numbers.off"};
    return set.Texts();
}
const Texts& GameSettings::EffectAmountLabels() {
    static LabelSet set{"settings.debris.less", "settings.debris.normal", "settings.debris.more"};
    return set.Texts();
}
const Texts& GameSettings::SurfaceTierLabels() { static LabelSet set{"settings.tier.a", "settings.tier.b", "settings.tier.c"}; return set.Texts(); }
const Texts& GameSettings::NumberNotationLabels() { static LabelSet set{"settings.notation.normal", "settings.notation.sci"}; return set.Texts(); }

bool GameSettings::ReadableFontFor(std::string_view languageCode) {
    const Loc::LangInfo* info = Loc::Info(languageCode);
    if (!info || info->readableGroup.empty()) return false;
    return FontChoice() == -1 ? info->readableDefault : FontChoice() == 1;
}

} // namespace Marrowvane
