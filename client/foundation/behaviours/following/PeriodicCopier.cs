namespace Draskel.Client;

/// <summary>Copies something again and again, with a pause between.</summary>
public abstract class PeriodicCopier : Component
{
    private float _lastUpdateTimestamp;

    /// <summary>Seconds between two copies.</summary>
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
