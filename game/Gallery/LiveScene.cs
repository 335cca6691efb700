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
        using var still = new Still(name, new(1600, 900));
        ClientRandom.Seed(1);
        Picture.Scale = 2;
        Scenes.Load(Find(name)!);
        for (var passed = 0f; passed < time; passed += Step) still.Draw(passed);
        return Snapshot.Read(still.Target);
    }

    public static Measurement.ITrial Try(string name)
    {
        var trial = new Still(name, Measurement.Size);
        Scenes.Load(Find(name)!);
        return trial;
    }

    static string? Find(string name) => Content.Templates.FirstOrDefault(each => each == name || each == Prefix + name);

    /// Shows frames on a picture instead of in a window.
    sealed class Still : IScreen, Measurement.ITrial
    {
        readonly FramePainter painter = new();
        readonly Input input;

        public Still(string name, Vector2 size)
        {
            (Name, input) = (name, new() { Window = size });
            Target = Raylib.LoadRenderTexture((int)size.X, (int)size.Y);
            Picture.Screen = this;
        }

        public string Name { get; }
        public RenderTexture2D Target { get; }
        public string Count => $"{painter.WorldCount.Draws + painter.InterfaceDraws} draw calls, {painter.WorldCount.Triangles} triangles";

        public void Draw(float time) => Engine.Engine.Frame(input, Step);

        void IScreen.Draw()
        {
            painter.Prepare(input.Window);
            Raylib.BeginTextureMode(Target);
            painter.Draw(input.Window);
            Raylib.EndTextureMode();
        }

        void IScreen.Copy(RenderTexture picture) => painter.Copy(picture);

        public void Dispose()
        {
            Picture.Screen = null;
            Raylib.UnloadRenderTexture(Target);
            painter.Dispose();
        }
    }
}
