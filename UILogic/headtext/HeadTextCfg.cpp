#include "UILogic/headtext/HeadTextCfg.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "platform/Files.h"

static std::string GetUserFile()
{
    return ClientConfig::Instance().GetUserSettingsPath() + "HeadTextSet.dat";
}

HeadTextCfg::HeadTextCfg()
{
    XMLBase table;
    table.Load(ClientConfig::Instance().GetSysSettingsPath() + "HeadTextSet.xml");
    for (XMLRow row : table.GetRows("ShowFlag"))
    {
        size_t type = 0; // counts from 1
        row.Read("Type", type);
        if (type - 1 < HeadTextCount)
        {
            row.Read("Value", Defaults[type - 1]);
        }
    }
    ResetToDefaults();
    const auto content = Files::Read(GetUserFile());
    if (content && content->size() == HeadTextCount)
    {
        std::ranges::transform(*content, Flags.begin(), [](std::byte flag) { return flag != std::byte(); });
    }
    Kept = Flags;
}

HeadTextCfg::~HeadTextCfg()
{
    if (Flags != Kept)
    {
        Files::Write(GetUserFile(), std::as_bytes(std::span(Flags)));
    }
}
