namespace Draskel.Client;

/// The one component of its kind, which everybody finds by its class. A manager's node stands in a scene like any other.
public abstract class Manager : SessionCallbacks
{
    /// Survives the scenes.
    public bool DDOL { get; init; }
}

public abstract class Manager<T> : Manager where T : Manager<T>
{
    static T? newest;

    /// None before it is created and after its end. The newest of several counts.
    public static T? Instance => newest.OrNone();

    protected override void OnCreated()
    {
        newest = (T)this;
        if (DDOL) Scenes.KeepAlive(Node);
    }
}
