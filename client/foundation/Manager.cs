namespace Draskel.Client;

/// The one component of its kind, which everybody finds by its class.
/// It has a node of its own: a second one destroys its node, or the first's.
public abstract class Manager : SessionCallbacks
{
    /// Survives the scenes.
    public bool DDOL { get; init; }
}

public abstract class Manager<T> : Manager where T : Manager<T>
{
    static T? newest;

    /// None before it is created and after its end.
    public static T? Instance => newest.OrNone();

    protected override void OnCreated()
    {
        if (Instance is { } first && first != this)
        {
            // Who stays through the scenes meets his own copy when his scene comes again.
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
