namespace Draskel.Client.Playing;

/// <summary>The option "--seconds N" of commands that play by themselves. N seconds after its preparations, the command ends and reports what it has
/// seen.</summary>
internal sealed class TimeLimit(string[] words)
{
    private readonly TimeSpan? _length =
        SelfPlaySetup.Option(words, "--seconds") == null ? null : TimeSpan.FromSeconds(SelfPlaySetup.Number(words, "--seconds", 0));

    /// <summary>When the preparations were over. Null: they aren't over yet. Commands that restart the program pass this time on to the next start.</summary>
    public DateTime? Began { get; set; }

    public bool IsOver => DateTime.UtcNow - Began >= _length;

    /// <summary>Called when the preparations are over: a raid runs, for example. Only the first call counts.</summary>
    public void Begin() => Began ??= DateTime.UtcNow;
}
