using System.Numerics;
using Draskel.Client.Gallery.Samples;
using Draskel.Engine;
using Draskel.Engine.Display;
using Draskel.Engine.Models;
using Draskel.Engine.Rendering;
using Draskel.Lockstep;
using Raylib_cs;
using Image = Raylib_cs.Image;

namespace Draskel.Client.Gallery;

/// <summary>Shows scenes made of nodes, as the game has them. A scene marked with [Scene("look/NAME")] is listed, and opens as NAME. Any other one opens by its
/// full name.</summary>
internal static class LiveScene
{
    private const string Prefix = "look/", Stage = "stage";
    private const float Step = 1f / 60, LongestBeginning = 60, Settling = 3;

    private static string _shown = "";

    /// <summary>Whether the world is drawn more coarsely, as the game does by itself on machines without a graphics card.</summary>
    private static bool IsSaving => FrameOutput.Quality == Quality.Cheap;

    public static IEnumerable<string> Names =>
        Content.Templates.Where(name => name.StartsWith(Prefix, StringComparison.Ordinal)).Select(name => name[Prefix.Length..]).Order();

    /// <summary>Whether <c>name</c> opens a scene made of nodes. A painted scene of the same name comes first.</summary>
    public static bool Has(string name) => !SceneList.Has(name) && Find(name) != null;

    public static void Play(string name, Quality? quality)
    {
        using var window = new Window($"Draskel: {name}", 1280, 720, quality);
        Load(name);
        window.Run();
    }

    /// <summary>Takes a picture of a scene. In full quality, it is drawn twice as large and shrunk, which smooths its edges. Null <c>time</c>: the picture is
    /// taken once the scene has loaded. If the scene has a <c>Showground</c>, its script is played first.</summary>
    public static Image Take(string name, float? time, (int Width, int Height) size)
    {
        using var still = new OffscreenDisplay(size.Width, size.Height);
        ClientRandom.Seed(1);
        FrameOutput.Scale = IsSaving ? ScreenResolution.PerformanceScale : 2;
        Load(name);
        Pass(time ?? 1);
        if (time == null && IsBeginning)
        {
            // These frames aren't drawn, since drawing takes most of the time.
            FrameOutput.Screen = null;
            for (var passed = 0f; IsBeginning && passed < LongestBeginning; passed += Step) Pass(Step);
            Pass(Settling);
            FrameOutput.Screen = still;
            Pass(1);
        }
        return Snapshot.Read(still.Target);

        void Pass(float seconds)
        {
            for (var passed = 0f; passed < seconds; passed += Step)
            {
                Scenes.AwaitLoading();
                still.Frame(Step);
            }
        }
    }

    public static DrawTimeMeasurement.IMeasuredDrawing Try(string name)
    {
        var trial = new MeasuredLiveScene(name);
        if (IsSaving) FrameOutput.Scale = ScreenResolution.PerformanceScale;
        Load(name);
        return trial;
    }

    private static bool IsBeginning => InitializationManager.Instance is { } start
        && (start.SplashCanvas.Active || UIManager.Instance is not { LoadingScreen.Active: false }
            || Scenes.FindAll<Showground>().Any(static stage => !stage.IsOver));

    private static void Load(string name)
    {
        _shown = Find(name)!;
        var isWhole = _shown.StartsWith(Prefix, StringComparison.Ordinal)
            || _shown is GameScenes.Start or GameScenes.Main or GameScenes.NoStart
            || GameAssets.All.Find<MapAsset>(_shown) != null;
        Scenes.Load(isWhole ? _shown : Stage);
    }

    /// <summary>Shows a single object of the world or a single effect, with the light and the camera that it doesn't have itself.</summary>
    [Scene(Stage)]
    private static Node BuildStage()
    {
        var thing = Content.Build(_shown);
        var height = thing.InChildren<HealthDisplayer>(inactive: true)?.Node.LocalPosition.Y ?? 2.5f;

        // Only the view's children are shown: the view itself would look for its entity.
        Node[] things = GameAssets.All.Find<EntityPrototype>(_shown) != null ? [.. thing.Children] : [thing];
        return new()
        {
            things,
            new Node("Ground") { new Landscape() },
            new Node("Camera")
            {
                LocalPosition = new Vector3(0, 1.1f, 2.6f) * height, LocalEuler = new(13, 180, 0),
                Components = { new Camera { FieldOfView = 40 } },
            },
        };
    }

    /// <summary>Finds a scene or a template. Null: there is none, or it has a model, which <c>ModelCard</c> shows instead.</summary>
    private static string? Find(string name)
    {
        return Content.Templates.FirstOrDefault(template => template == Prefix + name || template == name && IsShownAlone());

        bool IsShownAlone() => name != Stage && !Catalogues.Models.Has(ItemManager.ModelOf(name));
    }

    private sealed class MeasuredLiveScene(string name) : DrawTimeMeasurement.IMeasuredDrawing
    {
        private readonly OffscreenDisplay _still = new((int)DrawTimeMeasurement.Size.X, (int)DrawTimeMeasurement.Size.Y);

        public string Name => name;
        public RenderTexture2D Target => _still.Target;
        public string Count => $"{_still.WorldCount.Draws + _still.InterfaceDraws} draw calls, {_still.WorldCount.Triangles} triangles";

        public void Draw(float time) => _still.Frame();
        public void Dispose() => _still.Dispose();
    }
}
