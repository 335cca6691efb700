namespace Draskel.Lockstep;

/// What several players play together, as the relay says it. Each machine makes the same session of it.
/// `People`: how many players come. 0: nobody knows. `IsAlone`: they want no opponents.
public sealed record RaidPlan(string Mode, int People = 0, bool IsAlone = false)
{
    /// The most letters that a mode's name has.
    public const int LongestMode = 64;

    public void Write(MessageWriter to) => to.Text(Mode).Byte(People).Byte(IsAlone ? 1 : 0);

    public static RaidPlan Read(ref MessageReader from) => new(from.Text(), from.Byte(), from.Byte() != 0);
}
