namespace Draskel.Lockstep;

/// <summary>A system that does nothing. It keeps an index in the list of systems free for work that the framework may do there later.</summary>
public sealed class PlaceholderSystem(string purpose) : SignalSystem
{
    public override string ToString() => purpose;
}
