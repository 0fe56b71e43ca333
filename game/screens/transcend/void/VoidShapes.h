#pragma once

#include "engine/canvas/TextGraphic.h"
#include "kit/TT.h"
#include "text/UiFonts.h"

#include <array>
#include <string>

namespace Marrowvane {

// The plain shapes of the void's boxes and dialogs. Places are canvas units from the top left corner of the parent; none of
// them takes a press.
struct VoidShapes {
    static constexpr int Texel = 3;  // canvas units a texel

    static Node* Pinned(Node* parent, std::string name);
    static Image* Fill(Node* parent, std::string name, Color32 tone);
    static void Place(Node& node, float x, float y, float w, float h);
    static void PlaceTexels(Node& node, const TexelRect& r);
    // Texts.
    static Vec2 OnCanvas(Vec2 texel) { return {Texel * Round(texel.x), -Texel * Round(texel.y)}; }
    static void Write(Label& label, std::string_view text, Color32 tone, Vec2 texel, bool on);
    // Where a label begins whose letters stand there.
    static int TopFor(TextRole role, int baseline) { return baseline - RoundToInt(UiFonts::Baseline(role) / Texel); }
    static int WidthOf(Label& label) { return CeilToInt(label.PreferredWidth() / float(Texel)); }  // in texels
    static void Show(Node& node, bool on) { if (node.ActiveSelf() != on) node.SetActive(on); }
    // Pictures.
    static RawImage* Picture(Node* parent, std::string name, Texture* texture);
    static Texture* DustGlyph();  // white, for any tone
    // Every second texel of the ink: what lies below it steps back.
    static Texture* MakeVeil();
    static void PlaceVeil(RawImage& image, const TexelRect& r, int screenH);
};

// The outline of a rectangle.
class VoidEdges {
public:
    void Make(Node* parent, const std::string& name, Color32 tone);
    void Place(float x, float y, float w, float h, float thickness = VoidShapes::Texel);
    void PlaceTexels(const TexelRect& r, int thickness = 1);
    void SetTone(Color32 tone) { for (Image* side : sides) side->SetColor(tone); }
    void Show(bool on) { for (Image* side : sides) VoidShapes::Show(side->GetNode(), on); }

private:
    std::array<Ref<Image>, 4> sides;
};

// A box of ink with a rim and a shadow.
class VoidFrame {
public:
    void MakeBack(Node* parent);
    void MakeRim(Node* parent) { rim.Make(parent, "Rim", TT::Paper); }  // apart, for what lies between
    void Make(Node* parent) { MakeBack(parent), MakeRim(parent); }
    void Place(float x, float y, float w, float h);

private:
    VoidEdges shadow, rim;
    Ref<Image> back;
};

} // namespace Marrowvane
