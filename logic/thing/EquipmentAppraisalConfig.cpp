/*
 * Loads three tables from one XML file into maps and looks appraisal values up in them: stars by
 * points, prices by level, and attribute values by level and kind. Until SetUp has filled the
 * maps, the getters give only their empty answers.
 */
#include "logic/thing/EquipmentAppraisalConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

namespace
{
// Calls for each row of a table in the file that has the key.
template <typename Key, typename Reader>
void ReadTable(const XMLBase& file, const char* table, const char* keyName, Reader read)
{
    for (const XMLRow& rows : file.GetRows(table))
    {
        for (const XMLRow& row : rows.GetRows())
        {
            Key key{};
            if (row.Read(keyName, key))
            {
                read(key, row);
            }
        }
    }
}
}

void EquipmentAppraisalConfig::SetUp()
{
    XMLBase file;
    file.Load(ClientConfig::Instance().GetSysSettingsPath() + "Thing/EquipmentAppraisal.xml");
    ReadTable<uint32_t>(file, "StarShow", "StarPoint",
                        [this](uint32_t points, const XMLRow& row) { row.Read("starNum", Stars[points]); });
    ReadTable<uint16_t>(file, "AppraisalMoney", "EquipmentLV",
                        [this](uint16_t level, const XMLRow& row) { row.Read("Money", Prices[level]); });
    ReadTable<uint16_t>(file, "AttributeAdditionValue", "EquipmentLV",
                        [this](uint16_t level, const XMLRow& row)
                        {
                            for (size_t i = 0; i < Attributes.size(); ++i)
                            {
                                double value = 0;
                                if (row.Read(Attributes[i].Name, value))
                                {
                                    // The number of a kind is its place in Attributes plus 1, so
                                    // the two must keep the same order. A level gets its block
                                    // only if a row has at least one of these attributes.
                                    Additions[level].Set(AttributeKind(i + 1), value);
                                }
                            }
                        });
}

uint16_t EquipmentAppraisalConfig::GetStarNum(uint32_t points) const
{
    // Finds the highest threshold that is not above the points. With thresholds 10 and 20, 15
    // points step back from 20 to 10, 20 points get the entry of 20, and 5 points have none below
    // them and give 0.
    const auto above = Stars.upper_bound(points);
    return above == Stars.begin() ? 0 : std::prev(above)->second;
}

std::optional<uint32_t> EquipmentAppraisalConfig::GetAppraisalMoney(uint16_t level) const
{
    const uint32_t* price = FindMapValue(Prices, level);
    return price ? std::optional(*price) : std::nullopt;
}

double EquipmentAppraisalConfig::GetAttributeAddition(uint16_t level, AttributeKind kind) const
{
    const AttributeBlock* additions = FindMapValue(Additions, level);
    return additions ? additions->Get(kind) : 0;
}
