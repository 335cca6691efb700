namespace Draskel.Accounts;

public sealed class MissionStartRaid : Mission<RaidStarted>
{
    protected override string UsualDescription => "NO Description";
}

public sealed class MissionPlayWithFriend : Mission<RaidStarted>
{
    protected override string UsualDescription => $"Play {TargetProgress} games with a friend";

    protected override int Worth(RaidStarted raid) => raid.SquadSize > 1 ? 1 : 0;
}

/// <summary>The player gets out of a raid, or dies there.</summary>
public sealed class MissionEndRaid : Mission
{
    protected override string UsualDescription => "End Raid";

    protected override int Worth(Deed deed) => deed is Extracted or Died ? 1 : 0;
}

/// <summary>The player gets out of a raid.</summary>
public sealed class MissionDraskel : Mission
{
    /// <summary>A death takes back all progress, and so does leaving a raid without the helicopter.</summary>
    public bool InARow { get; init; }

    protected override string UsualDescription => $"Extract {TargetProgress} times {(InARow ? "in a row" : "")}";

    protected override int Worth(Deed deed) => deed is Extracted ? 1 : deed is Died or Deserted && InARow ? -CurrentProgress : 0;
}

public sealed class MissionCallDraskel : Mission<HelicopterCalled>;
public sealed class MissionWaitDraskel : Mission<TimeRanOut>;
public sealed class MissionGetGoldExtract : Mission<ScoreReached>;

public sealed class MissionRecoverAlly : Mission<AllyRevived>
{
    protected override string UsualDescription => $"Recover Ally {TargetProgress} times";
}

public sealed class MissionUseDash : Mission<Dashed>
{
    protected override string UsualDescription => $"Use Dash {TargetProgress} times";
}

public sealed class MissionOpenCrate : Mission<CrateOpened>
{
    public CrateType TypeContainer { get; init; }

    protected override int Worth(CrateOpened opened) => TypeContainer == CrateType.All || TypeContainer == opened.Crate ? 1 : 0;
}

/// <summary>The mission counts no deeds: it is completed when the next mission of the story starts.</summary>
public sealed class MissionMoveTo : Mission
{
    protected override string UsualDescription => "Move to";

    protected override int Worth(Deed deed) => 0;
}
