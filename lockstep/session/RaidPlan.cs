namespace Draskel.Lockstep;

/// <summary>What the players of a networked session are going to play. The relay sends the plan, and each machine creates the same session from it.
/// <para><c>People</c>: how many players will join. 0: that isn't known. <c>IsAlone</c>: the players want to play without opponents.</para></summary>
public sealed record RaidPlan(string Mode, int People = 0, bool IsAlone = false)
{
    /// <summary>The most letters that a mode's name has.</summary>
    public const int LongestMode = 64;

    public void Write(MessageWriter to) => to.Text(Mode).Byte(People).Byte(IsAlone ? 1 : 0);

    public static RaidPlan Read(ref MessageReader from) => new(from.Text(), from.Byte(), from.Byte() != 0);
}
