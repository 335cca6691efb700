using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>What the machines of a trial play.</summary>
public interface ITrialRaid
{
    SimulationDefinition Definition { get; }

    AssetDatabase Assets { get; }

    /// <summary>What a server would tell the relay about the raid.</summary>
    RaidPlan Plan => new("");

    SessionConfig CreateConfig(int seed);

    /// <summary>Called once for each machine.</summary>
    ITrialPlayer CreatePlayer(int seed);
}

/// <summary>What a player does besides moving his sticks.</summary>
public interface ITrialPlayer
{
    /// <summary>Called before the first tick, once the frames exist. The player sends here what he brings.</summary>
    void Begin(Game game);

    /// <summary>Called whenever the session asks for the player's input, which is once for nearly every new tick.</summary>
    void Act(Game game);
}
