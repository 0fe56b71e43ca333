/*
 * Gives a painted canvas a node and an image of its own. The owner paints through the CrepeCanvas
 * base and then calls one of the Show methods, which place the node, upload the picture and switch
 * the image on. Until the first Show the image is disabled.
 */
#include "bonus/slam/SlamSprite.h"

#include "engine/canvas/Graphic.h"
#include "bonus/slam/SlamLayout.h"
#include "kit/UiMotion.h"

namespace Marrowvane {

SlamSprite::SlamSprite(const char* name, Node& parent) : CrepeCanvas(std::string("CrepeSlam ") + name) {
    view = Node::CreateRect(name, &parent)->Add<RawImage>();
    view->takesPointers = false;
    view->SetEnabled(false);
    GetNode().SetAnchor({0, 0});
}

SlamSprite::~SlamSprite() {
    if (view) Destroy(&view->GetNode());
}

Node& SlamSprite::GetNode() const { return view->GetNode(); }
bool SlamSprite::Visible() const { return view && view->EnabledSelf(); }

void SlamSprite::Show(float alpha) {
    Upload();
    view->SetTexture(Picture());
    view->SetWindow(Window());
    view->SetRenderAlpha(Clamp01(alpha));
    if (!view->EnabledSelf()) view->SetEnabled(true);
}

void SlamSprite::SetAlpha(float alpha) { view->SetRenderAlpha(Clamp01(alpha)); }

void SlamSprite::Hide() {
    if (Visible()) view->SetEnabled(false);
}

void SlamSprite::ShowScaled(Vec2 pivot, Vec2 at, float degrees, bool onScreen) {
    const float scale = SlamLayout::Scale();
    Node& node = GetNode();
    node.SetPivot(pivot);
    node.SetLocalAngle(degrees);
    node.SetSizeDelta(Vec2{float(Width()), float(Height())} * UiMotion::Texel * scale);
    // A place counted from the parent gets just its y flipped; on the screen, ToScreen also takes
    // the height into account.
    node.SetAnchoredPosition(onScreen ? SlamLayout::ToScreen(at) : Vec2{at.x, -at.y} * scale);
    // Shows with an alpha of 1, so a caller that fades calls SetAlpha afterwards.
    Show();
}

} // namespace Marrowvane
