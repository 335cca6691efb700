using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Finds assets by id or name. Each session has a database of its own for the assets that it adds: the same ones on all peers. All other assets are in
/// <c>shared</c>.</summary>
public sealed class AssetDatabase(AssetDatabase? shared = null)
{
    private readonly AssetTable _assets = new();
    private readonly List<Asset> _inOrder = [];

    /// <summary>The events that the game's agents know. Their state machines can name no others.</summary>
    public AgentEvents AgentEvents { get; init; } = shared?.AgentEvents ?? new AgentEvents();

    /// <summary>Peers with the same hash have the same designers' data.</summary>
    public ulong Hash { get; init; } = shared?.Hash ?? 0;

    /// <summary>This database's own assets, without those of <c>shared</c>, in the order in which they were added.</summary>
    public IReadOnlyList<Asset> All => _inOrder;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T? Find<T>(AssetGuid id) where T : Asset => Find(id.Value) as T;

    public T? Find<T>(string path) where T : Asset => Find<T>(AssetGuid.Of(path));

    /// <summary>Adds an asset to this database. False: it wasn't added, because its name is empty or another asset has the same name.</summary>
    public bool Add(Asset asset)
    {
        if (asset.Id.IsNone || Find<Asset>(asset.Id) != null) return false;
        _assets.Add(asset);
        _inOrder.Add(asset);
        return true;
    }

    /// <summary>Calls <c>Loaded</c> for all assets, also for those that another asset's <c>Loaded</c> adds.</summary>
    public void FinishLoading(Action<Asset, Exception>? failed = null)
    {
        for (var i = 0; i < _inOrder.Count; i++)
        {
            var asset = _inOrder[i];
            try
            {
                asset.Loaded(this);
            }
            catch (Exception error) when (failed != null)
            {
                failed(asset, error);
            }
        }
    }

    public void Dispose()
    {
        foreach (var asset in _inOrder) asset.Disposed();
        _assets.Clear();
        _inOrder.Clear();
    }

    private Asset? Find(long id) => _assets.Find(id) ?? shared?.Find(id);
}
