namespace Draskel.Lockstep;

/// <summary>How designers describe an entity: one prototype for each component that it starts with.</summary>
[AssetFolder("entities"), ByName]
public sealed class EntityPrototype : Asset
{
    private ComponentPrototype[]? _ordered;

    /// <summary>The order in this list doesn't matter: components are always added in the order of their types.</summary>
    public ComponentPrototype[] Components { get; init; } = [];

    /// <summary>The prototype's description of one kind of component. Null: its entities start without that component.</summary>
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

    /// <summary>Adds the components in ascending order of their types. The game's handlers for a new component run before the next component is
    /// added.</summary>
    internal void Materialize(Frame frame, EntityHandle entity, PrototypeContext context)
    {
        // Two threads may do this at the same time. Both get the same order, so it does no harm.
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

/// <summary>What a component's prototype can use while it is turned into a component of a new entity.</summary>
public readonly struct PrototypeContext
{
    public EntityHandle Entity { get; init; }
    public required EntityPrototype Prototype { get; init; }

    /// <summary>The map's entities, in the map's order. Null unless a map is being loaded.</summary>
    public EntityHandle[]? MapEntities { get; init; }

    public void ReportDoubleKey<T>(Frame frame, T key) =>
        frame.Context.Log.Error($"Prototype \"{Prototype.Name}\" has two entries for {key}. Only the first one counts.");

    public void CheckLength(Frame frame, int length, int capacity)
    {
        if (length > capacity)
            frame.Context.Log.Error($"Prototype \"{Prototype.Name}\" has {length} values for {capacity} places. The rest is left out.");
    }
}

/// <summary>What a designer has written about one component of an entity: the values with which the component starts.</summary>
public abstract class ComponentPrototype
{
    public abstract int TypeIndex { get; }

    /// <summary>Gives the entity this component, with the designer's values. True: the entity didn't have the component before.</summary>
    public abstract bool AddToEntity(Frame frame, EntityHandle entity, PrototypeContext context);
}

public abstract class ComponentPrototype<T> : ComponentPrototype where T : unmanaged, IComponent<T>
{
    public sealed override int TypeIndex => T.TypeIndex;

    /// <summary>Writes the designer's values into a record of zeros.</summary>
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

/// <summary>What a designer has written about a record inside a component: the values with which the record starts.</summary>
public abstract class RecordPrototype<T> where T : unmanaged, IRecord<T>
{
    /// <summary>Writes the designer's values into a record of zeros.</summary>
    public abstract void Materialize(Frame frame, ref T record, PrototypeContext context);

    public T Make(Frame frame, PrototypeContext context)
    {
        T record = default;
        Materialize(frame, ref record, context);
        return record;
    }
}

/// <summary>One entry of a dictionary, as a designer has written it.</summary>
public sealed class DictionaryEntry<TKey, TValue>
{
    public required TKey Key;
    public required TValue Value;
}

/// <summary>How designers refer to another entity. 0: none. In a map, k + 1 is entity k of the map. In other prototypes, 1 is the entity that is being
/// created.</summary>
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
