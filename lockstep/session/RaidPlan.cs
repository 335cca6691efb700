namespace Draskel.Lockstep;

/// <summary>What players who play together are going to play, as the relay has decided. Each machine creates the same session from this.
/// <para><c>People</c>: how many players will join. 0: that isn't known. <c>IsAlone</c>: they want to play without opponents.</para></summary>
public sealed record RaidPlan(string Mode, int People = 0, bool IsAlone = false)
{
    /// <summary>The most letters that a mode's name has.</summary>
    public const int LongestMode = 64;

    public void Write(MessageWriter to) => to.Text(Mode).Byte(People).Byte(IsAlone ? 1 : 0);

    public static RaidPlan Read(ref MessageReader from) => new(from.Text(), from.Byte(), from.Byte() != 0);
}
