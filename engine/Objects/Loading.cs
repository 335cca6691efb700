namespace Draskel.Engine;

/// A scene that is being loaded.
public sealed class Loading
{
    readonly Task prepared;

    internal Loading(string name, bool add, Task? prepared = null)
    {
        (Name, Add) = (name, add);
        this.prepared = prepared ?? Content.Prepare(name, share => Progress = share);
    }

    /// From 0 to 1.
    public float Progress { get; private set; }

    /// Everything in it is created.
    public bool Done { get; private set; }

    /// Why it will never be done.
    public Exception? Failure { get; private set; }

    internal string Name { get; }
    internal bool Add { get; }
    internal bool IsPrepared => prepared.IsCompleted;

    /// Waits for the preparations. If they fail, that is reported where the scene is built.
    internal void AwaitPreparation() => Task.WaitAny(prepared);

    internal void Fail(Exception why) => Failure = why;
    internal void Finish()
    {
        Progress = 1;
        Done = true;
    }
}
