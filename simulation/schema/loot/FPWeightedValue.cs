namespace Draskel.Simulation;

/// One of several things to draw. The weights are compared with each other.
public struct FPWeightedValue<T>
{
    public T Value;
    [Allowed(0, 1000000)] public int Weight;
}
