namespace Draskel.Client;

/// <summary>The only component of its class, found through <c>Instance</c>. It needs a node of its own: when a second one is created, one of the two nodes is destroyed.</summary>
public abstract class Manager : SessionCallbacks
{
    /// <summary>True: it stays when other scenes are loaded.</summary>
    public bool DDOL { get; init; }
}

public abstract class Manager<T> : Manager where T : Manager<T>
{
    static T? newest;

    /// <summary>Null before it is created and after it is destroyed.</summary>
    public static T? Instance => newest.OrNone();

    protected override void OnCreated()
    {
        if (Instance is { } first && first != this)
        {
            // The scene was loaded again, which has created a second manager. The first one stays, so the second one is destroyed.
            if (DDOL)
            {
                Node.Destroy();
                return;
            }
            first.Node.Destroy();
            newest = (T)this;
            return;
        }

        newest = (T)this;
        if (DDOL) Scenes.KeepAlive(Node);
        LogTolvanhex.Init.Log($"Manager {typeof(T).Name} initialized");
    }
}
