#include "core/messages/TuneMessages.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/run/Log.h"
#include "progress/inventory/ItemId.h"
#include "tunes/TuneSettings.h"

/// Shows the instrument of the selected tune. It belongs on an object that is always there, for it must hear of a tune
/// that is chosen while the picture is hidden.
struct OrvanelTuneImageShifter : Component {
    void OnCreate() override
    {
        Messenger::AddPersistentListener<NPlayerChangedSelectedTune,
                                         &OrvanelTuneImageShifter::OnChangeInstrument>(this);
        Show(Tune::Lure);
    }

    void OnChangeInstrument(NPlayerChangedSelectedTune& message)
    {
        Log::Info(std::string("OnChangeInstrument: ") + EnumNames<Tune>::all[int(message.tune)].second);
        Show(message.tune);
    }

    void Show(Tune tune)
    {
        const TuneSettings* settings = TuneSettings::instance();
        const InstrumentData* data = settings ? settings->GetTuneData(tune) : nullptr;
        if (data && data->item())
            _icon->SetSprite(data->item()->guiData().sprite);
    }

    Ref<Image> _icon;
};

COMPONENT(OrvanelTuneImageShifter).needs("icon", &OrvanelTuneImageShifter::_icon);
