#pragma once
#include "Engine.h"

namespace Marrowvane {

// Warns once of flashing pictures. It stays until the player confirms it, and the game waits.
class PhotosensitivityNotice final : public Component {
public:
    static constexpr int CanvasOrder = 32500;

    static bool Showing();  // the notice, or the choice of a language before it
    static void Init();
    static void ShowIfNeeded();

    void Created() override { instance = this; }
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    void Build();
    void Press();  // of the button, or of a key in its place
    void Confirm();

    static inline Ref<PhotosensitivityNotice> instance;
    double cameUp = Time::Real();
};

} // namespace Marrowvane
