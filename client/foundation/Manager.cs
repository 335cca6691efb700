namespace Draskel.Client;

/// <summary>The only component of its class, found through <c>Instance</c>. It needs a node of its own: when a second one is created, one of the two nodes is destroyed.</summary>
public abstract class Manager : SessionCallbacks
{
    /// <summary>True: it stays when other scenes are loaded.</summary>
    public bool OutlivesScenes { get; init; }
}

public abstract class Manager<T> : Manager where T : Manager<T>
{
    private static T? _newest;

    /// <summary>Null before it is created and after it is destroyed.</summary>
    public static T? Instance => _newest.OrNone();

    protected override void OnCreated()
    {
        if (Instance is { } first && first != this)
        {
            // The scene was loaded again, which has created a second manager. The first one stays, so the second one is destroyed.
            if (OutlivesScenes)
            {
                Node.Destroy();
                return;
            }
            first.Node.Destroy();
            _newest = (T)this;
            return;
        }

        _newest = (T)this;
        if (OutlivesScenes) Scenes.KeepAlive(Node);
        LogTolvanhex.Init.Log($"Manager {typeof(T).Name} initialized");
    }
}
