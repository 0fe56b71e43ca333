#pragma once

#include "Engine.h"

namespace Marrowvane {

class MiniFruitController;

// The minion from which all others are cloned. It lies under an inactive node and never runs.
MiniFruitController* BuildMiniFruitTemplate();

} // namespace Marrowvane
