/*
 * Keeps one piece of music playing and at most one waiting. PlayMusic turns a request into a path,
 * notes it as queued and starts ChangeMusic, which waits if it must, stops the old piece and
 * starts the new one. FollowToEnd then watches that sound and picks what comes after it. They
 * share the state in music, where an empty path means none. Loading only stores values, and
 * OnLevelReady later applies them through the same methods.
 */
#include "audio/MusicManager.h"

#include "audio/SoundEventEmitter.h"
#include "core/lifetime/RoutineHelper.h"
#include "core/messages/LevelMessages.h"
#include "core/save/SaveData.h"
#include "engine/run/PerRun.h"
#include "engine/run/Time.h"

static constexpr double minimumUnforcedWait = 6; // seconds

static constexpr const char* musicPrefix = "event:/Music";
static constexpr const char* instrumentsPrefix = "event:/Music/Instruments/";
static constexpr const char* mainMenuMusic = "event:/Music/MainMenu";
static constexpr const char* wildCountryMusic = "event:/Music/Intro";
static constexpr const char* lomaMusic = "event:/Music/Loma-Intro";
static constexpr const char* endingMusic1 = "event:/Music/Ending-1-Brimhollow";
static constexpr const char* endingMusic2 = "event:/Music/Ending-2-Quillmere";
static constexpr const char* bonfireMusic = "event:/Music/Bonfire";
static constexpr const char* theatreMusic = "event:/Music/Theatre/Theater";

/// Pieces that have a quiet form until the island episode is over.
static constexpr struct {
    const char *quiet, *normal;
} variants[] = {
    {"event:/Music/Talloweedale/Talloweedale-Quiet", "event:/Music/Talloweedale/Talloweedale-General"},
    {"event:/Music/Talloweedale/TalloweeHouse-Quiet", "event:/Music/Talloweedale/TalloweeHouse-General"},
};

struct MusicState {
    struct TheatreInstrument {
        const char* path;
        Ref<SoundEventEmitter> emitter;
        // Set on registration and cleared by Reset. Only instruments with this flag are started
        // along with the theatre's music.
        bool didStart = false;
    };
    struct Parameter {
        std::string name;
        int value = 0;
    };

    std::string currentEvent; // paths; empty for none
    std::string queuedEvent;
    Parameter parameter;
    Parameter queuedParameter; // was set while the queued piece waited, and belongs to it
    std::string loadedEvent;   // read from the save, waiting for the level
    Parameter loadedParameter;

    Sound sound;
    RoutineHandle change; // waits to start the queued piece
    double changedAt = 0; // real time
    bool isAfterZibberlingsIsland = false;
    bool didPlayLoma = false;
    bool isStreamed = false; // to an audience for which some songs aren't licensed
    TheatreInstrument theatre[3] = {
        {"event:/Music/Theatre/Tuba"}, {"event:/Music/Theatre/Accordion"}, {"event:/Music/Theatre/Drum"}};
};

static PerRun<MusicState> music;

/// The path that a path or key stands for; empty when it is unknown.
static std::string PathOf(const SoundKey& sound)
{
    // A text that is already an event path is passed on without a lookup, so this doesn't prove
    // that the sound exists.
    return sound.text().starts_with("event:/") ? sound.text() : SoundHandler::GetAudioPathFromName(sound);
}

/// The form of a piece that suits the present part of the story. Songs that streams may not have give way.
static std::string VariantOf(const std::string& path)
{
    bool isLicensed = path == lomaMusic || path == endingMusic1 || path == endingMusic2;
    // Comes before the variants and ends the function, so the piece put in its place is used as it
    // is.
    if (isLicensed && music->isStreamed)
        return bonfireMusic;
    for (const auto& [quiet, normal] : variants)
        if (path == quiet || path == normal)
            return music->isAfterZibberlingsIsland ? normal : quiet;
    return path;
}

// ---- Playing ----

static Routine FollowToEnd(Sound sound)
{
    while (sound.state() == Sound::State::Starting || sound.state() == Sound::State::Playing)
        co_await NextFrame{};
    // A different sound means that another piece has started, and an empty name that
    // StopCurrentMusic was called. Without this test, the watcher of an old piece would choose a
    // successor and cut off the new one.
    if (music->sound != sound || music->currentEvent.empty())
        co_return; // somebody stopped it

    // The name is still set here, so PlayMusic would turn down an unforced request for the piece
    // that follows the song. The two endings take turns until something else is asked for.
    if (music->currentEvent == lomaMusic) {
        MusicManager::PlayMusic(wildCountryMusic, true);
    } else if (music->currentEvent == endingMusic1) {
        MusicManager::PlayMusic(endingMusic2, true);
    } else if (music->currentEvent == endingMusic2) {
        MusicManager::PlayMusic(endingMusic1, true);
    } else {
        // As long as the name stands, PlayMusic ignores requests for the same piece, so a finished
        // one has to be forgotten before it can play again.
        music->currentEvent.clear();
        sound.Release();
    }
}

// Takes the path by value, because the routine can outlive the call that started it.
static Routine ChangeMusic(std::string path, bool force)
{
    // A piece that began at 10 and a request at 12.5 give 10 + 6 - 12.5 = 3.5 seconds of waiting;
    // a request at 17 gives -1 and no wait.
    double wait = music->changedAt + minimumUnforcedWait - Time::realNow();
    if (!force && wait > 0)
        co_await Seconds{float(wait)};

    // The order of these steps matters. Stopping sets the old parameter back to 0, so the queued
    // one has to follow it, yet come before the new sound, which then begins with the right value.
    // The queued name is cleared first, or SetParameter would store the value for the queue again.
    MusicManager::StopCurrentMusic();
    music->queuedEvent.clear();
    MusicState::Parameter parameter = std::exchange(music->queuedParameter, {});
    MusicManager::SetParameter(parameter.name, parameter.value);
    music->sound = SoundHandler::PlaySound(path, false);
    // The current name is empty by now, so after a failed start the same piece can be asked for
    // again.
    if (!music->sound.isValid())
        co_return;
    music->currentEvent = path;
    music->changedAt = Time::realNow();
    RoutineHelper::instance().Start(FollowToEnd(music->sound));
}

void MusicManager::PlayMusic(const SoundKey& requested, bool force)
{
    std::string path = VariantOf(PathOf(requested));
    if (path.empty())
        return;
    // The piece is waiting already. A forced request replaces the waiting routine with one that
    // starts at once, and the queued parameter is kept, as it belongs to this same piece.
    if (path == music->queuedEvent) {
        if (!force)
            return;
        music->change.Stop();
        music->change = RoutineHelper::instance().Start(ChangeMusic(path, true));
        return;
    }
    // The newest request wins, so whatever waited is dropped along with its parameter. This comes
    // before the comparison with the current piece: when A plays and B waits, asking for A cancels
    // B and lets A play on.
    music->queuedEvent.clear();
    music->queuedParameter = {};
    music->change.Stop();
    if (path == music->currentEvent)
        return;

    // This song is accepted once until Reset. The exchange tests the flag and sets it in one go,
    // so it's the request that counts, not whether the song was heard.
    if (path == lomaMusic && std::exchange(music->didPlayLoma, true))
        return;
    if (path == wildCountryMusic && music->currentEvent == lomaMusic && !force)
        return; // follows the song by itself

    if (path == theatreMusic)
        for (const MusicState::TheatreInstrument& instrument : music->theatre)
            if (instrument.didStart && instrument.emitter)
                instrument.emitter->PlayImmediate();

    // Noted before the routine starts, because the routine clears it. The other way round, a
    // routine that ran at once would leave a name behind that no longer waits.
    music->queuedEvent = path;
    music->change = RoutineHelper::instance().Start(ChangeMusic(path, force));
}

static void ForgetParameter()
{
    if (!music->parameter.name.empty())
        SoundHandler::SetSoundParamGlobal(music->parameter.name, 0);
    music->parameter = {};
}

void MusicManager::StopCurrentMusic()
{
    // With nothing playing, the parameter is left alone as well. A queued piece isn't touched in
    // either case and still starts.
    if (music->currentEvent.empty())
        return;
    if (music->currentEvent == theatreMusic)
        for (const MusicState::TheatreInstrument& instrument : music->theatre)
            if (instrument.emitter)
                instrument.emitter->Stop();

    ForgetParameter();
    // The empty name tells FollowToEnd that the piece was stopped rather than finished, so that no
    // successor begins.
    music->currentEvent.clear();
    SoundHandler::StopSound(music->sound, true);
}

void MusicManager::ChangeMusicIfPlaying(const SoundKey& ifCurrentIs, const SoundKey& newMusic, bool force)
{
    std::string path = PathOf(ifCurrentIs);
    // Compares the exact path of the current piece, without choosing a variant. A piece that only
    // waits doesn't count.
    if (!path.empty() && path == music->currentEvent)
        PlayMusic(newMusic, force);
}

void MusicManager::SetParameter(const std::string& name, int value)
{
    if (name.empty())
        return;
    music->parameter = {name, value};
    // The value is sent at once, but the coming change will set it back to 0 with the old piece.
    // This copy lets ChangeMusic send it again for the new one.
    if (!music->queuedEvent.empty())
        music->queuedParameter = music->parameter;
    SoundHandler::SetSoundParamGlobal(name, float(value));
}

void MusicManager::PlayAndSetParameter(const SoundKey& requested, const std::string& name, int value)
{
    // PlayMusic has to come first: a new request drops the queued parameter, and one set earlier
    // would be lost.
    PlayMusic(requested);
    SetParameter(name, value);
}

void MusicManager::DidSkipCutscene()
{
    // Forced, because PlayMusic refuses this very change otherwise while the song is current.
    ChangeMusicIfPlaying(lomaMusic, wildCountryMusic, true);
}

const std::string& MusicManager::CurrentEvent()
{
    return music->currentEvent;
}

// ---- Kinds of music ----

static MusicState::TheatreInstrument* FindInstrument(const std::string& path)
{
    for (MusicState::TheatreInstrument& instrument : music->theatre)
        if (path == instrument.path)
            return &instrument;
    return nullptr;
}

bool MusicManager::IsMusicEvent(const SoundKey& sound)
{
    std::string path = PathOf(sound);
    // An unknown key has an empty path and so isn't music. The theatre's own piece is, though its
    // instruments share its folder.
    return path.starts_with(musicPrefix) && !path.starts_with(instrumentsPrefix) && !FindInstrument(path);
}

void MusicManager::RegisterTheatreInstrument(SoundEventEmitter& emitter)
{
    if (MusicState::TheatreInstrument* instrument = FindInstrument(emitter.GetAudioPath())) {
        // Matched by path, so a later emitter with the same path takes the place of the earlier
        // one.
        instrument->emitter = &emitter;
        instrument->didStart = true;
    }
}

bool MusicManager::IsAfterZibberlingsIsland()
{
    return music->isAfterZibberlingsIsland;
}

void MusicManager::UseStreamerMode(bool use)
{
    // Counts from the next choice of a piece; the present one isn't changed here.
    music->isStreamed = use;
}

void MusicManager::SetAfterZibberlingsIsland(bool isAfter)
{
    music->isAfterZibberlingsIsland = isAfter;
    // Switches a piece that has another form for the new state right away. When nothing plays,
    // both sides are empty and nothing happens.
    if (VariantOf(music->currentEvent) != music->currentEvent)
        PlayMusic(music->currentEvent, true);
}

// ---- Saving ----

void MusicManager::Save(Json record)
{
    // Nothing is recorded for these two, so a loaded game doesn't return to them.
    if (music->currentEvent == mainMenuMusic || music->currentEvent == lomaMusic)
        return;
    record.Set("currentEvent", music->currentEvent);
    record.Set("currentParameterName", music->parameter.name);
    record.Set("currentParameterValue", music->parameter.value);
}

static void OnLevelReady()
{
    // Serves one load; the next call of Load adds the listener again.
    Messenger::RemoveListener<NLevelReady, &OnLevelReady>();
    // The piece is asked for before its parameter is set, for the same reason as in
    // PlayAndSetParameter. The exchanges leave nothing behind for a later level.
    if (!music->loadedEvent.empty())
        MusicManager::PlayMusic(std::exchange(music->loadedEvent, {}));
    MusicState::Parameter parameter = std::exchange(music->loadedParameter, {});
    MusicManager::SetParameter(parameter.name, parameter.value);
}

void MusicManager::Load(const Json& record)
{
    ImmutableJSONSaveData saved(record);
    music->loadedEvent = saved.GetString("currentEvent");
    music->loadedParameter = {saved.GetString("currentParameterName"), saved.GetInt("currentParameterValue")};
    Messenger::AddListener<NLevelReady, &OnLevelReady>();
}

void MusicManager::Reset()
{
    music->didPlayLoma = false;
    // Frees the next request from the wait for the present piece, once real time is past the first
    // 6 seconds.
    music->changedAt = 0;
    // Goes through the setter rather than the flag, so that a piece in its normal form changes
    // back to the quiet one.
    SetAfterZibberlingsIsland(false);
    ForgetParameter();
    music->queuedParameter = {};
    for (MusicState::TheatreInstrument& instrument : music->theatre)
        instrument.didStart = false;
    music->loadedEvent.clear();
    music->loadedParameter = {};
}
