namespace Draskel.Client.Playing;

/// <summary>With "--seconds N", a command that plays by itself ends N seconds after its preparations, and reports what it has seen until then.</summary>
sealed class TimeLimit(string[] words)
{
    readonly TimeSpan? length = Rehearsal.Option(words, "--seconds") is { } seconds ? TimeSpan.FromSeconds(double.Parse(seconds)) : null;

    /// <summary>When the preparations were over. Commands that restart the program hand it on. Null: they still go on.</summary>
    public DateTime? Began { get; set; }

    public bool IsOver => DateTime.UtcNow - Began >= length;

    /// <summary>Called when the preparations are over: a raid runs, for example. Only the first call counts.</summary>
    public void Begin() => Began ??= DateTime.UtcNow;
}
