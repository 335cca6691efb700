namespace Draskel.Client.Playing;

/// With "--seconds N", whatever plays by itself ends so long after it got past its start, and tells what it has seen until then.
sealed class TimeLimit(string[] words)
{
    readonly TimeSpan? length = Rehearsal.Option(words, "--seconds") is { } seconds ? TimeSpan.FromSeconds(double.Parse(seconds)) : null;

    /// Whoever starts the program anew goes on with it.
    public DateTime? Began { get; set; }

    public bool IsOver => DateTime.UtcNow - Began >= length;

    /// A raid runs, or whatever else it is about. Only the first time counts.
    public void Begin() => Began ??= DateTime.UtcNow;
}
