/*
 * Decodes the pictures and the sound of a WebM or MP4 file through FFmpeg. `Open` makes a
 * `VideoFile` once `Measure` accepts what the file states; each `Read` then pulls pieces from the
 * track's decoder until one is later than `_lastFrame`, and turns it into RGBA rows. `Seek` moves
 * the file's position and `_lastFrame` together. `ReadSound` needs no such object: it opens a
 * track of its own and converts the sound in one go. Nothing here locks, so one object serves one
 * thread at a time.
 */
#include "engine/video/VideoFile.h"

#include "engine/audio/Mixer.h"

#include <cmath>
#include <cstring>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/channel_layout.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

// Holds for the size that the file states and, through `max_pixels`, for what the decoder meets
// later.
static constexpr int64_t mostPixels = 4096 * 2304;
static constexpr double highestRate = 240;
static constexpr double longestSound = 15 * 60; // seconds
static constexpr double longestGap = 0.02;

/// The pictures of a file, or its sound.
struct VideoFile::Track {
    AVFormatContext* format = nullptr;
    AVCodecContext* codec = nullptr;
    AVPacket* packet = av_packet_alloc();
    AVFrame* frame = av_frame_alloc();
    AVFrame* colored = av_frame_alloc(); // the same as red, green, blue and alpha
    SwsContext* colors = nullptr;
    int index = -1;
    bool isRead = false; // only what the decoder still holds can come

    // These calls all take null, so a track whose `Open` stopped halfway can be destroyed too.
    ~Track()
    {
        sws_freeContext(colors);
        av_frame_free(&colored);
        av_frame_free(&frame);
        av_packet_free(&packet);
        avcodec_free_context(&codec);
        avformat_close_input(&format);
    }

    const AVStream& stream() const { return *format->streams[index]; }
    /// When the film begins, in seconds of its file.
    double begin() const
    {
        return format->start_time == AV_NOPTS_VALUE ? 0 : double(format->start_time) / AV_TIME_BASE;
    }
    /// When the piece in `frame` begins, in seconds of the film; `otherwise` when the file doesn't tell.
    double TimeOr(double otherwise) const
    {
        // A film may start at another time than 0: with a start of 0.5 s and a time base of
        // 1/1000, a timestamp of 1500 is 1.5 s in the file and 1 s in the film.
        int64_t time = frame->best_effort_timestamp;
        return time == AV_NOPTS_VALUE ? otherwise : double(time) * av_q2d(stream().time_base) - begin();
    }

    bool Open(const Files::Path& path, AVMediaType kind)
    {
        av_log_set_level(AV_LOG_QUIET);
        // A film is one file: it can't name another one, or an address to ask.
        AVDictionary* options = nullptr;
        av_dict_set(&options, "protocol_whitelist", "file", 0);
        av_dict_set(&options, "format_whitelist", "matroska,webm,mov,mp4", 0);
        // With "file:" in front, a colon in the path isn't taken for the end of a protocol's name.
        int opened = avformat_open_input(&format, ("file:" + path.string()).c_str(), nullptr, &options);
        av_dict_free(&options);
        if (opened < 0 || avformat_find_stream_info(format, nullptr) < 0)
            return false;

        const AVCodec* decoder = nullptr;
        index = av_find_best_stream(format, kind, -1, -1, &decoder, 0);
        if (index < 0 || !decoder)
            return false;
        for (unsigned i = 0; i < format->nb_streams; ++i)
            if (int(i) != index)
                format->streams[i]->discard = AVDISCARD_ALL;
        // The limits and the stream's parameters have to be in place before `avcodec_open2` starts
        // the decoder with them.
        codec = avcodec_alloc_context3(decoder);
        codec->max_pixels = mostPixels;
        codec->thread_count = kind == AVMEDIA_TYPE_VIDEO ? 2 : 1;
        codec->pkt_timebase = stream().time_base;
        return avcodec_parameters_to_context(codec, stream().codecpar) >= 0 &&
               avcodec_open2(codec, decoder, nullptr) >= 0;
    }

    /// The next piece, in `frame`. Damaged ones are left out.
    bool Next()
    {
        // Asks the decoder first and feeds it a packet only when it gives nothing, as one packet
        // may yield no piece or several. An error from the decoder isn't passed on: the loop goes
        // on to the next packet.
        while (true) {
            int received = avcodec_receive_frame(codec, frame);
            if (received >= 0)
                return true;
            if (isRead)
                return false;
            // A read error counts as the end of the file. The null packet then makes the decoder
            // give out the pieces it still holds, and the answer is false only after these.
            isRead = av_read_frame(format, packet) < 0;
            if (isRead)
                avcodec_send_packet(codec, nullptr);
            else if (packet->stream_index == index)
                avcodec_send_packet(codec, packet);
            av_packet_unref(packet);
        }
    }
};

// Stands here because `Track` is complete only in this file, and the `unique_ptr` has to delete
// it.
VideoFile::~VideoFile() = default;

std::unique_ptr<VideoFile> VideoFile::Open(const Files::Path& path, std::string& problem)
{
    std::unique_ptr<VideoFile> file(new VideoFile);
    file->_track = std::make_unique<Track>();
    if (file->_track->Open(path, AVMEDIA_TYPE_VIDEO) && file->Measure())
        return file;
    problem = path.string() + " is no film, or is damaged";
    return nullptr;
}

bool VideoFile::Measure()
{
    const AVStream& stream = _track->stream();
    _width = stream.codecpar->width;
    _height = stream.codecpar->height;
    _frameRate = av_q2d(av_guess_frame_rate(_track->format, _track->format->streams[_track->index], nullptr));
    // `!(_frameRate > 0)` also turns away a rate that is not a number, and the product is taken in
    // 64 bits so that it can't overflow.
    if (_width <= 0 || _height <= 0 || int64_t(_width) * _height > mostPixels || !(_frameRate > 0) ||
        _frameRate > highestRate)
        return false;
    double length = stream.duration > 0 ? double(stream.duration) * av_q2d(stream.time_base)
                                        : double(_track->format->duration) / AV_TIME_BASE;
    // Where the file states no number of frames, it follows from the length: 10 s at 25 a second
    // make 250.
    _frameCount = stream.nb_frames > 0 ? stream.nb_frames : std::llround(length * _frameRate);
    return _frameCount > 0;
}

bool VideoFile::Read(VideoPicture& picture)
{
    Track& track = *_track;
    int64_t number = 0;
    // The number comes from the picture's time: 0.48 s at 25 a second is 12. A picture without a
    // time counts as the one after `_lastFrame`. Numbers may skip but never go back, and after a
    // `Seek` this loop passes over what lies before the frame asked for.
    do {
        if (!track.Next())
            return false;
        number = std::llround(track.TimeOr(double(_lastFrame + 1) / _frameRate) * _frameRate);
    } while (number <= _lastFrame || number >= _frameCount); // also where the times are damaged
    _lastFrame = number;

    const AVFrame& frame = *track.frame;
    AVFrame& colored = *track.colored;
    if (!colored.data[0]) {
        colored.width = _width;
        colored.height = _height;
        colored.format = AV_PIX_FMT_RGBA;
        if (av_frame_get_buffer(&colored, 0) < 0)
            return false;
    }
    // A damaged film may change its size midway.
    track.colors =
        sws_getCachedContext(track.colors, frame.width, frame.height, AVPixelFormat(frame.format), _width,
                             _height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!track.colors)
        return false;
    // The source's matrix and range are those the picture states, the result has full range, and
    // the last three values leave brightness, contrast and saturation unchanged.
    sws_setColorspaceDetails(track.colors, sws_getCoefficients(frame.colorspace),
                             frame.color_range == AVCOL_RANGE_JPEG, sws_getCoefficients(SWS_CS_DEFAULT), 1, 0,
                             1 << 16, 1 << 16);
    if (sws_scale(track.colors, frame.data, frame.linesize, 0, frame.height, colored.data,
                  colored.linesize) <= 0)
        return false;

    picture.frame = _lastFrame;
    picture.width = _width;
    picture.height = _height;
    size_t rowBytes = size_t(_width) * 4;
    picture.pixels.resize(rowBytes * _height);
    // Copied row by row, since FFmpeg may pad its rows beyond `rowBytes`. Of 4 rows, row 0 goes to
    // place 3.
    for (int row = 0; row < _height; ++row) // the file's highest is first, a texture's the lowest
        std::memcpy(&picture.pixels[rowBytes * (_height - 1 - row)],
                    colored.data[0] + ptrdiff_t(row) * colored.linesize[0], rowBytes);
    return true;
}

void VideoFile::Seek(int64_t frame)
{
    // Goes to a key frame at or before the time, where decoding can start. Frame 50 at 25 a second
    // is 2 s, or 2000 in a time base of 1/1000 when the film begins at 0.
    double time = _track->begin() + double(frame) / _frameRate;
    av_seek_frame(_track->format, _track->index, std::llround(time / av_q2d(_track->stream().time_base)),
                  AVSEEK_FLAG_BACKWARD);
    // Without this, pieces from the old place would still come out, and a decoder that was drained
    // at the end would take no more packets.
    avcodec_flush_buffers(_track->codec);
    _track->isRead = false;
    _lastFrame = frame - 1;
}

std::shared_ptr<Waveform> VideoFile::ReadSound(const Files::Path& path)
{
    Track track;
    if (!track.Open(path, AVMEDIA_TYPE_AUDIO) || !track.Next())
        return nullptr;

    AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
    AVFrame& piece = *track.frame;
    AVChannelLayout layout{};
    av_channel_layout_copy(&layout, &piece.ch_layout);
    int format = piece.format, rate = piece.sample_rate;
    SwrContext* converter = nullptr;
    swr_alloc_set_opts2(&converter, &stereo, AV_SAMPLE_FMT_S16, Mixer::rate, &layout, AVSampleFormat(format),
                        rate, 0, nullptr);

    // The converter fits the form of the first piece, so the loop ends where format, rate or
    // layout change and keeps what it has until then.
    std::vector<int16_t> samples;
    if (converter && swr_init(converter) >= 0)
        do {
            // Where a piece is missing or damaged there is silence, and the next one is heard in its time.
            double heard = double(samples.size()) / 2 / Mixer::rate, time = track.TimeOr(heard);
            // Samples lie in pairs, left and right. A piece due at 1.5 s when 1 s is filled gets
            // half a second of zeros before it. The second condition keeps a damaged time from
            // asking for huge memory.
            if (time - heard > longestGap && time < longestSound)
                samples.resize(size_t(time * Mixer::rate) * 2);
            size_t before = samples.size();
            // An upper bound: what the converter doesn't fill is cut off again below, and an error
            // adds nothing.
            int room = std::max(0, swr_get_out_samples(converter, piece.nb_samples));
            samples.resize(before + size_t(room) * 2);
            auto* out = reinterpret_cast<uint8_t*>(samples.data() + before);
            int made = swr_convert(converter, &out, room, const_cast<const uint8_t**>(piece.extended_data),
                                   piece.nb_samples);
            samples.resize(before + size_t(std::max(0, made)) * 2);
        } while (double(samples.size()) < longestSound * 2 * Mixer::rate && track.Next() &&
                 piece.format == format && piece.sample_rate == rate &&
                 av_channel_layout_compare(&piece.ch_layout, &layout) == 0);
    swr_free(&converter);
    av_channel_layout_uninit(&layout);
    return samples.empty() ? nullptr : std::make_shared<Waveform>(2, Mixer::rate, std::move(samples));
}
