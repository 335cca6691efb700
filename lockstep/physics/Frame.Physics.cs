using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

public sealed unsafe partial class Frame
{
    private TriggerWatch? _triggers;
    private StaticColliders? _staticColliders;
    private AssetGuid _collidersOf;

    /// <summary>Finds out where things are, by casts and overlaps, and switches the map's own colliders.</summary>
    public Physics Physics => new(this);

    internal ColliderIndex Colliders { get; }

    internal TriggerWatch Triggers => _triggers ??= new TriggerWatch(this);

    /// <summary>The map's own colliders. Null: there is no map.</summary>
    internal StaticColliders? StaticColliders
    {
        get
        {
            if (_collidersOf == State.Map && _staticColliders != null) return _staticColliders;
            _staticColliders = MapAsset?.Colliders;
            _collidersOf = State.Map;
            return _staticColliders;
        }
    }

    internal HitCollector Hits { get; } = new();

    /// <summary>Which of 64 neighbouring entities have the component, as a bit for each.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal ulong OwnersAt<T>(int word) where T : unmanaged, IComponent<T> => _owners[(T.TypeIndex * Words) + word];

    /// <summary>The memory for the components of 64 neighbouring entities. Entities without the component have an unused entry. If none of the 64 has the
    /// component, the result mustn't be read.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal T* PageAt<T>(int word) where T : unmanaged, IComponent<T> => (T*)(_block + _pages[(T.TypeIndex * Words) + word]);
}
