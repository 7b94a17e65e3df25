/*
 * Writes quest texts with links in them and turns clicks on those links back into places. A link
 * carries the name of its spot, and the widget around it the number of the quest; FollowQuestLink
 * needs both to send the player off, and FindQuestLink searches by both.
 */
#include "UILogic/quest/QuestText.h"

#include "gui/text/ColorMarkup.h"
#include "gui/text/TextLayout.h"
#include "gui/widget/IGUIElement.h"
#include "Lib_Base/Inc/Format.h"
#include "platform/Text.h"

#include <algorithm>

namespace
{
// In the order of QuestSpot from Giver on: the casts below count by position, so the two must
// change together.
constexpr std::string_view Spots[] = {"Giver", "Responder", "Target0", "Target1", "Target2", "Target3"};

std::string_view GetName(QuestSpot spot)
{
    return Spots[size_t(spot) - size_t(QuestSpot::Giver)];
}
}

std::u16string PaintQuestText(const std::u16string& text, const char* colour)
{
    return ColorToCode(CQuestConifg::Instance().GetColor(colour)) + text + std::u16string(ResetColorCode);
}

std::u16string MakeQuestLink(const std::u16string& words, QuestSpot spot)
{
    // The bar of a colour code would end the words.
    return Format(u"{%s|%s}", UI::GetPlainText(words), Utf8ToWide(GetName(spot)));
}

std::u16string GetTargetLine(const QuestEntry::Target& target, size_t index)
{
    // The target must have its record; QuestPage stops before the first one without.
    const QuestTargetRecord& config = *target.Config;
    const std::u16string& name = CQuestConifg::Instance().GetTargetText(config.ID);
    const auto spot = QuestSpot(size_t(QuestSpot::FirstTarget) + index);
    return u"- " + (config.CanPathfind ? MakeQuestLink(name, spot) : PaintQuestText(name, "QuestTraceUntracedTarget")) +
           PaintQuestText(Format(u" %u/%d", target.Count, config.TargetCount),
                          target.IsDone ? "QuestTraceCompletedTargetCount" : "QuestTraceIncompletedTargetCount");
}

bool FollowQuestLink(const UI::GUIEvent& event)
{
    // Other events get the end at once, as does clicked text whose name is no spot.
    const auto spot =
        event.Is(UI::GUINotice::TextClicked) ? std::ranges::find(Spots, event.Element->GetName()) : std::end(Spots);
    if (spot == std::end(Spots))
    {
        return false;
    }
    // The link is a child of the text widget, which holds the quest. The third name, at position
    // 2, becomes Giver + 2.
    QstManager::Instance().GoToQuestPlace(uint32_t(event.Element->GetParent()->GetUserID()),
                                          QuestSpot(size_t(QuestSpot::Giver) + size_t(spot - std::begin(Spots))));
    return true;
}

UI::IGUIElement* FindQuestLink(const UI::IGUIElement& area, uint32_t quest, QuestSpot spot)
{
    for (const UI::IGUIElement* child : area.GetChildren())
    {
        const bool isOfQuest = child->GetUserID() == int32_t(quest);
        // A widget of the quest is asked for the link itself; others are searched in depth. The
        // first match in the order of children wins.
        if (UI::IGUIElement* link = isOfQuest ? child->FindChild(GetName(spot)) : FindQuestLink(*child, quest, spot))
        {
            return link;
        }
    }
    return nullptr;
}
