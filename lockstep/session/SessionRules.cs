namespace Draskel.Lockstep;

/// What whoever starts a relay hands to it, so that it can step its rooms' sessions: the same as on the players' machines.
public sealed record SessionRules(GameDefinition Game, AssetDatabase Assets)
{
    /// Whether there can be a session by this configuration. It may complete it.
    public Func<SessionConfig, bool> Admits { get; init; } = static _ => true;
}
