namespace Draskel.Lockstep;

/// How designers describe an entity: one prototype for each component that it starts with.
[AssetFolder("entities"), ByName]
public sealed class EntityPrototype : Asset
{
    private ComponentPrototype[]? _ordered;

    /// Their order doesn't matter.
    public ComponentPrototype[] Components { get; init; } = [];

    /// A component's description, without creating anything.
    public T? Find<T>() where T : ComponentPrototype
    {
        foreach (var component in Components)
        {
            if (component is T found) return found;
        }

        return null;
    }

    public EntityHandle Create(Frame frame)
    {
        var entity = frame.Create();
        if (!entity.IsNone) Materialize(frame, entity, new PrototypeContext { Entity = entity, Prototype = this });
        return entity;
    }

    /// Adds the components in ascending type order. The handlers of each run before the next one is there.
    internal void Materialize(Frame frame, EntityHandle entity, PrototypeContext context)
    {
        // Threads may order it twice, with the same result.
        _ordered ??= [.. Components.OrderBy(component => component.TypeIndex)];
        foreach (var component in _ordered)
        {
            if (!component.AddToEntity(frame, entity, context) && frame.Exists(entity))
                frame.Context.Log.Error(
                    $"Prototype \"{Name}\" describes component {frame.Context.Schema.Components[component.TypeIndex]!.Name} twice.");
        }

        if (context.MapEntities != null) return;
        RaiseMaterialized(frame, entity);
    }

    internal void RaiseMaterialized(Frame frame, EntityHandle entity)
    {
        foreach (var system in frame.Handlers<ISignalOnEntityPrototypeMaterialized>())
        {
            if (frame.IsEnabled(system)) system.OnEntityPrototypeMaterialized(frame, entity, Id);
        }
    }
}

[AssetReference(typeof(EntityPrototype))] public partial struct AssetRefEntityPrototype;

/// What is known while a prototype is turned into an entity.
public readonly struct PrototypeContext
{
    public EntityHandle Entity { get; init; }
    public required EntityPrototype Prototype { get; init; }

    /// The map's entities, in the map's order. Null unless a map is being loaded.
    public EntityHandle[]? MapEntities { get; init; }

    public void ReportDoubleKey<T>(Frame frame, T key) =>
        frame.Context.Log.Error($"Prototype \"{Prototype.Name}\" has two entries for {key}. Only the first one counts.");

    public void CheckLength(Frame frame, int length, int capacity)
    {
        if (length > capacity)
            frame.Context.Log.Error($"Prototype \"{Prototype.Name}\" has {length} values for {capacity} places. The rest is left out.");
    }
}

/// The designer's form of one component.
public abstract class ComponentPrototype
{
    public abstract int TypeIndex { get; }

    /// True when the entity hadn't the component before.
    public abstract bool AddToEntity(Frame frame, EntityHandle entity, PrototypeContext context);
}

public abstract class ComponentPrototype<T> : ComponentPrototype where T : unmanaged, IComponent<T>
{
    public sealed override int TypeIndex => T.TypeIndex;

    /// Writes the designer's values into a record of zeros.
    public abstract void Materialize(Frame frame, ref T record, PrototypeContext context);

    public T Make(Frame frame, PrototypeContext context)
    {
        T record = default;
        Materialize(frame, ref record, context);
        return record;
    }

    public override bool AddToEntity(Frame frame, EntityHandle entity, PrototypeContext context) =>
        frame.Set(entity, Make(frame, context)) == SetResult.Added;
}

/// The designer's form of a record inside components.
public abstract class RecordPrototype<T> where T : unmanaged, IRecord<T>
{
    /// Writes the designer's values into a record of zeros.
    public abstract void Materialize(Frame frame, ref T record, PrototypeContext context);

    public T Make(Frame frame, PrototypeContext context)
    {
        T record = default;
        Materialize(frame, ref record, context);
        return record;
    }
}

/// The designer's form of one entry of a dictionary.
public sealed class DictionaryEntry<TKey, TValue>
{
    public required TKey Key;
    public required TValue Value;
}

/// The designer's form of an entity: 0 is none, k + 1 the map's entity k. Outside a map 1 is the entity that is being made.
public readonly record struct MapEntityId(int SceneIndexPlusOne)
{
    public EntityHandle Resolve(Frame frame, PrototypeContext context)
    {
        if (SceneIndexPlusOne <= 0) return EntityHandle.None;
        var index = SceneIndexPlusOne - 1;
        if (context.MapEntities is { } all)
        {
            if (index < all.Length && frame.Exists(all[index])) return all[index];
        }
        else if (index == 0)
        {
            return context.Entity;
        }

        frame.Context.Log.Error($"Prototype \"{context.Prototype.Name}\" names entity {SceneIndexPlusOne}, which doesn't exist.");
        return EntityHandle.None;
    }
}
