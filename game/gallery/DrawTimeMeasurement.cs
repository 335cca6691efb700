using System.Diagnostics;
using System.Numerics;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Client.Gallery;

/// <summary>Measures how long a frame of some scenes takes at 1280x720.</summary>
internal static class DrawTimeMeasurement
{
    public static readonly Vector2 Size = new(1280, 720);
    private const int Warmup = 30, Frames = 100;

    /// <summary>Something that draws frames into a target of its own.</summary>
    public interface IMeasuredDrawing : IDisposable
    {
        string Name { get; }
        RenderTexture2D Target { get; }
        string Count { get; }
        void Draw(float time);
    }

    private sealed class Record(IMeasuredDrawing trial)
    {
        private readonly List<double> _milliseconds = new(Frames), _worked = new(Frames);
        private long _allocated;

        public void Draw(int frame)
        {
            WaitUntilDrawn(trial.Target);
            var before = Environment.CpuUsage.TotalTime;
            var garbage = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            trial.Draw(1 + frame / 60f);
            garbage = GC.GetAllocatedBytesForCurrentThread() - garbage;
            WaitUntilDrawn(trial.Target);
            if (frame < Warmup) return;
            _milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            _worked.Add((Environment.CpuUsage.TotalTime - before).TotalMilliseconds);
            _allocated += garbage;
        }

        public void Print()
        {
            _milliseconds.Sort();
            _worked.Sort();
            Console.WriteLine(FormattableString.Invariant($"""
                {trial.Name}: {_milliseconds[Frames / 2]:F1} ms a frame, the fastest quarter {_milliseconds[Frames / 4]:F1}; {_worked[Frames / 2]:F0} ms of all processors
                    {trial.Count}; {_allocated / Frames} bytes of garbage a frame
                """));
        }
    }

    /// <summary>Measures scenes and prints the results. <c>names</c>: the scenes' names, joined by +. The scenes are drawn in turns, so that other programs
    /// slow them all down alike.</summary>
    public static void Print(string names)
    {
        IMeasuredDrawing[] trials = [.. names.Split('+').SelectMany(Trials)];
        Record[] records = [.. trials.Select(trial => new Record(trial))];
        for (var frame = 0; frame < Warmup + Frames; frame++)
            foreach (var record in records) record.Draw(frame);
        foreach (var record in records) record.Print();
        foreach (var trial in trials) trial.Dispose();
    }

    /// <summary>Returns what is measured for a scene. A painted scene is measured in full and in cheap quality. A scene made of nodes is measured only in the
    /// quality that was asked for: the engine draws it, and there is only one engine, with one quality.</summary>
    private static IMeasuredDrawing[] Trials(string name) => LiveScene.Has(name)
        ? [LiveScene.Try(name)]
        : [new MeasuredScene(name, "full", Quality.Full), new MeasuredScene(name, "cheap", Quality.Cheap)];

    /// <summary>Waits until everything is drawn. Drawing calls return earlier, so this reads a pixel, which has to wait for them.</summary>
    public static unsafe void WaitUntilDrawn(RenderTexture2D target)
    {
        Rlgl.EnableFramebuffer(target.Id);
        Raylib.MemFree(Rlgl.ReadScreenPixels(1, 1));
        Rlgl.DisableFramebuffer();
    }

    private sealed class MeasuredScene(string scene, string quality, Quality with) : IMeasuredDrawing
    {
        private readonly SceneRenderer _studio = new(SceneList.Open(scene), with);

        public string Name => $"{scene}, {quality}";
        public RenderTexture2D Target { get; } = Raylib.LoadRenderTexture((int)Size.X, (int)Size.Y);

        public string Count => $"world {_studio.WorldCount.Draws} draw calls, {_studio.WorldCount.Triangles} triangles; "
            + $"interface {_studio.Paint.DrawCalls} draw calls, {_studio.Paint.QuadCount} quads";

        public void Draw(float time)
        {
            _studio.Prepare(time);
            Raylib.BeginTextureMode(Target);
            _studio.DrawWorld();
            _studio.DrawInterface(Size, time);
            Raylib.EndTextureMode();
        }

        public void Dispose()
        {
            Raylib.UnloadRenderTexture(Target);
            _studio.Dispose();
        }
    }
}
