namespace Draskel.Simulation;

/// <summary>Characters that fight, score and leave together.</summary>
[Record(Seed = 491), NotInPrototype]
public partial struct Team
{
    public int Id;
    public int Score;
    public int SeatsReserved;   // for the mates whom the first member announced
    public TierPerk BestPerk;   // that it has earned so far
    public TeamMembers Members;
    public EntityHandle Gone;     // its last two characters that were removed: their fire may still burn, and is the team's
    public EntityHandle GoneBefore;
    public Bool32 HasPeople;      // not only bots
    public Bool32 SeeksKeyCard;   // for at least one member, the next map is still locked
}

/// <summary>The ids of a team's members. An empty text is a free seat.</summary>
[System.Runtime.CompilerServices.InlineArray(Seats)]
public struct TeamMembers
{
    public const int Seats = 2;

    private QString128 _member;
}

[Record, NotInPrototype]
public partial struct DeathmatchScore
{
    public int Score;
    public int TeamId;
}

/// <summary>A team has killed often enough to win.</summary>
[Signal] public interface ISignalOnDeathmatchFinished { void OnDeathmatchFinished(Frame frame); }

/// <summary>A thing has an owner now, who has brought it into the raid or taken it over. From now on, the thing spares or serves the owner's team.</summary>
[Signal] public interface ISignalOnClaimed { void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner); }

/// <summary>A team scored. <c>Score</c> is its new total.</summary>
[Event(8)] public partial class EventOnTeamScoreUpdated { public int TeamId; public int Score; }

[Event(9, Silent = true)] public partial class EventOnTeamScoreReached { public int TeamId; }

/// <summary>A team has killed often enough to win.</summary>
[Event(10)] public partial class EventOnDeathmatchFinished;
