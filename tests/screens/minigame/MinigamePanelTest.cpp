/*
 * Plays the music minigame on its authored screen and checks what becomes of the effect that asked
 * for it. Asking an effect with a song to complete opens the panel instead, and the effect is
 * complete only after the song is won and the panel has closed. The fixture loads the song by the
 * same path the effect uses, so that PlayWell can tell from it when the puzzle is solved.
 */
#include "core/messages/TuneMessages.h"
#include "core/save/PersistentDataManager.h"
#include "engine/Authored.h"
#include "engine/assets/Assets.h"
#include "input/InputMessages.h"
#include "levels/screens/UIController.h"
#include "screens/minigame/MinigamePanel.h"
#include "text/settings/SettingsManager.h"
#include "tunes/TuneEffect.h"
#include "tunes/minigame/MinigameBeatsAndDots.h"
#include "tunes/minigame/MusicMinigame.h"
#include "ui/UIWorld.h"

/// An effect that the player completes by a song, and the game's own screen for it.
class MinigamePanelTest : public UIWorld {
protected:
    MinigamePanelTest()
    {
        Files::SetContent(CONTENT_DIR);
        panel = Clone(*Assets::Load<SceneObject>("templates/screens/Minigame"), root).Get<MinigamePanel>();
        root->Add<UIController>();
        game = panel->object().GetInChildren<MusicMinigame>(true);
        song = Assets::Load<MinigameBeatsAndDots>("songs/Cradle Song");
        effect = Make(R"({"components": {"TuneEffect": {"beatsAndDots": "songs/Cradle Song"}}})")
                     .Get<TuneEffect>();
        Frames(5);
    }

    /// As a player does who follows the glowing buttons.
    void PlayWell()
    {
        // The limit ends the loop if the song is never completed, and the checks after it then
        // fail.
        for (int frames = 0; frames < 3000 && !song->isPuzzleComplete(); ++frames) {
            // A button is touched only when its state is wrong: it goes down when due and still
            // up, and is let go when down and no longer due.
            for (int button : {1, 2, 3})
                if (game->IsDue(button) != game->IsDown(button))
                    game->PressDot(button, game->IsDue(button));
            Frames();
        }
    }

    MinigamePanel* panel;
    MusicMinigame* game;
    MinigameBeatsAndDots* song;
    TuneEffect* effect;
};

TEST_F(MinigamePanelTest, WhoLeavesMayTryAgainAndWhoWinsCompletesTheEffect)
{
    // The effect is asked to complete, but with a song attached it stays incomplete and the panel
    // opens.
    effect->SetComplete(true, nullptr);
    Play(3);
    EXPECT_TRUE(panel->isShowing());
    EXPECT_FALSE(effect->isComplete());

    // Leaving before the end wins nothing, but the effect keeps reacting, so the same request can
    // be made again.
    Messenger::Dispatch(NUiInputCancelHoldPerformed{});
    Play(1);
    EXPECT_FALSE(panel->isShowing());
    EXPECT_TRUE(!effect->isComplete() && effect->reacting());

    effect->SetComplete(true, nullptr);
    PlayWell();
    // The song is won, but the effect waits for the panel to close.
    EXPECT_FALSE(effect->isComplete());
    Messenger::Dispatch(NUiInputCancelHoldPerformed{}); // impatient, and has won all the same
    Play(1);
    EXPECT_FALSE(panel->isShowing());
    EXPECT_TRUE(effect->isComplete());
    EXPECT_TRUE(PersistentDataManager::GetOtherData(song->guid()).GetBool("PuzzleCompleted"));
    // The song's completion lives in the saved data, so clearing that makes it unsolved again.
    PersistentDataManager::ClearData(); // another game
    EXPECT_FALSE(song->isPuzzleComplete());
}

TEST_F(MinigamePanelTest, OnlyOneSongIsPlayedAtATime)
{
    auto& other =
        *Make(R"({"components": {"TuneEffect": {"beatsAndDots": "songs/Harvest Dance"}}})").Get<TuneEffect>();
    effect->SetComplete(true, nullptr);
    // The first song has the panel, so this request is dropped. It isn't taken up after the first
    // song ends either.
    other.SetComplete(true, nullptr);
    EXPECT_TRUE(other.reacting()); // it can be played at again
    PlayWell();
    // No cancel is sent here: after a win the effect gets completed without the player's help.
    Play(3);
    EXPECT_TRUE(effect->isComplete());
    EXPECT_FALSE(other.isComplete());
}

TEST_F(MinigamePanelTest, ItDoesNotOpenWithoutASong)
{
    panel->PlaySong(nullptr); // nothing would ever close it
    Play(1);
    EXPECT_FALSE(panel->isShowing());
}

TEST_F(MinigamePanelTest, ThePlayerCanDoWithoutIt)
{
    SettingsManager::Initialise();
    // With the game skipped, the same request completes the effect directly and the panel stays
    // closed.
    SettingsManager::skipMusicGame = true;
    effect->SetComplete(true, nullptr);
    Play(1);
    EXPECT_TRUE(effect->isComplete());
    EXPECT_FALSE(panel->isShowing());
}
