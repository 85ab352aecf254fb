/*
 * Packs samples into an Ogg Vorbis file held in memory, with libvorbis and libogg. Encode sends
 * the header packets, then feeds the samples in pieces; after each piece Drain moves what is
 * finished from blocks to packets to pages, and Append adds those to the string. If the encoder
 * refuses the settings, the string is empty.
 */
#include "tools/make_sounds/vorbis.h"

#include <algorithm>

#include <vorbis/vorbisenc.h>

namespace sounds {
namespace {

constexpr float kQuality = .2f;  // about 50 kbit/s a channel
constexpr int kSerial = 1;       // fixed, so that the same sound is the same file
constexpr size_t kPiece = 4096;

// The page points into the stream's own memory, so it is copied before the next call on the
// stream.
void Append(std::string& file, const ogg_page& page) {
    file.append(reinterpret_cast<const char*>(page.header), page.header_len);
    file.append(reinterpret_cast<const char*>(page.body), page.body_len);
}

// Takes the packets that are ready.
void Drain(vorbis_dsp_state& encoder, vorbis_block& block, ogg_stream_state& stream, std::string& file) {
    ogg_packet packet;
    ogg_page page;
    // A piece may complete no block or several, hence the loops.
    while (vorbis_analysis_blockout(&encoder, &block) == 1) {
        // No packet is asked for here, as the bitrate stage hands them out below.
        vorbis_analysis(&block, nullptr);
        vorbis_bitrate_addblock(&block);
        while (vorbis_bitrate_flushpacket(&encoder, &packet) == 1) {
            ogg_stream_packetin(&stream, &packet);
            while (ogg_stream_pageout(&stream, &page) != 0) Append(file, page);
        }
    }
}

}  // namespace

std::string Encode(const Buffer& buffer, int channels) {
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, kRate, kQuality) != 0) {
        vorbis_info_clear(&info);
        return {};
    }
    vorbis_comment comment;
    vorbis_dsp_state encoder;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_comment_init(&comment);
    // The encoder refers to info and the block to the encoder, so they are set up in this order
    // and cleared in reverse.
    vorbis_analysis_init(&encoder, &info);
    vorbis_block_init(&encoder, &block);
    ogg_stream_init(&stream, kSerial);

    std::string file;
    ogg_packet heads[3];
    vorbis_analysis_headerout(&encoder, &comment, &heads[0], &heads[1], &heads[2]);
    for (ogg_packet& head : heads) ogg_stream_packetin(&stream, &head);
    for (ogg_page page; ogg_stream_flush(&stream, &page) != 0;) Append(file, page);  // the sound begins on its own page

    // There are two sides, so channels must be 1 or 2.
    const std::vector<float>* sides[] = {&buffer.left, &buffer.right};
    for (size_t at = 0; at < buffer.Size(); at += kPiece) {
        // The last piece may be shorter: 10000 samples go as 4096, 4096 and 1808.
        const size_t count = std::min(kPiece, buffer.Size() - at);
        float** room = vorbis_analysis_buffer(&encoder, static_cast<int>(count));
        for (int i = 0; i < channels; ++i) std::copy_n(sides[i]->data() + at, count, room[i]);
        vorbis_analysis_wrote(&encoder, static_cast<int>(count));
        Drain(encoder, block, stream, file);
    }
    // A count of zero tells the encoder that the sound has ended; the Drain after it brings out
    // the remaining blocks and the last page.
    vorbis_analysis_wrote(&encoder, 0);
    Drain(encoder, block, stream, file);

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&encoder);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return file;
}

}  // namespace sounds
