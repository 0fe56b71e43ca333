#pragma once

// Every case begins in a clean process: no scenes, no routines, a data folder of its own, chance from a fixed seed.
// The startup of a game, if any, tells the engine about it first.
int RunTests(int argc, char** argv, void (*startup)());
