namespace Draskel.Client;

/// <summary>How finely the world is drawn. The window keeps its size, and the interface stays sharp.</summary>
public sealed class ScreenResolution : Manager<ScreenResolution>
{
    /// <summary>The scale in performance mode.</summary>
    public const float PerformanceScale = .7f;

    /// <summary>The window's current size.</summary>
    public Vector2 OriginalResolution => Device.Window;
    public float CurrentScale { get; private set; } = 1;

    /// <summary>How large the world is drawn compared with the window, from 0 to 1.</summary>
    public float Scale
    {
        get => CurrentScale;
        set
        {
            CurrentScale = Math.Clamp(value, 0, 1);
            Apply();
        }
    }

    public void LowerResolution()
    {
        var memory = Extender.Remap(Device.GraphicsMemory, 500, 7000, .6f, 1);
        Scale = Math.Min(memory, 1080 / OriginalResolution.X);
    }

    public void ResetResolution() => Scale = 1;

    protected override void OnStarted() => Scale = PerformanceManager.Instance is { PerformanceModeEnabled: false } ? 1 : PerformanceScale;

    protected override void OnDestroyed() => FrameOutput.Scale = 1;

    private void Apply()
    {
        var (full, drawn) = (OriginalResolution, OriginalResolution * CurrentScale);
        Log.Info($"SETTING RESOLUTION FROM {(int)full.X}x{(int)full.Y} TO {(int)drawn.X}x{(int)drawn.Y} (x{CurrentScale})");

        // A scale of 0 would leave no pixels to draw on.
        FrameOutput.Scale = Math.Max(.1f, CurrentScale);
    }
}
