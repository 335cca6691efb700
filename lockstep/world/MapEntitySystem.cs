namespace Draskel.Lockstep;

/// <summary>Exchanges the map's entities when the map changes.</summary>
public sealed class MapEntitySystem : SignalSystem, ISignalOnMapChanged
{
    public void OnMapChanged(Frame frame, AssetGuid previousMap)
    {
        foreach (var entity in frame.Each<MapEntityLink>()) frame.Destroy(entity);
        if (frame.MapAsset is not { } map) return;

        // Creates all entities before the first one gets its components, since their prototypes may refer to any other entity of the map.
        var entities = new EntityHandle[map.EntityPrototypes.Length];
        for (var i = 0; i < entities.Length; i++) entities[i] = frame.Create();
        for (var i = 0; i < entities.Length; i++)
        {
            var context = new PrototypeContext { Entity = entities[i], Prototype = map.EntityPrototypes[i], MapEntities = entities };
            map.EntityPrototypes[i].Materialize(frame, entities[i], context);
            frame.Set(entities[i], new MapEntityLink { Index = i });
        }

        for (var i = 0; i < entities.Length; i++) map.EntityPrototypes[i].RaiseMaterialized(frame, entities[i]);
    }
}
