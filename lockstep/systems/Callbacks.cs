namespace Draskel.Lockstep;

/// Told when an entity has got the component, inside the call that gave it.
/// Of an entity made from a prototype only the components before this one are there.
public interface IAdded<T> where T : unmanaged, IComponent<T>
{
    void OnAdded(Frame frame, EntityHandle entity, ref T component);
}

/// Told while the component is still there, before its lists are forgotten: whoever owns them frees them here.
public interface IRemoved<T> where T : unmanaged, IComponent<T>
{
    void OnRemoved(Frame frame, EntityHandle entity, ref T component);
}

/// Told first of all when an entity ends, while all its components exist.
public interface IEntityDestroying
{
    void OnDestroying(Frame frame, EntityHandle entity);
}

/// The tick carries a player's data. Raised after the inputs are stored, before any system runs.
public interface ISignalOnPlayerDataSet
{
    void OnPlayerDataSet(Frame frame, PlayerHandle player);
}

/// A player's presence turned on. Raised on verified frames.
public interface ISignalOnPlayerConnected
{
    void OnPlayerConnected(Frame frame, PlayerHandle player);
}

/// A player's presence turned off. Raised on verified frames.
public interface ISignalOnPlayerDisconnected
{
    void OnPlayerDisconnected(Frame frame, PlayerHandle player);
}

/// The frame has a new map and its colliders are in place; the old map's entities are still there.
public interface ISignalOnMapChanged
{
    void OnMapChanged(Frame frame, AssetGuid previousMap);
}

/// An entity made from a prototype has all its components.
public interface ISignalOnEntityPrototypeMaterialized
{
    void OnEntityPrototypeMaterialized(Frame frame, EntityHandle entity, AssetGuid prototype);
}
