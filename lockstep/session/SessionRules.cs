namespace Draskel.Lockstep;

/// <summary>What a relay needs to run sessions by itself. It must be the same as on the players' machines.</summary>
public sealed record SessionRules(SimulationDefinition Definition, AssetDatabase Assets, SessionConfigFactory MakeConfig)
{
    /// <summary>The hash of the rules' code, of the frames' layout and of designers' data. Machines with another hash can't play in the same session.</summary>
    public ulong Hash { get; init; }

    /// <summary>Takes messages for the relay's operator: how a session has failed, or where a machine's frame differed. Called on any thread.</summary>
    public Action<string>? Log { get; init; }
}

/// <summary>Creates the configuration of a networked session from its plan and the relay's seed. Null: the plan can't be played.</summary>
public delegate SessionConfig? SessionConfigFactory(RaidPlan plan, int seed);
