#include "benchmarks/Compare.h"
#include "benchmarks/DrawFrames.h"
#include "benchmarks/PlainPoses.h"
#include "benchmarks/PracticeMeadow.h"
#include "practice/server/People.h"
#include "tests/EmptyOpenGl.h"

namespace
{
constexpr size_t PlayerCount = 200;

// What the game asks OpenGL to draw. Its functions have no room for more than plain variables.
struct Drawn
{
    static inline double Draws, Triangles;

    template <typename Function>
    static void CountIn(Function playFrame)
    {
        Draws = Triangles = 0;
        const auto drawElements = epoxy_glDrawElementsBaseVertex;
        const auto drawArrays = epoxy_glDrawArrays;
        epoxy_glDrawElementsBaseVertex = [](GLenum mode, GLsizei corners, GLenum, const void*, GLint)
        { Count(mode, corners); };
        epoxy_glDrawArrays = [](GLenum mode, GLint, GLsizei corners) { Count(mode, corners); };
        playFrame();
        epoxy_glDrawElementsBaseVertex = drawElements;
        epoxy_glDrawArrays = drawArrays;
    }

private:
    static void Count(GLenum mode, GLsizei corners)
    {
        ++Draws;
        Triangles += mode == GL_TRIANGLES ? corners / 3 : std::max(corners - 2, 0);
    }
};

// The player stands in front of a crowd, and sees it in a window of the usual size.
class BusySquare : public PracticeMeadow
{
public:
    explicit BusySquare(benchmark::State& state) : PracticeMeadow({}, 1024, 768)
    {
        for (const std::unique_ptr<PracticeFigure>& player : MakeCrowd(PlayerCount))
        {
            Bring(WriteRecord(static_cast<const PracticePerson&>(*player).DescribeArrival(0)));
        }
        for (int frame = 0; frame < 50; ++frame) // all names are written, and the programs linked
        {
            PlayFrame();
        }
        Drawn::CountIn([this] { PlayFrame(); });
        state.counters["draws"] = Drawn::Draws;
        state.counters["triangles"] = Drawn::Triangles;
    }
};

void PlayFrames(benchmark::State& state)
{
    BusySquare square(state);
    EmptyOpenGl empty;
    for (auto _ : state)
    {
        square.PlayFrame();
    }
}

void DrawInSoftware(benchmark::State& state)
{
    BusySquare square(state);
    for (auto _ : state)
    {
        square.PlayFrame();
        glFinish();
    }
}

const bool Registered = Compare("frame", PlayFrames, PosePlainly<PlayerCount>) &&
                        Compare("frame-drawn", DrawInSoftware, DrawPlainFrames, Measured::RealTime);
}
