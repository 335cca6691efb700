using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// Finds assets by id or name. A session may add some of its own, which its peers share.
public sealed class AssetDatabase(AssetDatabase? shared = null)
{
    private readonly AssetTable _assets = new();
    private readonly List<Asset> _inOrder = [];

    /// What the game's agents can be told. Machines are checked against it.
    public AgentEvents AgentEvents { get; init; } = shared?.AgentEvents ?? new AgentEvents();

    /// Two peers with the same one were given the same data.
    public ulong Hash { get; init; } = shared?.Hash ?? 0;

    /// This database's own assets, in the order in which they came.
    public IReadOnlyList<Asset> All => _inOrder;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public T? Find<T>(AssetGuid id) where T : Asset => Find(id.Value) as T;

    public T? Find<T>(string path) where T : Asset => Find<T>(AssetGuid.Of(path));

    /// False when the name is taken, or empty.
    public bool Add(Asset asset)
    {
        if (asset.Id.IsNone || Find<Asset>(asset.Id) != null) return false;
        _assets.Add(asset);
        _inOrder.Add(asset);
        return true;
    }

    /// Tells all assets that everything is there. Some then add assets of their own.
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
