namespace Draskel.Lockstep;

/// <summary>What a relay needs to step its rooms' sessions: the same as on the players' machines.</summary>
public sealed record SessionRules(GameDefinition Game, AssetDatabase Assets, SessionConfigFactory MakeConfig)
{
    /// <summary>A machine with another hash has other frames, or other designers' data, and would never step the same session.</summary>
    public ulong Hash { get; init; }

    /// <summary>Takes messages for the relay's operator: how a session has failed, or where a machine's frame differed. Called on any thread.</summary>
    public Action<string>? Log { get; init; }
}

/// <summary>Makes the configuration of a networked session from its plan and the relay's seed. Null: nobody can play by this plan.</summary>
public delegate SessionConfig? SessionConfigFactory(RaidPlan plan, int seed);
