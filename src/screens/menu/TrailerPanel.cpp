#include "screens/menu/TrailerPanel.h"

#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoPlayer.h"

COMPONENT(TrailerPanel)
    .base<RootPanel>()
    .field("trailer", &TrailerPanel::_trailer)
    .needs("rawImage", &TrailerPanel::_rawImage)
    .needs("player", &TrailerPanel::_player);

TrailerPanel::TrailerPanel() = default;
TrailerPanel::~TrailerPanel() = default;

void TrailerPanel::Show(float delay)
{
    if (_trailer)
        _renderTexture = std::make_unique<Texture>(_trailer->width(), _trailer->height());
    _player->SetTargetTexture(_renderTexture.get());
    _rawImage->SetTexture(_renderTexture.get());
    _rawImage->SetEnabled(_renderTexture != nullptr);
    _player->SetClip(_trailer);
    _player->SetTime(0);
    _player->Play();
    RootPanel::Show(delay);
}

void TrailerPanel::Hide(float delay)
{
    _player->Stop();
    _player->SetTargetTexture(nullptr);
    _rawImage->SetTexture(nullptr);
    _rawImage->SetEnabled(false); // it would be white
    _player->SetClip(nullptr);
    RootPanel::Hide(delay);
}
