/*
 * The program's entry hands everything to Startup, then returns 0.
 */
#include "game/Startup.h"

int main() {
    Marrowvane::Startup();
}
