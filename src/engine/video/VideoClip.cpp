/*
 * Registers a loader for .webm and .mp4 files that gives back a VideoClip with the video's path,
 * size, frame count and frame rate.
 */
#include "engine/video/VideoClip.h"

#include "engine/assets/Assets.h"
#include "engine/video/VideoFile.h"

static Object* LoadVideo(const Files::Path& file, std::string& problem)
{
    return VideoClip::Open(file, problem).release();
}

static const Assets::Loader webm(".webm", LoadVideo), mp4(".mp4", LoadVideo);

std::unique_ptr<VideoClip> VideoClip::Open(const Files::Path& path, std::string& problem)
{
    std::unique_ptr<VideoFile> file = VideoFile::Open(path, problem);
    if (!file)
        return nullptr;
    auto clip = std::make_unique<VideoClip>();
    // The VideoFile goes when this returns; the clip keeps only the path and these figures.
    clip->_file = path;
    clip->_width = file->width();
    clip->_height = file->height();
    clip->_frameCount = file->frameCount();
    clip->_frameRate = file->frameRate();
    return clip;
}
