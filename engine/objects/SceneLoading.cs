namespace Draskel.Engine;

/// <summary>A scene that is being loaded.</summary>
public sealed class SceneLoading
{
    private readonly Task _prepared;

    internal SceneLoading(string name, bool add, Task? prepared = null)
    {
        (Name, Add) = (name, add);
        _prepared = prepared ?? Content.Prepare(name, share => Progress = share);
    }

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; private set; }

    /// <summary>Whether everything in the scene has been created.</summary>
    public bool Done { get; private set; }

    /// <summary>Why the scene couldn't be built. Null: it was built, or is still being loaded.</summary>
    public Exception? Failure { get; private set; }

    internal string Name { get; }
    internal bool Add { get; }
    internal bool IsPrepared => _prepared.IsCompleted;

    /// <summary>Waits until the preparations have ended, even if one has failed: the scene is built all the same.</summary>
    internal void AwaitPreparation() => Task.WaitAny(_prepared);

    internal void Fail(Exception why) => Failure = why;
    internal void Finish()
    {
        Progress = 1;
        Done = true;
    }
}
