using System.Numerics;
using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

public enum SetResult { NoSuchEntity, Added, Replaced }

public sealed unsafe partial class Frame
{
    /// <summary>Creates an entity without components, under the lowest free index. None: the frame is full.</summary>
    public EntityHandle Create()
    {
        for (var word = 0; word < Words; word++)
        {
            var free = ~_reserved[word];
            if (free == 0) continue;

            var bit = free & (ulong)-(long)free;
            var index = (word * 64) + BitOperations.TrailingZeroCount(free);
            _reserved[word] |= bit;
            _alive[word] |= bit;
            *_wordsInUse |= 1UL << word;
            _stamps[index] = ++_head->Creations;
            return new EntityHandle(index, ++_versions[index]);
        }

        Context.Log.Error($"More than {MaxEntities} entities: none is created.");
        return EntityHandle.None;
    }

    /// <summary>Destroys an entity at once. Its index and its memory aren't reused before the next tick, so references to its components stay valid until
    /// then.</summary>
    public void Destroy(EntityHandle entity)
    {
        var (word, bit) = Place(entity.Index);
        if (!Exists(entity) || (_dying[word] & bit) != 0) return;

        _dying[word] |= bit;
        try
        {
            foreach (var observer in Handlers<IEntityDestroying>()) observer.OnDestroying(this, entity);
            foreach (var type in Context.Schema.Components)
            {
                if (type != null && IsOwner(type.Index, entity.Index)) type.RaiseRemoved(this, entity);
            }
        }
        finally
        {
            for (var type = 0; type < Context.Schema.ComponentCount; type++) Release(type, entity.Index);
            _dying[word] &= ~bit;
            _alive[word] &= ~bit;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Exists(EntityHandle entity) =>
        (uint)entity.Index < MaxEntities
        && _versions[entity.Index] == entity.Version
        && (_alive[entity.Index >> 6] & (1UL << entity.Index)) != 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Has<T>(EntityHandle entity) where T : unmanaged, IComponent<T> =>
        Exists(entity) && IsOwner(T.TypeIndex, entity.Index);

    /// <summary>A reference to the component. It is valid until the end of the tick, whatever is created or destroyed in it.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ref T Ref<T>(EntityHandle entity) where T : unmanaged, IComponent<T>
    {
        if (!Has<T>(entity)) ThrowMissing<T>(entity);
        return ref RefUnchecked<T>(entity);
    }

    /// <summary>Like <c>Ref</c>, but without its checks: for an entity that a loop over the component's owners has just reached.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal ref T RefUnchecked<T>(EntityHandle entity) where T : unmanaged, IComponent<T>
    {
        if (typeof(T) == typeof(Transform3D) || typeof(T) == typeof(PhysicsCollider3D)) Colliders.Give(entity.Index);
        return ref Slot<T>(entity.Index);
    }

    /// <summary>A component, only to be read. Unlike <c>Ref</c>, this doesn't tell physics that the entity may have moved. The entity must be alive and have
    /// the component.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal ref readonly T Read<T>(EntityHandle entity) where T : unmanaged, IComponent<T> => ref Slot<T>(entity.Index);

    public bool TryGet<T>(EntityHandle entity, out T copy) where T : unmanaged, IComponent<T>
    {
        var has = Has<T>(entity);
        copy = has ? Slot<T>(entity.Index) : default;
        return has;
    }

    /// <summary>Adds a component to the entity, or overwrites the one that it has. The handlers for a new component run before this returns.</summary>
    public SetResult Set<T>(EntityHandle entity, in T value) where T : unmanaged, IComponent<T>
    {
        if (!Exists(entity)) return SetResult.NoSuchEntity;
        if (typeof(T) == typeof(Transform3D)) Colliders.Set(entity.Index);
        if (typeof(T) == typeof(PhysicsCollider3D)) Colliders.Admit(entity.Index);

        var place = (T.TypeIndex * Words) + (entity.Index >> 6);
        if (IsOwner(T.TypeIndex, entity.Index))
        {
            Slot<T>(entity.Index) = value;
            return SetResult.Replaced;
        }

        if (_pages[place] == 0)
        {
            var page = Grow(64 * sizeof(T));
            if (page == 0) return SetResult.NoSuchEntity;
            _pages[place] = page;
        }

        _owners[place] |= 1UL << entity.Index;
        _wordsInUse[(&_owners[place] - _alive) >> 6] |= 1UL << (entity.Index >> 6);
        Slot<T>(entity.Index) = value;
        foreach (var system in Handlers<IAdded<T>>())
        {
            if (!Has<T>(entity)) break;
            if (IsEnabled(system)) system.OnAdded(this, entity, ref Slot<T>(entity.Index));
        }

        return SetResult.Added;
    }

    public void Remove<T>(EntityHandle entity) where T : unmanaged, IComponent<T>
    {
        if (!Has<T>(entity)) return;
        Context.Schema.Components[T.TypeIndex]!.RaiseRemoved(this, entity);
        if (Exists(entity)) Release(T.TypeIndex, entity.Index);
    }

    /// <summary>The only component of its type, or zeros if no entity has one.</summary>
    public ref readonly T Singleton<T>() where T : unmanaged, IComponent<T>
    {
        foreach (var entity in Each<T>()) return ref Slot<T>(entity.Index);
        return ref Zero<T>.Value;
    }

    /// <summary>The number of entities that have the component.</summary>
    public int Count<T>() where T : unmanaged, IComponent<T>
    {
        var count = 0;
        for (var word = 0; word < Words; word++) count += BitOperations.PopCount(_owners[(T.TypeIndex * Words) + word]);
        return count;
    }

    /// <summary>The entity that lives at an index now, or none.</summary>
    public EntityHandle EntityAt(int index) =>
        (uint)index < MaxEntities && (_alive[index >> 6] & (1UL << index)) != 0 ? new(index, _versions[index]) : default;

    public bool Has(EntityHandle entity, ComponentType type) => Exists(entity) && IsOwner(type.Index, entity.Index);

    private static (int Word, ulong Bit) Place(int index) => ((index >> 6) & (Words - 1), 1UL << index);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private bool IsOwner(int type, int index) => (_owners[(type * Words) + (index >> 6)] & (1UL << index)) != 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private ref T Slot<T>(int index) where T : unmanaged, IComponent<T> =>
        ref *(T*)(_block + _pages[(T.TypeIndex * Words) + (index >> 6)] + ((index & 63) * sizeof(T)));

    private void Release(int type, int index)
    {
        if (!IsOwner(type, index)) return;
        var place = (type * Words) + (index >> 6);
        _owners[place] &= ~(1UL << index);
        _released[place] |= 1UL << index;
        _head->AnyReleased = 1;
    }

    private static void ThrowMissing<T>(EntityHandle entity) =>
        throw new InvalidOperationException($"Entity {entity} has no {typeof(T).Name}. Ask Has<{typeof(T).Name}> first.");

    private static class Zero<T> where T : unmanaged
    {
        public static readonly T Value;
    }
}
