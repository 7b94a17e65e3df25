#include "core/message/MessageBox.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"

namespace
{
class LoggedMessageBox : public IMessageBox
{
public:
    bool Show(uint32_t, Buttons, const std::u16string& text, IMessageBoxEvent*) override
    {
        LogSys("%s", WideToUtf8(text).c_str());
        return false;
    }
    bool ShowTimed(uint32_t id, Buttons buttons, const std::u16string& text, const std::u16string& placeholder,
                   uint32_t seconds, IMessageBoxEvent* sink) override
    {
        return Show(id, buttons, ReplaceAll(text, placeholder, Format(u"%d", seconds)), sink);
    }
    void SetText(const std::u16string&) override {}
    void Close() override {}
    void Forget(const IMessageBoxEvent*) override {}
    bool IsVisible() const override { return false; }
    uint32_t GetBoxId() const override { return NoBox; }
    const IMessageBoxEvent* GetSink() const override { return nullptr; }
};

LoggedMessageBox WithoutWindow;
IMessageBox* Current = &WithoutWindow;
}

IMessageBoxEvent::~IMessageBoxEvent()
{
    GetMessageBox().Forget(this);
}

IMessageBox& GetMessageBox()
{
    return *Current;
}

void SetMessageBox(IMessageBox* box)
{
    Current = box ? box : &WithoutWindow;
}
