namespace Draskel.Lockstep;

/// What whoever starts a relay hands to it, so that it can step its rooms' sessions: the same as on the players' machines.
public sealed record SessionRules(GameDefinition Game, AssetDatabase Assets, SessionDrawing Draw)
{
    /// A machine with another one has other frames, or other designers' data, and would never step the same session.
    public ulong Hash { get; init; }

    /// Takes how a session has failed, or differed somewhere, for whoever runs the relay. On any thread.
    public Action<string>? Log { get; init; }
}

/// Makes all that a session for several starts with out of its plan and the relay's seed. None: nobody plays that.
public delegate SessionConfig? SessionDrawing(RaidPlan plan, int seed);
