using System.Diagnostics;
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Display;
using Raylib_cs;
using Image = Raylib_cs.Image;

namespace Draskel.Client.Gallery;

/// Scenes made of nodes, as the game has them. Mark one with [Scene("look/NAME")] and it is listed; any other scene opens by its full name.
static class LiveScene
{
    const string Prefix = "look/";
    const float Step = 1f / 60;

    public static IEnumerable<string> Names =>
        Content.Templates.Where(name => name.StartsWith(Prefix, StringComparison.Ordinal)).Select(name => name[Prefix.Length..]).Order();

    public static bool Has(string name) => Find(name) != null;

    public static void Play(string name)
    {
        using var window = new Window($"Draskel: {name}", 1280, 720);
        Scenes.Load(Find(name)!);
        window.Run();
    }

    /// The world is drawn twice as large and shrunk, which smooths its edges.
    public static Image Take(string name, float time)
    {
        var input = new Input { Window = new(1600, 900) };
        using var camera = new Still(input.Window);
        ClientRandom.Seed(1);
        Picture.Scale = 2;
        Scenes.Load(Find(name)!);
        for (var passed = 0f; passed < time; passed += Step) Engine.Engine.Frame(input, Step);
        return camera.Develop();
    }

    public static void Measure(string name)
    {
        const int warmup = 30, frames = 100;
        var input = new Input { Window = new(1280, 720) };
        using var camera = new Still(input.Window);
        Scenes.Load(Find(name)!);
        var milliseconds = new List<double>(frames);
        long allocated = 0;
        for (var frame = 0; frame < warmup + frames; frame++)
        {
            var (before, start) = (GC.GetAllocatedBytesForCurrentThread(), Stopwatch.GetTimestamp());
            Engine.Engine.Frame(input, Step);
            var garbage = GC.GetAllocatedBytesForCurrentThread() - before;
            camera.Finish();
            if (frame < warmup) continue;
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            allocated += garbage;
        }
        milliseconds.Sort();
        Console.WriteLine(FormattableString.Invariant($"""
            {name}: {milliseconds[frames / 2]:F1} ms a frame, the fastest quarter {milliseconds[frames / 4]:F1}
                {camera.Count.Draws} draw calls, {camera.Count.Triangles} triangles; {allocated / frames} bytes of garbage a frame
            """));
    }

    static string? Find(string name) => Content.Templates.FirstOrDefault(each => each == name || each == Prefix + name);

    /// Shows frames on a picture instead of in a window.
    sealed class Still : IScreen, IDisposable
    {
        readonly FramePainter painter = new();
        readonly RenderTexture2D target;
        readonly Vector2 size;

        public Still(Vector2 size)
        {
            (this.size, target) = (size, Raylib.LoadRenderTexture((int)size.X, (int)size.Y));
            Picture.Screen = this;
        }

        public Engine.Rendering.DrawCount Count => painter.WorldCount;

        public void Draw()
        {
            painter.Prepare(size);
            Raylib.BeginTextureMode(target);
            painter.Draw(size);
            Raylib.EndTextureMode();
        }

        public void Copy(RenderTexture picture) => painter.Copy(picture);

        public Image Develop() => Snapshot.Read(target);

        /// Drawing goes on after the calls return, until a pixel is asked for.
        public unsafe void Finish()
        {
            Rlgl.EnableFramebuffer(target.Id);
            Raylib.MemFree(Rlgl.ReadScreenPixels(1, 1));
            Rlgl.DisableFramebuffer();
        }

        public void Dispose()
        {
            Picture.Screen = null;
            Raylib.UnloadRenderTexture(target);
            painter.Dispose();
        }
    }
}
