namespace Draskel.Simulation;

/// One thing, and all the places where it is to appear.
public sealed class SpawnData<T>
{
    public T? Data;
    public FixedVector3[] Positions = [];
}
