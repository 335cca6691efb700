namespace Draskel.Lockstep;

/// What a relay needs to step its rooms' sessions: the same as on the players' machines.
public sealed record SessionRules(GameDefinition Game, AssetDatabase Assets, SessionConfigFactory MakeConfig)
{
    /// A machine with another hash has other frames, or other designers' data, and would never step the same session.
    public ulong Hash { get; init; }

    /// Takes messages for the relay's operator: how a session has failed, or where a machine's frame differed. Called on any thread.
    public Action<string>? Log { get; init; }
}

/// Makes the configuration of a networked session from its plan and the relay's seed. Null: nobody can play by this plan.
public delegate SessionConfig? SessionConfigFactory(RaidPlan plan, int seed);
