#pragma once

#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/chat/ChatLogic.h"
#include "logic/social/Petitions.h"
#include "logic/social/RelationManager.h"
#include "UILogic/window/ChoiceMenu.h"
#include "UILogic/window/LayoutWindow.h"

// The player's friends and foes, and what he lets them know of himself. Whoever wants to be his friend asks here, too.
class RelationMainUI final : public GameManager,
                             public LayoutWindow,
                             public IRelationEvent,
                             public IChatUIEvent,
                             public Singleton<RelationMainUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void OnShown() override;
    void OnHidden() override { States.Hide(); }
    void Refresh() override;

    void OnRelationsChanged() override { RefreshLater(); }
    void OnRelationAdded(const Relation& relation) override;
    void OnRelationRemoved(const Relation& relation) override;
    void OnRelationWanted(const RelationRequest& request) override;
    void OnRelationAnswer(const RelationAnswer& answer) override;
    void OnChatRecord(const ChatRecord& line) override;

    // Of the tab that is shown.
    std::optional<RelationKind> GetKind() const;
    // Null for what is no row.
    const Relation* FindRelation(const UI::IGUIElement& row) const;
    void AddRow(const Relation& relation);
    void OpenMenu(const Relation& relation);
    void StoreSignature();

    UI::ElementRef<UI::GUITabBar> Tabs;
    UI::ElementRef<UI::GUIContainer> Area;
    std::vector<UI::ElementRef<>> Rows;
    ChoiceMenu States; // how he wants to be seen
    Petitions Wishes;
};
