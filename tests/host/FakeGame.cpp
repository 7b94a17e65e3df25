#include "game/IGameServiceModule.h"
#include "platform/WindowMessages.h"

#include <atomic>
#include <csignal>
#include <epoxy/gl.h>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>
#include <thread>
#include <unistd.h>
#include <utility>

namespace
{
// Shows a picture whose upper half is green, again and again. The parameter "hangs" stops it after the first one, and
// with "alone" its terminal closes then. With "flawed" its picture is not whole. With "listens" it writes down whether
// it has a player, and what he does: after how many frames, and the message with its parameters, in hexadecimal. With
// "page" it opens one, and writes down what that calls. It does not start when the system's list of processes tells a
// secret, or when its lines would go astray.
class FakeGame final : public IGameServiceModule
{
public:
    bool SetParameter(const char16_t* key, const char16_t*) override
    {
        Hangs = Hangs || key == std::u16string_view(u"hangs");
        Alone = Alone || key == std::u16string_view(u"alone");
        Flawed = Flawed || key == std::u16string_view(u"flawed");
        HasPage = HasPage || key == std::u16string_view(u"page");
        if (key == std::u16string_view(u"listens"))
        {
            Heard.open("heard");
        }
        return true;
    }

    bool Initialize(Window& window) override
    {
        std::ifstream arguments("/proc/self/cmdline");
        bool tellsSecret = std::string(std::istreambuf_iterator(arguments), {}).find("secret") != std::string::npos;
        if (tellsSecret || write(STDOUT_FILENO, "", 0) != 0 || write(STDERR_FILENO, "", 0) != 0)
        {
            return false;
        }
        Logic = std::thread([this, &window] { Run(window); });
        return true;
    }

    void OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override
    {
        if (message >= WM_KEYDOWN)
        {
            Heard << std::hex << Frames << " " << message << " " << wParam << " " << lParam << std::endl;
        }
        if (message == WM_CLOSE)
        {
            Stop = true;
        }
    }

    bool Release() override
    {
        Stop = true;
        if (Logic.joinable())
        {
            Logic.join();
        }
        delete this;
        return true;
    }

private:
    void Run(Window& window)
    {
        window.MakeContextCurrent();
        window.SetTextInput(Window::Area{});
        Heard << (window.HasPlayer() ? "somebody" : "nobody") << std::endl;
        if (Flawed)
        {
            window.NoteFlaw();
        }
        if (HasPage)
        {
            window.OpenPage("page.html");
        }
        do
        {
            ++Frames;
            while (const auto call = window.TakePageCall())
            {
                Heard << call->Name << std::endl;
            }
            if (!window.AwaitFrame())
            {
                continue;
            }
            Draw(window.ClientSize());
            window.Present();
            if (std::exchange(Alone, false))
            {
                raise(SIGHUP);
            }
            while (Hangs)
            {
                pause();
            }
        } while (!Stop);
        window.ReleaseContext();
        window.Post(WM_DESTROY, 0, 0);
    }

    static void Draw(Window::Point size)
    {
        glDisable(GL_SCISSOR_TEST);
        glClearColor(0, 0, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glEnable(GL_SCISSOR_TEST);
        glScissor(0, size.Y / 2, size.X, size.Y);
        glClearColor(0, 1, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    std::thread Logic;
    std::atomic<bool> Stop = false;
    std::atomic<int> Frames = 0;
    std::ofstream Heard;
    bool Hangs = false;
    bool Alone = false;
    bool Flawed = false;
    bool HasPage = false;
};
}

extern "C" __attribute__((visibility("default"))) IGameServiceModule* CreateModule()
{
    return new FakeGame;
}
