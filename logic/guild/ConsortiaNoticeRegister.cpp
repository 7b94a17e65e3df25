/*
 * Passes guild news on to the listeners, one callback of the interface for each Notify method. The
 * lambdas hold references to the arguments, so these are good only while the call lasts: a
 * listener that needs them later copies them.
 */
#include "logic/guild/ConsortiaNoticeRegister.h"

void ConsortiaNoticeRegister::NotifyDataChanged()
{
    Listeners.Notify([](IConsortiaNoticeEvent& listener) { listener.OnConsortiaDataChanged(); });
}

void ConsortiaNoticeRegister::NotifyResult(ConsortiaResult result, const std::u16string& name)
{
    Listeners.Notify([&](IConsortiaNoticeEvent& listener) { listener.OnConsortiaResult(result, name); });
}

void ConsortiaNoticeRegister::NotifyNotice(const ConsortiaNotice& notice)
{
    Listeners.Notify([&](IConsortiaNoticeEvent& listener) { listener.OnConsortiaNotice(notice); });
}

void ConsortiaNoticeRegister::NotifyNews(const std::u16string& news)
{
    Listeners.Notify([&](IConsortiaNoticeEvent& listener) { listener.OnConsortiaNews(news); });
}
