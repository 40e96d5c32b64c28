/*
 * Gives its image a random sprite from the list on every enabling, so hiding the object and
 * showing it again makes a new draw.
 */
#include "core/utils/ListUtils.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/run/Log.h"

/// Takes another picture each time it appears.
struct RandomUIImage : Component {
    void OnEnable() override
    {
        if (imageList.empty())
            Log::Warning("Preloader image list is empty.");
        uiImage->SetSprite(ListUtils::Random(imageList));
    }

    // The image has to be assigned; the list is an ordinary field.
    Ref<Image> uiImage;
    std::vector<Ref<Sprite>> imageList;
};

COMPONENT(RandomUIImage)
    .needs("uiImage", &RandomUIImage::uiImage)
    .field("imageList", &RandomUIImage::imageList);
