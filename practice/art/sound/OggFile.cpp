/*
 * Turns a stereo sound into the bytes of an Ogg Vorbis file, held in memory. A short-lived encoder
 * feeds samples to libvorbis, which hands back blocks; these become packets, the packets fill Ogg
 * pages, and the pages are appended to one string. An encoder serves a single sound, for Encode
 * ends the stream and moves the string out.
 */
#include "practice/art/sound/Sound.h"

#include <algorithm>
#include <stdexcept>
#include <vorbis/vorbisenc.h>

namespace
{
class OggEncoder
{
public:
    explicit OggEncoder(float quality)
    {
        vorbis_info_init(&Info);
        if (vorbis_encode_init_vbr(&Info, 2, Rate, quality) != 0)
        {
            throw std::runtime_error("the OGG encoder refuses this quality");
        }
        vorbis_comment_init(&Comment);
        vorbis_analysis_init(&State, &Info);
        vorbis_block_init(&State, &Block);
        ogg_stream_init(&Stream, 1); // a fixed number: the same file each time
    }
    ~OggEncoder()
    {
        // In the reverse order of the set-up: the block belongs to the state, and the state points
        // to the info.
        ogg_stream_clear(&Stream);
        vorbis_block_clear(&Block);
        vorbis_dsp_clear(&State);
        vorbis_comment_clear(&Comment);
        vorbis_info_clear(&Info);
    }
    OggEncoder(const OggEncoder&) = delete;
    OggEncoder& operator=(const OggEncoder&) = delete;

    std::string Encode(const Stereo& sound)
    {
        ogg_packet headers[3];
        vorbis_analysis_headerout(&State, &Comment, &headers[0], &headers[1], &headers[2]);
        for (ogg_packet& header : headers)
        {
            ogg_stream_packetin(&Stream, &header);
        }
        TakePages(ogg_stream_flush); // the sound begins on a new page
        // Starting count at 1 lets the loop begin. 10000 samples go in as 4096, 4096, 1808 and at
        // last 0, which tells the encoder that the sound has ended and so must not be skipped.
        for (size_t at = 0, count = 1; count > 0; at += count)
        {
            constexpr size_t most = 4096;
            count = std::min(most, sound.Left.size() - at);
            float** room = vorbis_analysis_buffer(&State, most);
            std::copy_n(sound.Left.begin() + ptrdiff_t(at), count, room[0]);
            std::copy_n(sound.Right.begin() + ptrdiff_t(at), count, room[1]);
            vorbis_analysis_wrote(&State, int(count)); // none: that was the end
            EncodeBlocks();
        }
        return std::move(File);
    }

private:
    void EncodeBlocks()
    {
        while (vorbis_analysis_blockout(&State, &Block) == 1)
        {
            vorbis_analysis(&Block, nullptr);
            vorbis_bitrate_addblock(&Block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&State, &packet);)
            {
                ogg_stream_packetin(&Stream, &packet);
                // Gives a page only once enough packets have gathered; the last packet carries the
                // end mark, which lets the remaining page out.
                TakePages(ogg_stream_pageout);
            }
        }
    }

    void TakePages(int (*take)(ogg_stream_state*, ogg_page*))
    {
        for (ogg_page page; take(&Stream, &page) != 0;)
        {
            File.append(reinterpret_cast<const char*>(page.header), size_t(page.header_len));
            File.append(reinterpret_cast<const char*>(page.body), size_t(page.body_len));
        }
    }

    vorbis_info Info;
    vorbis_comment Comment;
    vorbis_dsp_state State;
    vorbis_block Block;
    ogg_stream_state Stream;
    std::string File;
};
}

std::string MakeOggFile(const Stereo& sound, float quality)
{
    return OggEncoder(quality).Encode(sound);
}
