#pragma once
// A small run with its field: a camera, a spawner, and forks of 7 × 17 texels.

#include "engine/picture/Camera.h"
#include "engine/picture/Sprite.h"
#include "cutlery/CutleryInstance.h"
#include "cutlery/CutlerySpawner.h"
#include "cutlery/CutleryTemplate.h"
#include "run/PlayfieldBounds.h"
#include "tests/run/SmallRun.h"

namespace Marrowvane {

class Field : public SmallRun {
protected:
    static constexpr double FrameSeconds = 1.0 / 60;

    void SetUp() override {
        SmallRun::SetUp();
        camera = Node::Create("Camera")->Add<Camera>();
        camera->main = true;
        PlayfieldBounds::PlayfieldRect = {-6, -4, 12, 8};
        Sprite* fork = Sprite::Create(Texture::Create(7, 17), {0.5f, 0.5f}, 36);
        for (CutleryDef& def : cutlery.tiers) def.sprite = fork;
        Node* node = Node::Create("Spawner");
        node->SetActive(false);
        spawner = node->Add<CutlerySpawner>();
        spawner->cutlery = &cutlery;
        spawner->cutleryPrefab = BuildCutleryTemplate();
        node->SetActive(true);
        Play(FrameSeconds);
    }

    static void Play(double seconds) {
        for (double end = Time::Now() + seconds - FrameSeconds / 2; Time::Now() < end;) Frame::Step(FrameSeconds);
    }
    static void PlayUntilLanded(const CutleryInstance& piece) {
        for (int frame = 0; frame < 300 && !piece.IsGrounded(); ++frame) Frame::Step(FrameSeconds);
    }
    static CutleryInstance& Piece(std::size_t index = 0) { return *CutleryInstance::Active.at(index); }
    static Vec2 PlaceOf(const CutleryInstance& piece) { return piece.GetNode().Position().XY(); }
    // The player owns this many forks.
    void OwnForks(int count) {
        run.upgrades->LoadLevels({{"fork", count - 1}}, {});
        spawner->Reconcile(nullptr, false);
    }

    Camera* camera = nullptr;
    CutlerySpawner* spawner = nullptr;
};

} // namespace Marrowvane
