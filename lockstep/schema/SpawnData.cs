namespace Draskel.Lockstep;

/// One thing and all the places where it is put.
public class SpawnData<T>
{
    public T Data = default!;
    public FixedVector3[] Positions = [];
}

/// Also says which way the thing looks, in degrees, at each place.
public sealed class SpawnDataWithRotation<T> : SpawnData<T>
{
    public Fixed[] YRotations = [];
}

/// One kind of thing and all the places where it is put.
public sealed class SpawnDataWithEnum<T> : SpawnData<T> where T : unmanaged;
