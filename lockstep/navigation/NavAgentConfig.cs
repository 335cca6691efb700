namespace Draskel.Lockstep;

/// How a kind of agent moves.
[AssetFolder("walks"), ByName]
public sealed class NavAgentConfig : Asset
{
    /// Units a second.
    [Allowed(Above = "0", To = "30")] public Fixed Speed { get; init; }

    /// Agents keep their bodies apart. Walls are the same distance away from all of them.
    [Allowed(0, 5)] public Fixed Radius { get; init; }
}
