/*
 * Times how the guild's list takes 500 members and then one more, against only making the rows.
 * Each round empties the list and sets up a new RowTable, so the first Show fills it and the
 * second has to bring in a row ahead of all others.
 */
#include "benchmarks/Compare.h"
#include "benchmarks/PracticeMeadow.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "UILogic/window/RowTable.h"

namespace
{
constexpr uint32_t MemberCount = 500;

std::vector<RowTable::Row> MakeRows()
{
    std::vector<RowTable::Row> rows;
    for (uint32_t role = 1; role <= MemberCount; ++role)
    {
        rows.push_back({role, {Format(u"雪门 %u", role), u"Keeper"}, role % 2 == 0});
    }
    return rows;
}

// A large guild: its list is filled, and then somebody joins.
void ListMembers(benchmark::State& state)
{
    constexpr int32_t memberList = 390016;
    PracticeMeadow meadow;
    auto* list = UI::As<UI::GUIListBox>(UI::GUIManager::Instance().FindElementByID(memberList));
    const auto columns = RowTable::GetColumns({"T_ConsortiaMemberItemName", "T_ConsortiaMemberItemDuty"});
    for (auto _ : state)
    {
        list->ClearItem();
        UI::WidgetPools::Instance().RenewClosed(); // as after each drawing
        std::vector<RowTable::Row> rows = MakeRows();
        RowTable table(*list, columns);
        table.Show(rows);
        // Role 0 is not among the 1 to 500 of MakeRows, so this is a new member and not a changed
        // one.
        rows.insert(rows.begin(), {0, {u"Mei", u"Master"}});
        table.Show(std::move(rows));
    }
    // One check after the loop will do, as each round ends with the same 501 rows.
    if (list->GetListCount() != int32_t(MemberCount) + 1)
    {
        state.SkipWithError("not all members are there");
    }
}

// What is to be shown.
void MakeTexts(benchmark::State& state)
{
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(MakeRows());
    }
}

const bool Added = Compare("guild", ListMembers, MakeTexts);
}
