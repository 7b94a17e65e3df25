#pragma once

#include "gui/widget/GUIScrollBar.h"

namespace UI
{
class GUITree;

// A row of a tree. Its second frame, below the first in the texture, shows while it is open or hovered.
class GUITreeNode final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::TreeNode; }

    GUITree* GetTree() const { return Tree; }
    GUITreeNode* GetParentNode() const { return ParentNode; } // null at the top
    const std::vector<GUITreeNode*>& GetChildNodes() const { return ChildNodes; }
    bool IsExpanded() const { return Expanded; }
    void SetExpanded(bool expanded);
    void SetExpandedAll(bool expanded);

    bool OnEvent(const GUIEvent& event) override;

protected:
    void Render(const View& view) const override;

private:
    friend class GUITree;

    GUITree* Tree = nullptr;
    GUITreeNode* ParentNode = nullptr;
    std::vector<GUITreeNode*> ChildNodes;
    bool Expanded = false, Hovered = false;
};

// Rows that open to show others below them.
class GUITree final : public IGUIElement
{
public:
    GUIElementType GetType() const override { return GUIElementType::TreeControl; }

    GUITreeNode& AddNode(GUITreeNode* parent, float width, float height);
    const std::vector<GUITreeNode*>& GetTopNodes() const { return TopNodes; }
    GUITreeNode* GetSelected() const { return Selected; } // clicked last; null for none
    void SetSelected(GUITreeNode* node) { Selected = node; }
    // The user ids from the selected node up to the top.
    std::vector<int32_t> GetSelectedPath() const;
    void CollapseAll();

    GUIScrollBar& GetScrollBar(); // made when it is first asked for
    void Layout();

    void RemoveChild(IGUIElement& child) override;
    bool OnEvent(const GUIEvent& event) override;

protected:
    bool ClipsChildren() const override { return true; }
    std::optional<GUIPoint> GetChildShift(const IGUIElement& child) const override;

private:
    std::vector<GUITreeNode*> TopNodes;
    GUITreeNode* Selected = nullptr;
    GUIScrollBar* ScrollBar = nullptr;
};
}
