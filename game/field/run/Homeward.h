#pragma once

#include "Engine.h"

namespace Marrowvane {

// The way home, as the rest of the game knows it: how far the run is on it, and what the field leaves alone meanwhile.
// The one who leads it (story/HomewardDirector) derives from this.
class Homeward : public Component {
public:
    enum class Phase { Off, Forward, Seed, Invite, Pouch, Return, Final, Ending };
    static Phase Now() { return leader ? leader->phase : Phase::Off; }

    static bool Active() { return Now() != Phase::Off; }
    static bool DiVirLeft() { return leader && leader->hamsterLeft; }  // the hamster is gone, and with it all life, until the next cycle
    static bool Quiet() { return Now() > Phase::Forward || DiVirLeft(); }  // nothing new happens on the field
    static bool NoRewards() { return Quiet(); }
    static bool SilencesMusic() { return Now() > Phase::Seed || DiVirLeft(); }
    static bool HandRests() { return Now() == Phase::Invite || Now() == Phase::Pouch || Now() == Phase::Ending; }  // it has nothing to do on the field
    static bool DrivesHops() { return Now() > Phase::Pouch; }  // it alone makes the cutlery hop, but for the player's hand
    static double ReturnLandingDamage() { return leader ? leader->LandingDamage() : 0; }

protected:
    void Lead() { leader = this; }
    virtual double LandingDamage() const = 0;

    Phase phase = Phase::Off;
    bool hamsterLeft = false;

private:
    static inline Ref<Homeward> leader;
};

} // namespace Marrowvane
