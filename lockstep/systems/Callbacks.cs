namespace Draskel.Lockstep;

/// <summary>Called when an entity has got the component, inside the call that gave it.
/// An entity that is being made from a prototype only has the components with lower type indexes then.</summary>
public interface IAdded<T> where T : unmanaged, IComponent<T>
{
    void OnAdded(Frame frame, EntityHandle entity, ref T component);
}

/// <summary>Called while the component is still there, before its lists are forgotten: the system that owns them frees them here.</summary>
public interface IRemoved<T> where T : unmanaged, IComponent<T>
{
    void OnRemoved(Frame frame, EntityHandle entity, ref T component);
}

/// <summary>Called first of all when an entity ends, while all its components exist.</summary>
public interface IEntityDestroying
{
    void OnDestroying(Frame frame, EntityHandle entity);
}

/// <summary>The tick carries a player's data. Raised after the inputs are stored, before any system runs.</summary>
public interface ISignalOnPlayerDataSet
{
    void OnPlayerDataSet(Frame frame, PlayerHandle player);
}

/// <summary>A player has come. Raised on verified frames only.</summary>
public interface ISignalOnPlayerConnected
{
    void OnPlayerConnected(Frame frame, PlayerHandle player);
}

/// <summary>A player has gone. Raised on verified frames only.</summary>
public interface ISignalOnPlayerDisconnected
{
    void OnPlayerDisconnected(Frame frame, PlayerHandle player);
}

/// <summary>The frame has a new map and its colliders are in place; the old map's entities are still there.</summary>
public interface ISignalOnMapChanged
{
    void OnMapChanged(Frame frame, AssetGuid previousMap);
}

/// <summary>An entity made from a prototype has all its components.</summary>
public interface ISignalOnEntityPrototypeMaterialized
{
    void OnEntityPrototypeMaterialized(Frame frame, EntityHandle entity, AssetGuid prototype);
}
