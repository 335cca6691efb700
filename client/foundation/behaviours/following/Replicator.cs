namespace Draskel.Client;

/// Copies something again and again, with a pause between.
public abstract class Replicator : Component
{
    float _lastUpdateTimestamp;

    /// Seconds between two copies.
    public float UpdateRate { get; init; }

    protected abstract void Copy();

    protected override void OnFrame()
    {
        if (Clock.Time - _lastUpdateTimestamp > UpdateRate) CopyNow();
    }

    protected void CopyNow()
    {
        _lastUpdateTimestamp = Clock.Time;
        Copy();
    }
}
