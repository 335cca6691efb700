namespace Draskel.Lockstep;

/// How a kind of agent moves.
[AssetFolder("walks")]
public sealed class NavAgentConfig : Asset
{
    /// Units a second.
    public Fixed Speed { get; init; }

    /// Agents keep their bodies apart. Walls are the same distance away from all of them.
    public Fixed Radius { get; init; }
}
