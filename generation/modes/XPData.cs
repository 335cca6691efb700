namespace Draskel.Generation;

public enum XPType { Kills = 0, Extract = 1, Container = 2, DistanceWalk = 3, KillPlayer = 4, RevivePlayer = 5 }

/// <summary>How much experience an achievement in a raid gives, and what the raid's last screens call it.</summary>
public sealed class XPData
{
    public XPType Type { get; init; }
    public string Description { get; init; } = "";
    public float Xp { get; init; }
}
