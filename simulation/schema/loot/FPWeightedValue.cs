namespace Draskel.Simulation;

/// <summary>One of several values for a random draw. A value with twice the weight is drawn twice as often.</summary>
public struct FPWeightedValue<T>
{
    public T Value;
    [Allowed(0, 1000000)] public int Weight;
}
