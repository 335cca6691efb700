/*
 * Toggle creates or destroys one node, kept in _shown, whose Profiler component collects frame
 * times and draws the figures. They cover the last 120 frames at most.
 */
namespace Draskel.Client;

/// <summary>Shows how long frames take, and how much memory is used.</summary>
public sealed class Profiler : Component
{
    private const int Frames = 120;

    private static Node? _shown;

    private readonly Queue<float> _seconds = [];

    public static void Toggle()
    {
        if (_shown.Alive()) _shown!.Destroy();
        else Scenes.KeepAlive(_shown = Content.New("Profilers"));
    }

    [Template("Profilers")]
    private static Node Build() => new("Profilers") { new Profiler() };

    protected override void OnLateFrame()
    {
        _seconds.Enqueue(Clock.Delta);
        // The new time is added before this, so the queue is never empty below, where Average and
        // Max would throw.
        if (_seconds.Count > Frames) _seconds.Dequeue();
        DebugLabels.Show(new(20, Device.Window.Y / 2, 560, 100),
            $"Frame {_seconds.Average() * 1000:F1} ms, longest {_seconds.Max() * 1000:F1} ms\n" +
            $"Memory {GC.GetTotalMemory(false) >> 20} MB, collections {GC.CollectionCount(0)} / {GC.CollectionCount(2)}");
    }
}
