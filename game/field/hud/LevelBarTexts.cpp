// The texts around the bar of hit points.

#include "engine/core/Ease.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "bonus/CrepeDimension.h"
#include "hud/LevelHpBarController.h"
#include "hud/PurchaseRowLayout.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "run/Homeward.h"
#include "run/LevelController.h"
#include "run/PlayfieldBounds.h"
#include "surfaces/SurfaceRenderer.h"
#include "text/Loc.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr Color BossTagColor{196 / 255.f, 44 / 255.f, 52 / 255.f}, BossTagInk{1, 243 / 255.f, 230 / 255.f};
constexpr Color DpsCalm{1, 1, 1}, DpsWarm{1, 0.92f, 0.45f}, DpsHot{1, 0.62f, 0.25f}, DpsBlaze{1, 0.32f, 0.2f};
constexpr float Texel = UiMotion::Texel, BossTagHeight = 27, BossTagPad = 6, BossGap = 9, BeforeBossLess = 12, LeastDpsReserve = 102, DpsGap = 5 * Texel, NamePopSeconds = 0.45f;
constexpr double DpsInterval = 0.15;

} // namespace

void LevelHpBarController::RefreshTexts() {
    // During a wipe the surface may name a level other than the fruit's current one; name and boss
    // tag then follow the surface, while the number still follows the fruit.
    const LevelDef* uncovered = SurfaceRenderer::Instance ? SurfaceRenderer::Instance->ChainDisplayLevel() : nullptr;
    const std::string name = uncovered ? uncovered->DisplayName() : fruit->CurrentLevelName();
    const LevelDef* level = fruit->CurrentLevel();
    const bool boss = uncovered ? uncovered->isBoss : level && level->isBoss && !CrepeDimension::Active() && !fruit->SeedMode();
    const bool numbered = !CrepeDimension::Active() && !fruit->SeedMode() && !fruit->InPreview();
    const bool widthChanged = number.SetTarget(numbered ? fruit->LevelIndex() + 1 : 0), bossChanged = boss != bossShown;
    // The order matters: ShowBoss sets `bossOffset`, LayOutPrefix places the name by it and by the
    // number's width, and FitName measures the room that is left.
    if (bossChanged) ShowBoss(boss);
    if (bossChanged || widthChanged || fullName.empty()) LayOutPrefix();
    if (bossChanged || widthChanged || name != fullName) {
        fullName = name;
        // A new name starts from the present width of the damage, so a wide value from an earlier
        // fruit no longer takes room from it.
        dpsSeen = dpsWidth;
        FitName();
    }
    RefreshHp();
    RefreshReward();
}

void LevelHpBarController::RefreshHp() {
    // Rounded up, so a fruit with 0.3 hit points left reads 1 and not 0.
    const double left = std::max(0.0, std::ceil(fruit->CurrentHp())), most = fruit->MaxHp();
    if (left == hpShown && most == maxShown) return;
    hpShown = left;
    maxShown = most;
    hpText->SetText(NumberFormat::Short(left) + " / " + NumberFormat::Short(most));
}

void LevelHpBarController::RefreshReward() {
    if (Homeward::NoRewards() || CrepeDimension::Active()) {
        rewardText->SetText({});
        rewardWidth = 0;
        // Makes the comparison below fail once rewards return, so the text is written again even
        // for the same amount.
        jamShown = -1;
        return;
    }
    const double jam = double(fruit->JamReward());
    // A fruit eaten again that pays practically the full amount is shown like a first one.
    const bool reclear = fruit->IsReclear() && fruit->ReclearJamFactor() < 0.999f;
    if (jam == jamShown && reclear == reclearShown) return;
    jamShown = jam;
    reclearShown = reclear;
    rewardText->SetText(Loc::F(reclear ? "level.reward.jam_reclear" : "level.reward.jam", NumberFormat::Short(jam)));
    // Covered() needs this width, since the line may be wider than the bar.
    rewardWidth = rewardText->PreferredWidth();
}

// --- The name line: number, boss tag, name; the damage a second at its right end ---

void LevelHpBarController::ShowBoss(bool boss) {
    bossShown = boss;
    // Built with the first boss; until then there is no tag and the offset stays 0.
    if (boss && !bossTag) BuildBossTag();
    bossOffset = 0;
    if (!bossTag) return;
    bossTag->SetActive(boss);
    if (!boss) return;
    const float width = UiMotion::SnapUp(bossTagText->PreferredWidth() + 2 * BossTagPad);
    const TextRole fine = UiFonts::Fine();
    const float rim = UiFonts::Readable(Loc::Lang()) ? 2 * Texel : 0;  // smooth letters fill their height
    bossTag->SetSizeDelta({width, std::max(BossTagHeight, float(UiFonts::PixelOf(fine) * (UiFonts::Ascent(fine) + 1))) + rim});
    bossOffset = width + BossGap - BeforeBossLess;  // a plate needs less room than letters beside letters
}

void LevelHpBarController::BuildBossTag() {
    Image* plate = UiKit::MakeImage(&nameText->GetNode(), "BossTag", PixelSprites::PlateFlat(), BossTagColor);
    plate->SetType(Image::Type::Sliced);
    bossTag = &plate->GetNode();
    bossTag->SetAnchor({0, 0});
    bossTag->SetPivot({0, 0});
    bossTagText = UiKit::MakeText(bossTag, Loc::T("level.boss_tag"), UiFonts::Fine(), TextAnchor::MiddleCenter, BossTagInk);
    bossTagText->GetNode().Stretch();
}

void LevelHpBarController::LayOutPrefix() {
    // The tag is a child of the name and is placed back from it. A width of 60 gives an offset of
    // 60 + 9 − 12 = 57 and an x of −69, so the tag ends 9 units, BossGap, before the name.
    if (bossTag) bossTag->SetAnchoredPosition({-bossOffset - BeforeBossLess, Texel});
    nameText->GetNode().SetAnchoredPosition({number.Width() + bossOffset + LevelNumber::Left, 0});
}

void LevelHpBarController::FitName() {
    // Room for the widest usual damage, so that the name doesn't jump as it grows.
    if (dpsReserve <= 0) dpsReserve = std::max(LeastDpsReserve, std::ceil(dpsText->Measure("1.23Qa/s").x) + Texel);
    // The same sum as the name's x in LayOutPrefix; if one changes, so must the other.
    const float left = LevelNumber::Left + number.Width() + bossOffset;
    // The 6 is the damage text's inset from the bar's end. A bar of 600 with the name starting at
    // 100 and a reserve of 102 leaves 600 − 100 − 6 − 102 = 392.
    float room = barWidth - left - 6 - std::max(dpsReserve, dpsSeen + DpsGap);
    const auto tooLong = [&] { return nameText->PreferredWidth() > room; };
    // Starts over from the full name in the usual letters, then gives way step by step: finer
    // letters, the damage moved aside, the narrowest letters, and last a cut with dots. `tooLong`
    // reads `room` by reference, so the later checks include what the damage gave up.
    nameText->SetText(fullName);
    SetNameRole(TextRole::Small);
    if (tooLong()) SetNameRole(UiFonts::Fine());
    // Then the damage steps aside, over the field.
    dpsAside = Clamp(UiMotion::SnapUp(nameText->PreferredWidth() - room), 0.f, RoomBeside());
    room += dpsAside;
    dpsText->GetNode().SetAnchoredPosition({dpsAside - 6, 0});
    if (tooLong()) SetNameRole(NarrowestRole());
    if (tooLong()) UiKit::CutLine(nameText, std::string(nameText->GetText()), room, "...");
    // PaintDps lets the damage grow up to this edge.
    nameRight = left + std::min(nameText->PreferredWidth(), std::max(room, 0.f));
}

// In some languages the smallest letters are no narrower than others, and the condensed ones are.
TextRole LevelHpBarController::NarrowestRole() const {
    // Measuring really applies the role to the label, so `nameRole` must be put back before
    // returning; otherwise SetNameRole could skip a change that is needed.
    const auto width = [&](TextRole role) { return UiFonts::Apply(nameText, role)->PreferredWidth(); };
    const TextRole narrowest = width(TextRole::Label) < width(TextRole::Caption) ? TextRole::Label : TextRole::Caption;
    UiFonts::Apply(nameText, nameRole);
    return narrowest;
}

// From the bar's right end to the panel.
float LevelHpBarController::RoomBeside() const {
    // Screen pixels, turned into the bar's units by its world scale on the next line. Never
    // negative, which keeps the range of FitName's clamp in order.
    const float free = PlayfieldBounds::VisibleFieldFrac.Right() * float(Screen::Width()) - GetNode().WorldRect().Right();
    return std::max(0.f, UiMotion::SnapDown(free / GetNode().WorldScale().x - DpsGap));
}

void LevelHpBarController::SetNameRole(TextRole role) {
    if (role == nameRole) return;
    nameRole = role;
    UiFonts::Apply(nameText, role);
    // The outline depends on the role as well, so it is renewed with the letters.
    UiFonts::Outline(nameText, TextOutline, role);
}

void LevelHpBarController::PopName(double now) {
    const float t = float(now - namePopAt) / NamePopSeconds;
    // Starts at 0.6, overshoots a little and settles at 1, where it stays once the time is over or
    // with reduced motion.
    const float scale = t < 1 && !UiMotion::Reduced() ? 0.6f + 0.4f * Ease::OutBack(t) : 1;
    if (nameText->GetNode().LocalScale().x != scale) nameText->GetNode().SetLocalScale(scale);
}

// --- Damage a second ---

void LevelHpBarController::RefreshDps(double now) {
    const bool shown = !Homeward::DrivesHops();
    if (dpsText->EnabledSelf() != shown) dpsText->SetEnabled(shown);
    if (!shown) return;
    if (now - dpsAt >= DpsInterval) {
        dpsAt = now;
        const double dps = Round(fruit->DamagePerSecond());
        // Worked out even if the damage is unchanged, because the fruit's hit points may have
        // changed.
        dpsRatio = fruit->MaxHp() > 0 ? float(dps / fruit->MaxHp()) : 0;
        if (dps != dpsShown) {
            dpsShown = dps;
            const std::string text = NumberFormat::Short(dps) + "/s";
            dpsText->SetText(text);
            dpsWidth = dpsText->Measure(RowLayout::Eights(text)).x;  // the next digits may be wider
            // `dpsSeen` only rises here, so the name is fitted again for a wider number but not
            // for a narrower one: after 90, a width of 84 changes nothing and 96 refits.
            if (dpsWidth > dpsSeen + 0.5f) {
                dpsSeen = dpsWidth;
                FitName();
            }
        }
    }
    // Runs on each call, not just at the interval, so that the trembling stays smooth.
    PaintDps(now);
}

// The larger the share of the fruit that goes in a second, the hotter it looks; in the end it grows and trembles.
void LevelHpBarController::PaintDps(double now) {
    const float r = dpsRatio;
    Color color = DpsBlaze;
    float growth = 0, wobble = 0, rate = 0;
    if (r < 0.01f) color = Lerp(DpsCalm, DpsWarm, Clamp01(r / 0.01f));
    else if (r < 0.05f) color = Lerp(DpsWarm, DpsHot, (r - 0.01f) / 0.04f);
    else if (r < 0.2f) {
        // At a ratio of 0.125 `u` is 0.5: the colour lies halfway between hot and blaze, growth is
        // 0.025 and wobble 0.06.
        const float u = (r - 0.05f) / 0.15f;
        color = Lerp(DpsHot, DpsBlaze, u);
        growth = 0.05f * u;
        wobble = 0.04f + 0.04f * u;
        rate = 8;
    } else {
        // At 0.6 `u` is 0.5, so growth is 0.175 and wobble 0.125. From a ratio of 1 upwards both
        // stay at their greatest, 0.25 and 0.15.
        const float u = Clamp01((r - 0.2f) / 0.8f);
        growth = 0.1f + 0.15f * u;
        wobble = 0.1f + 0.05f * u;
        rate = 14;
    }
    float scale = 1 + growth;
    if (wobble > 0 && !UiMotion::Reduced()) scale += wobble * float(std::sin(double(rate) * now));
    // As far as there is room beside the name and below the screen's edge.
    const float room = std::min((barWidth + dpsAside - 6 - nameRight - DpsGap) / std::max(dpsWidth, 1.f),
                                (NameLineHeight + nameTopMargin) / UiFonts::LineHeight(TextRole::Small));
    // Lack of room stops growth but doesn't shrink the text: a room of 1.1 cuts 1.3 down to 1.1,
    // and one of 0.9 still allows 1. The dips of the trembling below 1 pass through.
    scale = std::min(scale, std::max(1.f, room));
    dpsText->SetColor(Color32(color));
    if (dpsText->GetNode().LocalScale().x != scale) dpsText->GetNode().SetLocalScale(scale);
}

} // namespace Marrowvane
