/*
 * Shows the wallet's gold as a running number with the income below it. Build() makes the whole
 * plate and its parts; from then on Update() chooses each frame between the drain and the wallet
 * as the source of the number. Only the display is changed here, never the economy. OpenHole()
 * swaps the plate's graphics for a void picture, while the nodes stay active, so the number's
 * place remains usable as a target.
 */
#include "hud/GoldPlate.h"

#include "engine/canvas/Layout.h"
#include "garden/Garden.h"
#include "garden/GardenTally.h"
#include "hud/GoldVoidHole.h"
#include "kit/CounterText.h"
#include "kit/PixelSprites.h"
#include "kit/UiKit.h"
#include "kit/UiSprites.h"
#include "pickups/PickupSink.h"
#include "run/EconomyManager.h"
#include "run/Homeward.h"
#include "text/NumberFormat.h"

namespace Marrowvane {

namespace {

constexpr float Top = 9, TextLeft = 54, IncomeInterval = 0.25f;
constexpr Color PlateDark{0.16f, 0.19f, 0.2f}, IncomeInk{1, 0.86f, 0.35f}, CoinInk{1, 0.8f, 0.25f};

std::string Income(double gold) { return "+" + NumberFormat::Short(gold) + "/s"; }

} // namespace

GoldPlate* GoldPlate::Build(Node* panel, EconomyManager* economy) {
    Node* node = Node::CreateRect("GoldPlate", panel);
    auto* element = node->Add<LayoutElement>();
    // Equal minimum and preferred heights, with no flexible height, keep the layout from
    // stretching or squeezing the plate.
    element->minHeight = element->preferredHeight = Height;
    element->flexibleWidth = 1;
    element->flexibleHeight = 0;
    auto* image = node->Add<Image>();
    UiSprites::Paint(image, UiSprites::SkinPanelInset(), PixelSprites::Inset(), PlateDark);
    image->takesPointers = false;

    auto* plate = node->Add<GoldPlate>();
    plate->economy = economy;
    Node* box = Node::CreateRect("Coin", node);
    UiKit::Hang(*box, {0, 1}, {15, -15}, {30, 30});
    Sprite* skin = UiSprites::SkinCoin();
    plate->coin = PixelIcon::Fit(box, skin ? skin : PixelSprites::Dot(), 3);
    if (!skin) plate->coin->SetColor(CoinInk);

    const float line = UiFonts::LineHeight(TextRole::Heading), fineLine = UiFonts::LineHeight(UiFonts::Fine());
    plate->goldText = UiKit::MakeText(node, {}, TextRole::Heading, TextAnchor::UpperLeft, UiKit::TitleInk);
    Node& gold = plate->goldText->GetNode();
    gold.name = "Gold";
    gold.SetAnchors({0, 1}, {1, 1});
    gold.SetPivot({0, 0.5f});
    gold.SetOffsetMin({TextLeft, -Top - line});
    gold.SetOffsetMax({-15, -Top});
    plate->counter = gold.Add<CounterText>();
    // Punch() and GoldVoidHole::Attach() look for the sink on this very node, so it has to stay
    // with the number.
    gold.Add<PickupSink>();
    // Starts at the present amount instead of counting up from 0.
    plate->counter->Jump(economy ? economy->Gold() : 0);

    plate->incomeText = UiKit::MakeText(node, Income(0), UiFonts::Fine(), TextAnchor::UpperLeft, IncomeInk);
    Node& income = plate->incomeText->GetNode();
    income.name = "GoldPerSecond";
    UiKit::Hang(income, {0, 1}, {TextLeft, -Top - line}, {228, fineLine});
    if (economy) economy->OnGoldChanged.Add(plate, &GoldPlate::OnGoldChanged);
    return plate;
}

void GoldPlate::Punch() {
    if (auto* sink = goldText->GetNode().Get<PickupSink>()) sink->Punch();
}

// A load or a new run shows its gold at once.
void GoldPlate::OnGoldChanged(double gold) {
    // Other changes wait for Update(), which sets the counter's goal. The economy can't be null
    // here, as the handler is added only when there is one.
    if (economy->Restoring()) counter->Jump(gold);
}

void GoldPlate::BeginDrain(float seconds) {
    if (!economy) return;
    drainStart = Time::Real();
    // The lower limit also keeps ShowDrain() from dividing by 0.
    drainSeconds = std::max(0.05f, seconds);
    drainFrom = economy->Gold();
}

void GoldPlate::OpenHole(bool open) {
    // The hole is made at the first opening; closing before that creates nothing.
    if (open && !hole) hole = GoldVoidHole::Attach(&GetNode(), TextRect());
    if (hole) hole->SetOpen(open);
    for (Graphic* part : std::initializer_list<Graphic*>{Get<Image>(), coin, goldText, incomeText}) part->SetEnabled(!open);
}

void GoldPlate::Update() {
    const double now = Time::Real();
    if (Draining()) ShowDrain(now);
    else if (economy) counter->Set(std::max(0.0, economy->Gold() - GardenTally::HeldGold()));
    ShowIncome(now);
}

void GoldPlate::ShowDrain(double now) {
    const double t = (now - *drainStart) / drainSeconds;
    if (t >= 1) drainStart.reset();
    else counter->Jump(Round((1 - t * t) * drainFrom));
}

void GoldPlate::ShowIncome(double now) {
    if (Homeward::DrivesHops()) return incomeText->SetEnabled(false);
    if (now - incomeAt < double(IncomeInterval)) return;
    incomeAt = now;
    const double income = Garden::Instance ? Round(Garden::Instance->LandingGoldPerSecond()) : 0;
    // The text is rebuilt only for a new rounded value. The first 0 needs no writing, since
    // Build() has already put it there.
    if (income == incomeShown) return;
    incomeShown = income;
    incomeText->SetText(Income(income));
}

} // namespace Marrowvane
