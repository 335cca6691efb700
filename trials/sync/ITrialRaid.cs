using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// What the machines of a trial play.
public interface ITrialRaid
{
    GameDefinition Game { get; }

    AssetDatabase Assets { get; }

    /// What a server would tell the relay about the raid.
    RaidPlan Plan => new("");

    SessionConfig CreateConfig(int seed);

    /// Called once for each machine.
    ITrialPlayer CreatePlayer(int seed);
}

/// What a player does besides moving his sticks.
public interface ITrialPlayer
{
    /// Called before the first tick, once the frames exist. The player sends here what he brings.
    void Begin(Game game);

    /// Called before every tick.
    void Act(Game game);
}
