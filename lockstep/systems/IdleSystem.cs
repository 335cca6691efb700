namespace Draskel.Lockstep;

/// <summary>Keeps a place in the list for work that the framework may do there one day.</summary>
public sealed class IdleSystem(string purpose) : SignalSystem
{
    public override string ToString() => purpose;
}
