/*
 * Lays out an effect file: the head, the mesh names, one entry of fixed size for each model, and
 * then the frames of one model after the other. The entries are reserved as zeros first and filled
 * in while the frames are appended behind them, which is how each entry learns where its frames
 * begin.
 */
#include "practice/formats/EffFile.h"

#include "practice/formats/FileWriter.h"

constexpr size_t HeadSize = 20, ModelSize = 32, FrameSize = 72;

static void WriteFrame(PracticeFileWriter& file, const PracticeAnimation::Frame& frame)
{
    // Two of the bits are set when something is off: a frame with the default values gives 1 + 2 =
    // 3.
    const uint32_t flags = uint32_t(!frame.DepthWrite) | uint32_t(frame.Visible) << 1 | uint32_t(!frame.DepthTest) << 2;
    const size_t start = file.GetSize();
    file.WriteZeros(FrameSize);
    for (int i = 0; i < 4; ++i) // red, green, blue, alpha
    {
        // The shifts are 16, 8, 0 and 24, which turns 0xAARRGGBB into the bytes red, green, blue,
        // alpha.
        file.Overwrite(start + i, uint8_t(frame.Colour >> (i < 3 ? 16 - 8 * i : 24)));
    }
    file.Overwrite(start + 52, frame.Animation);
    file.Overwrite(start + 56, flags);
    file.Overwrite(start + 60, frame.BlendMode);
    file.Overwrite(start + 64, frame.Sound);
    file.Overwrite(start + 68, frame.Shake);
}

std::string MakeEffFile(const PracticeAnimation& animation)
{
    PracticeFileWriter file(HeadSize);
    file.Overwrite(8, uint32_t(animation.Models.size()));
    // One count serves for all models, taken from the first.
    file.Overwrite(16, uint32_t(animation.Models.empty() ? 0 : animation.Models[0].Frames.size()));
    file.BeginTable(4);
    for (const PracticeAnimation::Model& model : animation.Models)
    {
        file.WriteText8(model.Mesh, model.Mesh.size() + 1);
    }
    file.BeginTable(12);
    // Taken after BeginTable, which may have added zeros to align the table.
    size_t entry = file.GetSize();
    file.WriteZeros(ModelSize * animation.Models.size());
    for (size_t i = 0; i < animation.Models.size(); ++i, entry += ModelSize)
    {
        const PracticeAnimation::Model& model = animation.Models[i];
        file.Overwrite(entry, uint32_t(i));
        for (int axis = 0; axis < 3; ++axis)
        {
            file.Overwrite(entry + 8 + 4 * axis, model.Low[axis]);
            file.Overwrite(entry + 20 + 4 * axis, model.High[axis]);
        }
        file.BeginTable(entry + 4);
        for (const PracticeAnimation::Frame& frame : model.Frames)
        {
            WriteFrame(file, frame);
        }
    }
    return file.Finish();
}
