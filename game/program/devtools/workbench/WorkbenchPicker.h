/*
 * Declares the picker window as a plain class that its owner builds into a canvas. One callback is
 * held at a time, and each Open replaces it.
 */
#pragma once

#include "devtools/ToolParts.h"
#include "devtools/workbench/WorkbenchImage.h"

#include <functional>
#include <string>

namespace Marrowvane {

// Lets a developer choose one of many pictures by its name.
class WorkbenchPicker {
public:
    // Limits the rows made for one search, not the matches counted.
    static constexpr int MostRows = 150;

    void Build(Node& canvas, WorkbenchImages& choices);
    void Open(std::string_view title, std::function<void(const WorkbenchImage&)> chosen);
    void Close() { veil->SetActive(false); }
    // Also answers before Build, when there is no veil yet; Close needs one.
    bool IsOpen() const { return veil && veil->ActiveSelf(); }

private:
    void List();
    void AddRow(const WorkbenchImage& image, int row);

    // Not owned: the choices given to Build must outlive the picker.
    WorkbenchImages* images = nullptr;
    std::string title;
    std::function<void(const WorkbenchImage&)> chosen;
    Ref<Node> veil, rows;
    Ref<Label> heading;
    Ref<TextField> search;
    Ref<ScrollView> scroll;
};

} // namespace Marrowvane
