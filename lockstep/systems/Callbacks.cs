namespace Draskel.Lockstep;

/// Called when an entity has got the component, inside the call that gave it.
/// An entity that is being made from a prototype only has the components with lower type indexes then.
public interface IAdded<T> where T : unmanaged, IComponent<T>
{
    void OnAdded(Frame frame, EntityHandle entity, ref T component);
}

/// Called while the component is still there, before its lists are forgotten: the system that owns them frees them here.
public interface IRemoved<T> where T : unmanaged, IComponent<T>
{
    void OnRemoved(Frame frame, EntityHandle entity, ref T component);
}

/// Called first of all when an entity ends, while all its components exist.
public interface IEntityDestroying
{
    void OnDestroying(Frame frame, EntityHandle entity);
}

/// The tick carries a player's data. Raised after the inputs are stored, before any system runs.
public interface ISignalOnPlayerDataSet
{
    void OnPlayerDataSet(Frame frame, PlayerHandle player);
}

/// A player has come. Raised on verified frames only.
public interface ISignalOnPlayerConnected
{
    void OnPlayerConnected(Frame frame, PlayerHandle player);
}

/// A player has gone. Raised on verified frames only.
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
