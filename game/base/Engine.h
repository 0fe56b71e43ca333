#pragma once
// What every file of the game may use of the engine without naming it.

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Fresh.h"
#include "engine/core/Geometry.h"
#include "engine/core/Log.h"
#include "engine/core/Maths.h"
#include "engine/core/Node.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace Marrowvane {
using namespace Engine;
}
