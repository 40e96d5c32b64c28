#include "engine/audio/Waveform.h"

#include <algorithm>
#include <cstring>
#include <vorbis/vorbisfile.h>

struct Waveform::Decoder {
    explicit Decoder(std::string file) : file(std::move(file)) {}
    ~Decoder()
    {
        if (isOpen)
            ov_clear(&vorbis);
    }

    static size_t Read(void* target, size_t size, size_t count, void* self)
    {
        auto* decoder = static_cast<Decoder*>(self);
        size_t bytes = std::min(size * count, decoder->file.size() - decoder->at);
        std::memcpy(target, decoder->file.data() + decoder->at, bytes);
        decoder->at += bytes;
        return size ? bytes / size : 0;
    }

    static int Seek(void* self, ogg_int64_t offset, int whence)
    {
        auto* decoder = static_cast<Decoder*>(self);
        int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? decoder->at : decoder->file.size();
        if (from + offset < 0 || from + offset > int64_t(decoder->file.size()))
            return -1;
        decoder->at = size_t(from + offset);
        return 0;
    }

    static long Tell(void* self) { return long(static_cast<Decoder*>(self)->at); }

    std::string file;
    size_t at = 0;
    OggVorbis_File vorbis{};
    bool isOpen = false;
};

Waveform::Waveform() = default;
Waveform::Waveform(int channels, int rate, std::vector<int16_t> samples)
    : _channels(channels), _rate(rate), _length(int64_t(samples.size()) / channels),
      _samples(std::move(samples))
{
}
Waveform::~Waveform() = default;

std::shared_ptr<Waveform> Waveform::Open(std::string file, std::string& problem)
{
    std::shared_ptr<Waveform> waveform(new Waveform);
    waveform->_decoder = std::make_unique<Decoder>(std::move(file));
    Decoder& decoder = *waveform->_decoder;
    ov_callbacks callbacks{Decoder::Read, Decoder::Seek, nullptr, Decoder::Tell};
    decoder.isOpen = ov_open_callbacks(&decoder, &decoder.vorbis, nullptr, 0, callbacks) == 0;
    if (!decoder.isOpen) {
        problem = "is no Vorbis file";
        return nullptr;
    }

    const vorbis_info* info = ov_info(&decoder.vorbis, -1);
    waveform->_channels = info->channels;
    waveform->_rate = int(info->rate);
    waveform->_length = ov_pcm_total(&decoder.vorbis, -1);
    if (info->channels > 2 || info->rate < 1000 || waveform->_length <= 0 || waveform->_length > INT32_MAX) {
        problem = "must be mono or stereo, not empty, and shorter than half a day";
        return nullptr;
    }
    return waveform;
}

const int16_t* Waveform::DecodeTo(int64_t end)
{
    end = std::min(end, _length);
    while (_decoder && int64_t(_samples.size()) < end * _channels) {
        char piece[8192];
        int section = 0;
        long bytes = ov_read(&_decoder->vorbis, piece, sizeof piece, 0, 2, 1, &section);
        if (bytes == OV_HOLE)
            continue;
        // A piece with another number of channels can't be part of this sound.
        if (bytes <= 0 || ov_info(&_decoder->vorbis, section)->channels != _channels)
            _length = int64_t(_samples.size()) / _channels;
        else
            _samples.insert(_samples.end(), reinterpret_cast<int16_t*>(piece),
                            reinterpret_cast<int16_t*>(piece + bytes));
        if (int64_t(_samples.size()) >= _length * _channels)
            _decoder.reset();
        end = std::min(end, _length);
    }
    return _samples.data();
}
