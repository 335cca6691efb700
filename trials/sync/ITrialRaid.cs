using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// What the machines of a trial play.
public interface ITrialRaid
{
    GameDefinition Game { get; }

    AssetDatabase Assets { get; }

    /// As their server would have it.
    RaidPlan Plan => new("");

    SessionConfig CreateConfig(int seed);

    /// One for each machine.
    ITrialPlayer CreatePlayer(int seed);
}

/// What a player does besides moving his sticks.
public interface ITrialPlayer
{
    /// The frames are there, and no tick has run: he says here what he brings.
    void Begin(Game game);

    /// Before every tick.
    void Act(Game game);
}
