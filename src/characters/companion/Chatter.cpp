#include "ai/minds/AIController.h"
#include "characters/companion/Quellip.h"
#include "core/events/BlockingEventsManager.h"
#include "core/messages/PlayerMessages.h"
#include "dialogue/DialogueManager.h"
#include "engine/object/Describe.h"
#include "engine/run/Random.h"
#include "engine/run/Time.h"
#include "levels/GameManager.h"
#include "movement/mover/CharacterMover.h"
#include "tunes/TuneRelay.h"

/// What the companion is doing, whichever kind of companion he is.
struct QuellipChatterRequirements {
    virtual ~QuellipChatterRequirements() = default;
    virtual bool IsInFolloowState() const = 0;
    virtual bool IsUnlocked() const = 0;
    virtual bool IsFollowStateMoving() const = 0;
    virtual bool IsFollowStateIdle() const = 0;
};
RECORD(QuellipChatterRequirements);

struct OldQuellipChatterRequirements : QuellipChatterRequirements {
    using FollowPlayerStates = QuellipBehaviours::FollowPlayerStates;

    bool IsInFolloowState() const override { return ql->state() == QuellipStates::FollowPlayer; }
    bool IsUnlocked() const override
    {
        return ql && ql->isUnlocked() && ql->state() != QuellipStates::Hidden;
    }
    bool IsFollowStateMoving() const override { return Is(FollowPlayerStates::Moving); }
    bool IsFollowStateIdle() const override { return Is(FollowPlayerStates::Idle); }

    bool Is(FollowPlayerStates state) const
    {
        auto* following = ql->Behaviour<QuellipBehaviours::FollowPlayerBehaviour>();
        return following && following->followState() == state;
    }

    Ref<Quellip> ql;
};
RECORD(OldQuellipChatterRequirements)
    .base<QuellipChatterRequirements>()
    .needs("ql", &OldQuellipChatterRequirements::ql);

struct NewQuellipChatterRequirements : QuellipChatterRequirements {
    bool IsInFolloowState() const override { return followState && ai->curentState() == followState; }
    bool IsUnlocked() const override { return true; }
    bool IsFollowStateMoving() const override { return !mover->isAtTarget(); }
    bool IsFollowStateIdle() const override { return mover->isAtTarget(); }

    Ref<OrvanelAIController> ai;
    Ref<AIState> followState;
    Ref<CharacterMover> mover;
};
RECORD(NewQuellipChatterRequirements)
    .base<QuellipChatterRequirements>()
    .needs("ai", &NewQuellipChatterRequirements::ai)
    .needs("followState", &NewQuellipChatterRequirements::followState)
    .needs("mover", &NewQuellipChatterRequirements::mover);

/// Short lines that the companion says by himself: at a lesson, to music, beside a hero who stands about, and when he
/// is left behind.
struct QuellipChatterHandler : Component {
    static constexpr float off = -1;

    /// Lines to choose from, without those said lately.
    struct Pool {
        std::vector<DialogueReference> lines;
        std::vector<std::string> recent; // their ids, the oldest first
    };

    QuellipChatterHandler()
    {
        Messenger::AddListener<CQuellipTutorialEnter, &QuellipChatterHandler::OnTutorialEnter>(this);
        Messenger::AddListener<CQuellipTutorialExit, &QuellipChatterHandler::OnTutorialExit>(this);
    }

    void OnTutorialEnter(CQuellipTutorialEnter& message)
    {
        timerTutorial = NextDelay();
        chatterTutorial.lines = *message.chatter;
    }
    void OnTutorialExit() { chatterTutorial.lines.clear(); }

    void OnUpdate() override
    {
        if (GameManager::ShuldBePaused() || !requirements->IsUnlocked())
            return;
        auto hero = Messenger::Ask<QPlayerPosition>();
        if (!chatterTutorial.lines.empty())
            SayAtTimes(timerTutorial, chatterTutorial);
        else if (tuneRelay && tuneRelay->IsBeeingPlayedFor()) {
            if (std::abs(transform().position().x - hero.position.x) >= 2)
                SayAtTimes(timerMusic, chatterMusic);
        } else if (requirements->IsInFolloowState())
            FollowChatter(glm::distance(transform().position(), hero.position));
    }

    void FollowChatter(float distance)
    {
        if (requirements->IsFollowStateIdle())
            return ChatterBeside(distance);
        if (!requirements->IsFollowStateMoving())
            return;
        timerIdle = off;
        if (distance < moveDistance)
            timerRunAway = off;
        else if (timerRunAway == off)
            timerRunAway = 0.5f;
        else
            SayAtTimes(timerRunAway, chatterRunsAway);
    }

    void ChatterBeside(float distance)
    {
        if (timerIdle == off) {
            timerIdle = NextDelay();
            return;
        }
        timerIdle = std::max(timerIdle - Time::delta(), 0.0f);
        if (timerIdle > 0 || distance <= 1.5f)
            return;
        if (Messenger::Ask<QPlayerIdleTime>().idleTime <= 2)
            return;
        timerIdle = off;
        TrySay(chatterIdle);
    }

    float NextDelay() const { return float(Random::Range(int(chatterDelay.x), int(chatterDelay.y) + 1)); }

    void SayAtTimes(float& timer, Pool& pool)
    {
        timer -= Time::delta();
        if (timer > 0)
            return;
        timer = NextDelay();
        TrySay(pool);
    }

    void TrySay(Pool& pool)
    {
        if (BlockingEventsManager::isInActiveEvent() || muteChatter || pool.lines.empty())
            return;
        constexpr int attempts = 10;
        for (int i = 0; i < attempts; ++i) {
            const DialogueReference& line = Random::Pick(pool.lines);
            if (std::find(pool.recent.begin(), pool.recent.end(), line.dialogueId()) != pool.recent.end())
                continue;
            auto onStarted = [&pool](DialogueInstance& started) {
                pool.recent.push_back(started.guid());
                if (pool.recent.size() > pool.lines.size() / 2)
                    pool.recent.erase(pool.recent.begin());
            };
            return DialogueManager::TryTriggerDialogue(line, &object(), {this, onStarted});
        }
    }

    Vector2 chatterDelay{3, 10}; // whole seconds
    float moveDistance = 6;      // from here on he feels left behind
    Pool chatterIdle, chatterRunsAway, chatterMusic;
    Pool chatterTutorial; // of the lesson where the hero is
    Ref<TuneRelay> tuneRelay;
    std::unique_ptr<QuellipChatterRequirements> requirements;
    bool muteChatter = false;

    float timerIdle = off, timerMusic = off, timerRunAway = off, timerTutorial = off;
};

RECORD(QuellipChatterHandler::Pool).field("lines", &QuellipChatterHandler::Pool::lines).alone();
COMPONENT(QuellipChatterHandler)
    .field("chatterDelay", &QuellipChatterHandler::chatterDelay)
    .field("moveDistance", &QuellipChatterHandler::moveDistance)
    .field("chatterIdle", &QuellipChatterHandler::chatterIdle)
    .field("chatterRunsAway", &QuellipChatterHandler::chatterRunsAway)
    .field("chatterMusic", &QuellipChatterHandler::chatterMusic)
    .field("tuneRelay", &QuellipChatterHandler::tuneRelay)
    .needs("requirements", &QuellipChatterHandler::requirements)
    .field("muteChatter", &QuellipChatterHandler::muteChatter);
