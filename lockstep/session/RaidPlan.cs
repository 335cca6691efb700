namespace Draskel.Lockstep;

/// <summary>What several players play together, as the relay says it. Each machine makes the same session of it.
/// <c>People</c>: how many players come. 0: nobody knows. <c>IsAlone</c>: they want no opponents.</summary>
public sealed record RaidPlan(string Mode, int People = 0, bool IsAlone = false)
{
    /// <summary>The most letters that a mode's name has.</summary>
    public const int LongestMode = 64;

    public void Write(MessageWriter to) => to.Text(Mode).Byte(People).Byte(IsAlone ? 1 : 0);

    public static RaidPlan Read(ref MessageReader from) => new(from.Text(), from.Byte(), from.Byte() != 0);
}
