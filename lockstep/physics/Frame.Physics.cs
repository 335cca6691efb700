using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

public sealed unsafe partial class Frame
{
    private ColliderIndex? _colliders;
    private TriggerWatch? _triggers;

    /// Who is where: line casts, overlaps, and the state of the map's own colliders.
    public Physics Physics => new(this);

    internal ColliderIndex Colliders => _colliders ??= new ColliderIndex(this);

    internal TriggerWatch Triggers => _triggers ??= new TriggerWatch(this);

    internal HitCollector Hits { get; } = new();

    /// A bit for each of 64 neighbouring entities that has the component.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal ulong OwnersAt<T>(int word) where T : unmanaged, IComponent<T> => _owners[(T.TypeIndex * Words) + word];

    /// Their components, whether they have one or not. Only for words with an owner.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal T* PageAt<T>(int word) where T : unmanaged, IComponent<T> => (T*)(_block + _pages[(T.TypeIndex * Words) + word]);
}
