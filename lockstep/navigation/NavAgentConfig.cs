namespace Draskel.Lockstep;

/// <summary>How a kind of agent moves.</summary>
[AssetFolder("walks"), ByName]
public sealed class NavAgentConfig : Asset
{
    /// <summary>Units a second.</summary>
    [Allowed(Above = "0", To = "30")] public Fixed Speed { get; init; }

    /// <summary>Keeps the agent's body apart from other bodies. It doesn't count at walls: all agents keep the same distance from them.</summary>
    [Allowed(0, 5)] public Fixed Radius { get; init; }
}
