#pragma once

#include "core/message/RecordReceiver.h"
#include "gui/widget/GUIEdit.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/LoginRecords.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/ModelTurner.h"

// Makes the role of the account: the player chooses a calling, which belongs to one people, and how the role looks, and
// gives it a name.
class CreateRoleUI final : public GameManager,
                           public LayoutWindow,
                           public RecordReceiver,
                           public Singleton<CreateRoleUI>
{
public:
    void SetUp() override;
    void Step() override;

    // Shows the window, with a warrior that has no name yet.
    void Begin();

private:
    // What can be chosen, in the order of the window.
    enum class Feature
    {
        HairStyle,
        HairColor,
        FaceShape,
        Portrait
    };

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override { Name->SetEdit(false); }
    void OnAnswer(const RoleAnswer& answer);

    void ChooseCalling(size_t calling);
    void ShowPeople(size_t people);
    void Dress();
    void Explain(std::string_view area, std::string_view words, const char* textKey);
    void ShowTooltip(const UI::IGUIElement& button);

    uint32_t GetFeature(Feature feature) const;
    void SetFeature(Feature feature, uint32_t value);
    void StepFeature(Feature feature, int32_t step);
    void ChooseAnyFeatures();
    void ShowFeatures();
    uint32_t GetModel() const;
    bool HasSpecialHair() const; // which has only one colour

    void Create();
    void Complain(const char* textKey);

    RoleRecord Role;
    bool IsAsked = false; // the server, for this role
    UI::ElementRef<UI::GUIEdit> Name;
    UI::ElementRef<> NameHint; // over the field, while it is empty
    ModelTurner Turner;
};
