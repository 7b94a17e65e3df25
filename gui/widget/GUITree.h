#pragma once

#include "gui/widget/GUIRow.h"
#include "gui/widget/GUIScrollArea.h"

namespace UI
{
class GUITree;

// A row of a tree. Its second frame, below the first in the texture, shows while it is open or under the pointer.
class GUITreeNode final : public GUIRow
{
public:
    GUIElementType GetType() const override { return GUIElementType::TreeNode; }

    GUITree* GetTree() const { return Tree; }
    GUITreeNode* GetParentNode() const { return ParentNode; } // null at the top
    const std::vector<GUITreeNode*>& GetChildNodes() const { return ChildNodes; }
    bool IsExpanded() const { return Expanded; }
    void SetExpanded(bool expanded); // its tree is laid out afterwards
    void SetExpandedAll(bool expanded);

private:
    friend class GUITree;

    void Render(const View& view) const override;
    void OnClicked(const GUIEvent& release) override;

    GUITree* Tree = nullptr;
    GUITreeNode* ParentNode = nullptr;
    std::vector<GUITreeNode*> ChildNodes;
    bool Expanded = false;
};

// Rows that open to show others below them. All are children of the tree itself.
class GUITree final : public GUIScrollArea
{
public:
    GUIElementType GetType() const override { return GUIElementType::TreeControl; }

    GUITreeNode& AddNode(GUITreeNode* parent, float width, float height); // null for one at the top
    const std::vector<GUITreeNode*>& GetTopNodes() const { return TopNodes; }
    GUITreeNode* GetSelected() const { return Selected.Get(); } // clicked last; null for none
    void SetSelected(GUITreeNode* node) { Selected = node; }
    // The user ids from the selected node up to the top.
    std::vector<int32_t> GetSelectedPath() const;
    void CollapseAll();
    void Layout(); // after nodes were opened, closed or given another height

    void RemoveChild(IGUIElement& child) override;
    bool OnEvent(const GUIEvent& event) override;

private:
    float GetContentHeight() const override { return ContentHeight; }
    void Place(GUITreeNode& node, bool shown);

    std::vector<GUITreeNode*> TopNodes;
    ElementRef<GUITreeNode> Selected;
    float ContentHeight = 0;
};
}
