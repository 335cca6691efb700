namespace Draskel.Headless.Load;

/// <summary>Delays and refusals that some of a relay's players have measured.</summary>
internal sealed class RelayLoadResults
{
    /// <summary>How late each tick came, compared with the most punctual one of its raid.</summary>
    public DelayHistogram Late { get; } = new();

    /// <summary>How far the relay's own simulation lags behind: the time from the moment at which a player received a tick until he heard that the relay had
    /// simulated it, too.</summary>
    public DelayHistogram Behind { get; } = new();

    /// <summary>Why players couldn't enter or had to leave, and how often.</summary>
    public Dictionary<string, int> Refusals { get; } = [];

    public void Refuse(string why) => Refusals[why] = Refusals.GetValueOrDefault(why) + 1;

    public void Clear()
    {
        Late.Clear();
        Behind.Clear();
        Refusals.Clear();
    }

    public void Add(RelayLoadResults others)
    {
        Late.Add(others.Late);
        Behind.Add(others.Behind);
        foreach (var (why, count) in others.Refusals) Refusals[why] = Refusals.GetValueOrDefault(why) + count;
    }
}

/// <summary>Delays, counted by tenths of a millisecond up to ten seconds: there are too many to keep each one.</summary>
internal sealed class DelayHistogram
{
    private readonly int[] _counts = new int[100_000];

    public int Count { get; private set; }

    public void Add(TimeSpan delay)
    {
        _counts[Math.Clamp((int)(delay.TotalMilliseconds * 10), 0, _counts.Length - 1)]++;
        Count++;
    }

    public void Add(DelayHistogram others)
    {
        for (var i = 0; i < _counts.Length; i++) _counts[i] += others._counts[i];
        Count += others.Count;
    }

    public void Clear()
    {
        Array.Clear(_counts);
        Count = 0;
    }

    /// <summary>The delay in milliseconds that only this <c>part</c> of all delays exceeds.</summary>
    public double At(double part)
    {
        var left = (long)(Count * part);
        var i = _counts.Length - 1;
        while (i > 0 && (left -= _counts[i]) >= 0) i--;
        return i / 10.0;
    }

    public override string ToString() =>
        Count == 0 ? "unknown" : $"{At(0.5):n1} ms for half of them, {At(0.01):n1} for 99 of 100, {At(0.001):n1} for 999 of 1000, {At(0):n1} at most";
}
