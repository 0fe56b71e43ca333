#pragma once
// Small values that outlive the program, by key. Main thread only.

#include <string>
#include <string_view>

namespace Engine::Preferences {

int GetInt(std::string_view key, int missing = 0);
float GetFloat(std::string_view key, float missing = 0);
std::string GetText(std::string_view key, std::string_view missing = {});
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();

// Asks for a write at the end of this frame, beside the game; quitting writes too. One that fails is tried again.
void Flush();
void WriteIfAsked();  // by the frame
// Writes now; false when the file could not be written.
bool Write();
// Reads the file of the data folder again. Called at the start of a run and by tests. A damaged file is put aside; one that
// may not be read is never written over.
void Reload();

} // namespace Engine::Preferences
