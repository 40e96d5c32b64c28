/*
 * Plays a short film inside a tale and checks that the level behind it rests for as long as the
 * film needs and no longer. A test builds a tale with a picture and a loader, starts the loader's
 * routine and lets time pass in small pieces. The answer handed to the routine tells when there is
 * something to see, be it the film or a still picture. World and picture are checked side by side,
 * because one has to give way to the other.
 */
#include "cutscenes/CutsceneVideoManager.h"
#include "cutscenes/StreamedVideoLoader.h"
#include "engine/Authored.h"
#include "engine/World.h"
#include "engine/canvas/Image.h"
#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "engine/run/Answer.h"
#include "engine/run/Log.h"
#include "engine/run/Stopwatch.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoPlayer.h"
#include "engine/window/Screen.h"
#include "levels/culling/CullingSystem.h"

// Offers the variants authored on it through the interface; the loader sits on a child of the same
// object.
struct TaleWithFilm : Component, CutsceneVideoManager::ICutSceneDownloader {
    CutsceneVideoManager::CutSceneVariants variants;
    const CutsceneVideoManager::CutSceneVariants& cutSceneVariants() const override { return variants; }
};
COMPONENT(TaleWithFilm).field("variants", &TaleWithFilm::variants);

/// A tale whose film takes four seconds.
struct StreamedVideoTest : World {
    StreamedVideoTest()
    {
        Stopwatch::SetVirtual(0.001f);
        // The directory has to exist before the copy. Copying fails if the file is already there,
        // so each test needs a fresh folder.
        std::filesystem::create_directories(folder / "content/CutsceneVideos");
        std::filesystem::copy_file("tests/engine/video/Counting.webm",
                                   folder / "content/CutsceneVideos/Film.webm");
        Files::SetContent(folder / "content");
        Screen::SetSize(1600, 900);
        // The object marked as the gameplay root is the one that is switched off while a film is
        // seen.
        room = &Make(R"({
            "name": "Things of the level", "components": {"GameplayRootObject": {}},
            "children": [{"name": "Lamp"}]
        })");
        Frames(2);
    }

    // Takes the variants as JSON text and returns the loader. The picture starts with the still
    // texture, so a test can tell later whether a film took its place. The member picture follows
    // the latest tale, so with two of them it says nothing about the first.
    StreamedVideoLoader& Tell(const std::string& variants)
    {
        SceneObject& tale = Make((R"({
            "name": "Tale", "components": {"Canvas": {}, "TaleWithFilm": {"variants": )" +
                                  variants + R"(}},
            "children": [
                {"name": "Picture", "components": {"RectTransform": {}, "RawImage": {}}},
                {"name": "Film", "components": {"VideoPlayer": {}, "StreamedVideoLoader": {"textureObj": "Picture"}}}
            ]
        })")
                                     .c_str());
        auto& loader = *tale.GetInChildren<StreamedVideoLoader>(true);
        picture = tale.GetInChildren<RawImage>(true);
        picture->SetTexture(&still);
        return loader;
    }

    // Both have to hold: culling must go on again and the level's objects must be active.
    bool isWorldSeen() const { return !CullingSystem::isPaused() && room->activeSelf(); }
    bool isPictureSeen() const { return picture->isActiveAndEnabled(); }

    SceneObject* room = nullptr;
    Ref<RawImage> picture;
    Texture still{4, 4};
    static constexpr const char* film = R"({"enableVideos": true, "nintendoSwitch": {"FileName": "Film"}})";
};

TEST_F(StreamedVideoTest, ASceneShowsAFilmByItself)
{
    // Moved away from the usual folder and renamed, since this component looks for the plain name
    // Show and not for a list of variants.
    std::filesystem::rename(folder / "content/CutsceneVideos/Film.webm", folder / "content/Show.mp4");
    SceneObject& show = Make(R"({"name": "Show", "components": {"Canvas": {},
        "VideoPlayer": {"picture": "./Picture", "playOnAwake": true}, "LoadStreamingVideo": {"nameOfVideo": "Show"}},
        "children": [{"name": "Picture", "components": {"RectTransform": {}, "RawImage": {"enabled": false}}}]})");
    const auto& shown = *show.GetInChildren<RawImage>(true);
    Play(0.1f);
    auto& player = *show.Get<VideoPlayer>();
    EXPECT_TRUE(player.isPlaying());
    // Preparing takes an unknown number of frames. The limit makes a film that doesn't get ready
    // fail the test instead of hanging it.
    for (int tries = 0; !player.isPrepared() && tries < 1000; ++tries)
        Frames();
    Frames();
    ASSERT_TRUE(shown.enabled() && shown.texture());
    EXPECT_EQ(shown.texture()->width(), player.clip()->width());
    // Without a clip there is nothing to show, so the player has to switch off the picture it had
    // switched on.
    player.SetClip(nullptr);
    EXPECT_FALSE(shown.enabled());
}

TEST_F(StreamedVideoTest, TheWorldRestsWhileTheFilmIsSeen)
{
    StreamedVideoLoader& loader = Tell(film);
    EXPECT_FALSE(isPictureSeen());
    Frames(2);
    Answer<bool> isSeen;
    loader.PlayVideoRoutine(isSeen);
    Frames();
    EXPECT_FALSE(isWorldSeen() || isPictureSeen());
    Play(0.3f);
    EXPECT_TRUE(isSeen.isGiven() && isPictureSeen());
    // Although more than 0.3 seconds have passed, the film is at less than 0.2: its time doesn't
    // run while it is being prepared.
    EXPECT_LT(loader.videoPlayer()->time(), 0.2);
    // About 3.9 of the film's four seconds are over after this, so it is still seen; the next 0.4
    // go past its end.
    Play(3.6f);
    EXPECT_TRUE(isPictureSeen() && !isWorldSeen());
    Play(0.4f);
    EXPECT_TRUE(isWorldSeen() && !isPictureSeen());
}

TEST_F(StreamedVideoTest, TheWorldRestsOnWhenOneFilmFollowsAnother)
{
    StreamedVideoLoader &first = Tell(film), &second = Tell(film);
    Frames(2);
    first.PlayVideoRoutine({});
    Play(0.3f);
    second.PlayVideoRoutine({});
    Play(0.1f);
    // The first lets go while the second still needs the rest. If a release woke the world
    // regardless, the level would run behind the second film.
    first.ReleaseVideo();
    EXPECT_FALSE(isWorldSeen());
    second.ReleaseVideo();
    EXPECT_TRUE(isWorldSeen());
}

TEST_F(StreamedVideoTest, OneThatEndsEarlyLeavesNothingDark)
{
    // The three moments reach from the first frames after the start to well into the film.
    // Whenever the tale is destroyed, the level has to come back, though nobody calls
    // ReleaseVideo.
    for (float after : {0.02f, 0.1f, 1.f}) {
        StreamedVideoLoader& loader = Tell(film);
        Frames(2);
        loader.PlayVideoRoutine({});
        Play(after);
        EXPECT_FALSE(isWorldSeen());
        Destroy(loader.object().parent());
        Play(0.2f);
        EXPECT_TRUE(isWorldSeen());
    }
}

TEST_F(StreamedVideoTest, WithoutItsFilmATaleGoesOn)
{
    // A lost file leads on to the next variant, and of an address only the file name counts,
    // without what follows the question mark. With no file found, or with videos not enabled, the
    // still picture is left.
    struct Case {
        const char* variants;
        bool isFilm;
    } cases[] = {
        {R"({"enableVideos": true, "nintendoSwitch": {"FileName": "Lost"}, "hd2k": {"FileName": "Film"}})",
         true},
        {R"({"enableVideos": true, "hd2k": {"URL": "https://example.org/films/Film.webm?dl=0"}})", true},
        {R"({"enableVideos": true, "nintendoSwitch": {"FileName": "Lost"}, "hd2k": {"FileName": "Lost too"}})",
         false},
        {R"({"nintendoSwitch": {"FileName": "Film"}})", false},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.variants);
        // Begun anew for each case, so a message from an earlier one can't be taken for this
        // one's.
        Log::Capture log;
        StreamedVideoLoader& loader = Tell(each.variants);
        Answer<bool> isSeen;
        loader.PlayVideoRoutine(isSeen);
        Play(0.4f);
        // The answer comes and the picture is seen even without a film, so whoever waits for it
        // can go on with the tale.
        EXPECT_TRUE(isSeen.isGiven() && isPictureSeen());
        EXPECT_EQ(picture->texture() == &still, !each.isFilm);
        EXPECT_EQ(log.Has("Clip does not exits"), !each.isFilm);
        loader.ReleaseVideo();
        EXPECT_TRUE(isWorldSeen() && !isPictureSeen());
    }
}
