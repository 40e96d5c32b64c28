/*
 * Pairs each achievement's number with its name. The enum gives the number, the table at the end
 * gives the text, and AchievementNames::Id reads that text through NameOf, save for None, which it
 * answers with an empty string. A new achievement therefore needs an entry in both places.
 */
#pragma once

#include "engine/object/EnumNames.h"

#include <string>

/// Every achievement that the game can have. Saves keep the numbers; content, texts and platforms go by the names.
struct AchievementNames {
    // The numbers follow from the order, from None = 0 to Destroy50Ferns = 21, so new ones belong
    // at the end. One put before HelpPainter, now 17, would take that number, and a saved record
    // with id 17 would be loaded into it. As the underlying type is fixed to int, Load can make a
    // value of any saved number, even one without an enumerator.
    enum AchievementEnum : int {
        None,
        PushAllStatues,
        GetFullStamina,
        FindAllMasterpieces,
        TalkToAllCharacters,
        ReachInspirationLevel8,
        FindAllGazingSpots,
        DeliverAllBees,
        FindAllVistas,
        PlayForAllSingingBirds,
        DestroyBramwistlesGarden,
        DestroyPKGarden,
        NeverCaughtBySkarrow,
        ExtinguishAllFlames,
        PlayForAllWoodpeckers,
        HelpDurrowRescueTobrin,
        HelpEllvyFindClothes,
        HelpPainter,
        FindNettaboInWell,
        GiveSpiderButterfly,
        FindSomethingForSeahorse,
        Destroy50Ferns
    };

    /// Its name; empty for none.
    static std::string Id(AchievementEnum achievement);
};

// These texts become platform ids and parts of text keys, so a changed one has to be changed there
// as well.
ENUM_NAMES(AchievementNames::AchievementEnum, {AchievementNames::None, "None"},
           {AchievementNames::PushAllStatues, "PushAllStatues"},
           {AchievementNames::GetFullStamina, "GetFullStamina"},
           {AchievementNames::FindAllMasterpieces, "FindAllMasterpieces"},
           {AchievementNames::TalkToAllCharacters, "TalkToAllCharacters"},
           {AchievementNames::ReachInspirationLevel8, "ReachInspirationLevel8"},
           {AchievementNames::FindAllGazingSpots, "FindAllGazingSpots"},
           {AchievementNames::DeliverAllBees, "DeliverAllBees"},
           {AchievementNames::FindAllVistas, "FindAllVistas"},
           {AchievementNames::PlayForAllSingingBirds, "PlayForAllSingingBirds"},
           {AchievementNames::DestroyBramwistlesGarden, "DestroyBramwistlesGarden"},
           {AchievementNames::DestroyPKGarden, "DestroyPKGarden"},
           {AchievementNames::NeverCaughtBySkarrow, "NeverCaughtBySkarrow"},
           {AchievementNames::ExtinguishAllFlames, "ExtinguishAllFlames"},
           {AchievementNames::PlayForAllWoodpeckers, "PlayForAllWoodpeckers"},
           {AchievementNames::HelpDurrowRescueTobrin, "HelpDurrowRescueTobrin"},
           {AchievementNames::HelpEllvyFindClothes, "HelpEllvyFindClothes"},
           {AchievementNames::HelpPainter, "HelpPainter"},
           {AchievementNames::FindNettaboInWell, "FindNettaboInWell"},
           {AchievementNames::GiveSpiderButterfly, "GiveSpiderButterfly"},
           {AchievementNames::FindSomethingForSeahorse, "FindSomethingForSeahorse"},
           {AchievementNames::Destroy50Ferns, "Destroy50Ferns"})
