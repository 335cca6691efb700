namespace Draskel.Simulation;

/// <summary>One thing, and all the places where it is to appear.</summary>
public sealed class SpawnData<T>
{
    public T? Data;
    public FixedVector3[] Positions = [];
}
