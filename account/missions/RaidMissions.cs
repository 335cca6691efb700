/*
 * Ties raid goals to the deeds that move them on: the type argument of Mission<T> names the deed,
 * so the classes without a body differ only in that type.
 */
namespace Draskel.Accounts;

public sealed class Mission_CallDraskel : Mission<HelicopterCalled>;
public sealed class Mission_WaitDraskel : Mission<TimeRanOut>;
public sealed class Mission_GetGoldExtract : Mission<ScoreReached>;
public sealed class Mission_KillPracticeTarget : Mission<TargetDestroyed>;
public sealed class Mission_KillWithBarrel : Mission<KilledByBarrel>;

public sealed class Mission_DefeatPlayer : Mission<PlayerDefeated>
{
    public override string GetDescription() => $"Kill {TargetProgress} players";
}

public sealed class Mission_RecoverAlly : Mission<AllyRevived>
{
    public override string GetDescription() => $"Recover Ally {TargetProgress} times";
}

public sealed class Mission_UseDash : Mission<Dashed>
{
    public override string GetDescription() => $"Use Dash {TargetProgress} times";
}

/// It counts nothing: the next mission of the story completes it.
public sealed class Mission_MoveTo : Mission
{
    public override string GetDescription() => "Move to";

    /// <summary>
    /// Zero for whatever deed comes, so play itself brings no progress. Missions.StartMission calls
    /// CompleteMission on the running story mission if its CanAutoComplete is true.
    /// </summary>
    protected override int Worth(Deed deed) => 0;
}
