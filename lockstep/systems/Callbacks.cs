namespace Draskel.Lockstep;

/// <summary>Notifies a system that an entity has got a component. The call that adds the component returns only afterwards.
/// <para>If the entity is being created from a prototype, it doesn't have its components with higher type indexes yet.</para></summary>
public interface IAdded<T> where T : unmanaged, IComponent<T>
{
    void OnAdded(Frame frame, EntityHandle entity, ref T component);
}

/// <summary>Notifies a system that a component is about to be removed. If the system owns lists in that component, it has to free them now.</summary>
public interface IRemoved<T> where T : unmanaged, IComponent<T>
{
    void OnRemoved(Frame frame, EntityHandle entity, ref T component);
}

/// <summary>Notifies a system that an entity is being destroyed. This comes first, while the entity still has all its components.</summary>
public interface IEntityDestroying
{
    void OnDestroying(Frame frame, EntityHandle entity);
}

/// <summary>Raised in the tick in which a player's data arrives. The players' inputs of the tick are already stored, and no system has run yet.</summary>
public interface ISignalOnPlayerDataSet
{
    void OnPlayerDataSet(Frame frame, PlayerHandle player);
}

/// <summary>Raised when a player has joined, on verified frames only.</summary>
public interface ISignalOnPlayerConnected
{
    void OnPlayerConnected(Frame frame, PlayerHandle player);
}

/// <summary>Raised when a player has left, on verified frames only.</summary>
public interface ISignalOnPlayerDisconnected
{
    void OnPlayerDisconnected(Frame frame, PlayerHandle player);
}

/// <summary>Raised when the map has changed. The new map's colliders are in use already. <c>MapEntitySystem</c> replaces the old map's entities when it handles
/// this signal, so systems that come before it in the list still see them.</summary>
public interface ISignalOnMapChanged
{
    void OnMapChanged(Frame frame, AssetGuid previousMap);
}

/// <summary>Raised when an entity that was created from a prototype has all its components.</summary>
public interface ISignalOnEntityPrototypeMaterialized
{
    void OnEntityPrototypeMaterialized(Frame frame, EntityHandle entity, AssetGuid prototype);
}
