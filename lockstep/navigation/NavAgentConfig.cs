namespace Draskel.Lockstep;

/// How a kind of agent moves.
[AssetFolder("walks"), ByName]
public sealed class NavAgentConfig : Asset
{
    /// Units a second.
    [Allowed(Above = "0", To = "30")] public Fixed Speed { get; init; }

    /// Keeps the agent's body apart from other bodies. It doesn't count at walls: all agents keep the same distance from them.
    [Allowed(0, 5)] public Fixed Radius { get; init; }
}
