namespace Draskel.Accounts;

// From home into a session and back, step by step.
public sealed partial class Belongings
{
    private Stage _stage;

    private enum Stage
    {
        /// In no session, or in a match, where nothing is lost or won: `LoadoutInfo` says what he has.
        Apart,

        /// The session gets his things. His character hasn't come yet.
        SettingOut,

        /// As above, but his character has its things already: the raid has gone on without him.
        Returning,

        /// The session's frame says what he has. He is at home, or the raid hasn't begun.
        There,

        /// The same, and all but his outfit can be lost.
        AtStake,

        /// The helicopter has left with him. `LoadoutInfo` says what he wears, and he may change it.
        Won,

        /// Only his outfit is left.
        Lost,
    }

    private enum Kept { Everything, WhatHeWore, Outfit }

    /// Takes a step, if there is such a one. An end comes only once.
    private bool Go(Stage next)
    {
        var isStep = (_stage, next) switch
        {
            (Stage.Apart, Stage.SettingOut or Stage.Returning) => true,                   // `Enter`
            (Stage.SettingOut or Stage.Returning, Stage.There or Stage.AtStake) => true,  // his character has come
            (Stage.There, Stage.AtStake) => _stay == Stay.Raid,                           // `Begin`
            (Stage.There or Stage.AtStake, Stage.Won) => _stay == Stay.Raid,              // `Extract`
            (_, Stage.Lost) => AfterCrash != Kept.Everything,                             // `GiveUp`, `TakeBack`, `WearAgain`
            (_, Stage.Apart) => true,                                                     // `Leave`
            _ => false,
        };
        if (isStep) _stage = next;
        return isStep;
    }

    /// What the next start finds if the program ends now.
    private Kept AfterCrash => _stage switch
    {
        _ when _stay != Stay.Raid => Kept.Everything,
        Stage.Apart or Stage.Won or Stage.Lost => Kept.Everything,

        // The others see his character stand there with all the rest, also before the raid begins. He may come back to it.
        _ when !_isAlone => Kept.Outfit,

        // That raid ends with the program. What he has found there does, too.
        Stage.AtStake => Kept.WhatHeWore,
        _ => Kept.Everything,
    };
}
