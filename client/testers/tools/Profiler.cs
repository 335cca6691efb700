namespace Draskel.Client;

/// <summary>Shows how long frames take, and how much memory is used.</summary>
public sealed class Profiler : Component
{
    const int Frames = 120;

    static Node? shown;

    readonly Queue<float> seconds = [];

    public static void Toggle()
    {
        if (shown.Alive()) shown!.Destroy();
        else Scenes.KeepAlive(shown = Content.New("Profilers"));
    }

    [Template("Profilers")]
    static Node Build() => new("Profilers") { new Profiler() };

    protected override void OnLateFrame()
    {
        seconds.Enqueue(Clock.Delta);
        if (seconds.Count > Frames) seconds.Dequeue();
        DebugLabels.Show(new(20, Device.Window.Y / 2, 560, 100),
            $"Frame {seconds.Average() * 1000:F1} ms, longest {seconds.Max() * 1000:F1} ms\n" +
            $"Memory {GC.GetTotalMemory(false) >> 20} MB, collections {GC.CollectionCount(0)} / {GC.CollectionCount(2)}");
    }
}
