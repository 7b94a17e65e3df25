/*
 * Turns quest spots into links within text and back again, and builds the line of a target with
 * them. Names serves both directions, so its order must match that of QuestSpot from Giver on.
 */
#include "UILogic/quest/QuestLink.h"

#include "gui/text/ColorMarkup.h"
#include "Lib_Base/Inc/Format.h"
#include "platform/Text.h"

#include <algorithm>

namespace
{
constexpr std::string_view Names[] = {"Giver", "Responder", "Target0", "Target1", "Target2", "Target3"}; // by spot
}

std::optional<QuestSpot> FindQuestSpot(std::string_view data)
{
    const auto name = std::ranges::find(Names, data);
    // "Target1" stands at index 3 and gives Giver + 3. For an unknown name the value lies past the
    // last spot and is dropped below.
    const auto spot = QuestSpot(uint32_t(QuestSpot::Giver) + uint32_t(name - std::begin(Names)));
    return name == std::end(Names) ? std::nullopt : std::optional(spot);
}

std::u16string MakeQuestLink(const std::u16string& words, QuestSpot spot)
{
    return Format(u"{%s|%s}", words, Utf8ToWide(Names[size_t(spot) - size_t(QuestSpot::Giver)]));
}

std::u16string GetTargetLine(const QuestEntry::Target& target, size_t index)
{
    // Config must not be null; AddQuest checks it before it calls.
    const QuestTargetRecord& config = *target.Config;
    const std::u16string& name = CQuestConifg::Instance().GetTargetText(config.ID);
    const auto spot = QuestSpot(size_t(QuestSpot::FirstTarget) + index);
    const std::u16string count = Format(u" %u/%d", target.Count, config.TargetCount);
    const char* colour = target.IsDone ? "QuestTraceCompletedTargetCount" : "QuestTraceIncompletedTargetCount";
    // The colour covers only the count, such as 3/5, and is reset so that it does not run on.
    return u"- " + (config.CanPathfind ? MakeQuestLink(name, spot) : name) +
           ColorToCode(CQuestConifg::Instance().GetColor(colour)) + count + std::u16string(ResetColorCode);
}
