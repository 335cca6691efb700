namespace Draskel.Lockstep;

/// What several play together, as somebody has said whom all of them believe. Each machine makes the same session of it.
/// `People`: so many come; 0 where nobody knows. `IsAlone`: they want no opponents.
public sealed record RaidPlan(string Mode, int People = 0, bool IsAlone = false)
{
    /// In letters. No mode's name is longer.
    public const int LongestMode = 64;

    public void Write(MessageWriter to) => to.Text(Mode).Byte(People).Byte(IsAlone ? 1 : 0);

    public static RaidPlan Read(ref MessageReader from) => new(from.Text(), from.Byte(), from.Byte() != 0);
}
