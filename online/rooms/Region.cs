namespace Draskel.Online;

/// A relay that stands somewhere in the world.
public sealed record Region(string Code, string Address, int Port)
{
    /// Milliseconds there and back. None as long as nobody has tried, or when there was no answer.
    public int? Ping { get; internal set; }
}
