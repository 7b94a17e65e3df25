/*
 * Shows a hierarchy as a flat column: every node is a child element of the tree itself, and only
 * ParentNode and ChildNodes tell what belongs below what. Layout walks down from TopNodes, stacks
 * the shown nodes and hides those below a closed one. A click toggles a node and sends a notice,
 * on which the tree lays itself out; SetExpanded alone moves nothing.
 */
#include "gui/widget/GUITree.h"

#include "gui/widget/GUIManager.h"

namespace UI
{
void GUITreeNode::SetExpanded(bool expanded)
{
    Expanded = expanded;
    Changed();
}

void GUITreeNode::SetExpandedAll(bool expanded)
{
    SetExpanded(expanded);
    for (GUITreeNode* child : ChildNodes)
    {
        child->SetExpandedAll(expanded);
    }
}

void GUITreeNode::Render(const View& view) const
{
    RenderImage(view, Expanded || IsHovered());
    RenderText(view, FontColor);
}

void GUITreeNode::OnClicked(const GUIEvent&)
{
    SetExpanded(!Expanded);
    if (Tree)
    {
        // Selected before the notice goes out, so whoever hears it finds this node selected.
        Tree->SetSelected(this);
    }
    Notify(GUINotice::NodeToggled);
}

GUITreeNode& GUITree::AddNode(GUITreeNode* parent, float width, float height)
{
    auto& node = GUIManager::Instance().Add<GUITreeNode>(GUIRect::FromEdges(0, 0, width, height), this);
    node.Tree = this;
    node.ParentNode = parent;
    (parent ? parent->ChildNodes : TopNodes).push_back(&node);
    Layout();
    return node;
}

std::vector<int32_t> GUITree::GetSelectedPath() const
{
    std::vector<int32_t> path;
    // Goes upwards, so the top node's id comes last; without a selection the path is empty.
    for (const GUITreeNode* node = GetSelected(); node; node = node->ParentNode)
    {
        path.push_back(node->GetUserID());
    }
    return path;
}

void GUITree::CollapseAll()
{
    Selected = {};
    for (GUITreeNode* node : TopNodes)
    {
        node->SetExpandedAll(false);
    }
    // Needed here, as SetExpandedAll sends no notice.
    Layout();
}

void GUITree::Layout()
{
    ContentHeight = 0;
    for (GUITreeNode* node : TopNodes)
    {
        Place(*node, true);
    }
    Changed();
}

void GUITree::Place(GUITreeNode& node, bool shown)
{
    node.SetVisible(shown);
    if (shown)
    {
        node.SetPosition({0, ContentHeight});
        // A first node 20 high ends at 20, where the next one begins.
        ContentHeight = node.GetLocalRect().Bottom;
    }
    for (GUITreeNode* child : node.ChildNodes)
    {
        // Goes on below closed nodes, too, since everything deeper must be hidden.
        Place(*child, shown && node.Expanded);
    }
}

void GUITree::RemoveChild(IGUIElement& child)
{
    GUIScrollArea::RemoveChild(child);
    auto* node = As<GUITreeNode>(&child);
    if (!node)
    {
        return;
    }
    std::erase(node->ParentNode ? node->ParentNode->ChildNodes : TopNodes, node);
    node->ParentNode = nullptr;
    node->Tree = nullptr;
    // A copy, because removing a node erases it from its parent's list.
    for (GUITreeNode* below : std::vector(node->ChildNodes)) // they would hang from nothing
    {
        below->Close();
    }
    Layout();
}

bool GUITree::OnEvent(const GUIEvent& event)
{
    if (event.Is(GUINotice::NodeToggled))
    {
        Layout();
    }
    return GUIScrollArea::OnEvent(event);
}
}
