#pragma once

#include "ui/panels/RootPanel.h"

#include <memory>

class RawImage;
class Texture;
class VideoClip;
class VideoPlayer;

/// Shows the game's trailer.
class TrailerPanel : public RootPanel {
public:
    TrailerPanel();
    ~TrailerPanel() override;

    void Show(float delay = 0) override;
    void Hide(float delay = 0) override;

private:
    friend struct Description<TrailerPanel>;

    Ref<VideoClip> _trailer;
    std::unique_ptr<Texture> _renderTexture;
    Ref<RawImage> _rawImage;
    Ref<VideoPlayer> _player;
};
