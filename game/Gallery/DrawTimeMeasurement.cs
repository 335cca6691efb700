using System.Diagnostics;
using System.Numerics;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Client.Gallery;

/// <summary>Measures how long a frame of some scenes takes at 1280x720.</summary>
static class DrawTimeMeasurement
{
    public static readonly Vector2 Size = new(1280, 720);
    const int Warmup = 30, Frames = 100;

    /// <summary>Something that draws frames into a target of its own.</summary>
    public interface IMeasuredDrawing : IDisposable
    {
        string Name { get; }
        RenderTexture2D Target { get; }
        string Count { get; }
        void Draw(float time);
    }

    sealed class Record(IMeasuredDrawing trial)
    {
        readonly List<double> milliseconds = new(Frames), worked = new(Frames);
        long allocated;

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
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            worked.Add((Environment.CpuUsage.TotalTime - before).TotalMilliseconds);
            allocated += garbage;
        }

        public void Print()
        {
            milliseconds.Sort();
            worked.Sort();
            Console.WriteLine(FormattableString.Invariant($"""
                {trial.Name}: {milliseconds[Frames / 2]:F1} ms a frame, the fastest quarter {milliseconds[Frames / 4]:F1}; {worked[Frames / 2]:F0} ms of all processors
                    {trial.Count}; {allocated / Frames} bytes of garbage a frame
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
    static IMeasuredDrawing[] Trials(string name) => LiveScene.Has(name)
        ? [LiveScene.Try(name)]
        : [new MeasuredScene(name, "full", Quality.Full), new MeasuredScene(name, "cheap", Quality.Cheap)];

    /// <summary>Waits until everything is drawn. Drawing calls return earlier, so this reads a pixel, which has to wait for them.</summary>
    public static unsafe void WaitUntilDrawn(RenderTexture2D target)
    {
        Rlgl.EnableFramebuffer(target.Id);
        Raylib.MemFree(Rlgl.ReadScreenPixels(1, 1));
        Rlgl.DisableFramebuffer();
    }

    sealed class MeasuredScene(string scene, string quality, Quality with) : IMeasuredDrawing
    {
        readonly SceneRenderer studio = new(SceneList.Open(scene), with);

        public string Name => $"{scene}, {quality}";
        public RenderTexture2D Target { get; } = Raylib.LoadRenderTexture((int)Size.X, (int)Size.Y);

        public string Count => $"world {studio.WorldCount.Draws} draw calls, {studio.WorldCount.Triangles} triangles; "
            + $"interface {studio.Paint.DrawCalls} draw calls, {studio.Paint.QuadCount} quads";

        public void Draw(float time)
        {
            studio.Prepare(time);
            Raylib.BeginTextureMode(Target);
            studio.DrawWorld();
            studio.DrawInterface(Size, time);
            Raylib.EndTextureMode();
        }

        public void Dispose()
        {
            Raylib.UnloadRenderTexture(Target);
            studio.Dispose();
        }
    }
}
