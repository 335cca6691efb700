using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

public sealed partial class Frame
{
    /// <summary>The map that the raid is played on. Setting another one switches to its colliders, destroys the old map's entities and creates the new one's,
    /// all before the setter returns.</summary>
    public AssetGuid Map
    {
        get => State.Map;
        set
        {
            if (State.Map == value) return;
            var previous = State.Map;
            State.Map = value;
            Physics.ForgetMap();
            foreach (var system in Handlers<ISignalOnMapChanged>())
            {
                if (IsEnabled(system)) system.OnMapChanged(this, previous);
            }
        }
    }

    public MapAsset? MapAsset => FindAsset<MapAsset>(State.Map);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T? FindAsset<T>(AssetGuid id) where T : Asset => Context.Assets.Find<T>(id);

    public T? FindAsset<T>(string path) where T : Asset => Context.Assets.Find<T>(path);

    /// <summary>Creates an entity with all that the prototype describes. None: there is no such prototype, or the frame is full.</summary>
    public EntityHandle Create(AssetGuid prototype)
    {
        if (FindAsset<EntityPrototype>(prototype) is { } asset) return asset.Create(this);
        Context.Log.Error($"There is no entity prototype {prototype}.");
        return EntityHandle.None;
    }

    public EntityHandle Create(EntityPrototype prototype) => prototype.Create(this);
}
