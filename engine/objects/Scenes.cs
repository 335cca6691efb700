using System.Numerics;

namespace Draskel.Engine;

/// <summary>The loaded scenes. A scene is a template marked with [Scene]; the children of the node that it builds are the scene's roots.</summary>
public static class Scenes
{
    private static readonly Scene KeptRoot = new("kept alive");
    private static readonly List<Scene> Loaded = [];
    private static readonly List<SceneLoading> Coming = [];

    /// <summary>Raised when everything in the new scene is created and the old one is destroyed.</summary>
    public static Notice ActiveChanged { get; } = new();

    /// <summary>Holds the nodes that outlive their scenes.</summary>
    internal static Node Kept => KeptRoot;

    /// <summary>The name of the scene into which nodes without a parent are put.</summary>
    public static string Active => ActiveScene.Name;

    private static Scene ActiveScene
    {
        get => !field.IsDead ? field : Loaded.Count > 0 ? Loaded[^1] : KeptRoot;
        set;
    } = KeptRoot;

    /// <summary>Whether a scene is being loaded. How long that takes depends on the machine.</summary>
    internal static bool IsLoading => Coming.Count > 0;

    /// <summary>Destroys everything but what is kept alive, and builds this scene. That happens in the next <c>Step</c>, so that the caller can finish
    /// first.</summary>
    public static void Load(string name) => Coming.Add(new(name, add: false, prepared: Task.CompletedTask));

    /// <summary>Loads a scene, after its preparations have run on another thread. <c>add</c>: whether the scenes that are loaded now stay.</summary>
    public static SceneLoading LoadAsync(string name, bool add = false)
    {
        var loading = new SceneLoading(name, add);
        Coming.Add(loading);
        return loading;
    }

    /// <summary>For programs that run frames faster than real time: all scenes that are being loaded are built in the next frame, however busy the machine is.</summary>
    public static void AwaitLoading()
    {
        foreach (var loading in Coming) loading.AwaitPreparation();
    }

    /// <summary>Puts a tree that code has built into the active scene.</summary>
    public static void Add(Node root) => Place(root, null, null, null);

    /// <summary>Makes a node outlive every scene. It becomes a root.</summary>
    public static void KeepAlive(Node node) => node.MoveTo(KeptRoot, keepWorld: true);

    public static T? Find<T>(bool inactive = false) where T : class
    {
        foreach (var scene in Loaded) if (scene.InChildren<T>(inactive) is { } found) return found;
        return KeptRoot.InChildren<T>(inactive);
    }

    public static T[] FindAll<T>(bool inactive = false) where T : class
    {
        using var found = PooledList<T>.Take();
        foreach (var scene in Loaded) scene.Collect(found.Items, inactive);
        KeptRoot.Collect(found.Items, inactive);
        return [.. found.Items];
    }

    /// <summary>The first active node of this name.</summary>
    public static Node? FindNode(string name)
    {
        foreach (var scene in Loaded)
            foreach (var root in scene.Children) if (root.Named(name) is { } found) return found;
        foreach (var root in KeptRoot.Children) if (root.Named(name) is { } found) return found;
        return null;
    }

    /// <summary>Puts a new tree into the active scene, or below <c>parent</c>. Position and rotation are set first, so that <c>OnCreated</c> and
    /// <c>OnEnabled</c> already see them.</summary>
    internal static Node Place(Node root, Node? parent, Vector3? position, Quaternion? rotation)
    {
        var target = parent.OrNone() ?? ActiveScene;
        if (position != null) root.MoveIn(parent.OrNone(), target.ToLocal(position.Value));
        if (rotation != null) root.LocalRotation = Quaternion.Inverse(target.Rotation) * rotation.Value;
        root.MoveTo(target, keepWorld: false);
        return root;
    }

    /// <summary>Builds a scene and adds it to those that are loaded.</summary>
    internal static Scene Open(string name, bool isActive)
    {
        var built = Content.Build(name);
        var scene = new Scene(name);
        Loaded.Add(scene);
        if (isActive) ActiveScene = scene;
        scene.Fill(built);
        return scene;
    }

    internal static void Close(Scene scene)
    {
        scene.Destroy();
        Loaded.Remove(scene);
    }

    internal static void Step()
    {
        for (var i = 0; i < Coming.Count; i++)
        {
            if (!Coming[i].IsPrepared) continue;
            var loading = Coming[i];
            Coming.RemoveAt(i--);
            try
            {
                Build(loading);
            }
            catch (Exception e)
            {
                Log.Exception(new($"Scene \"{loading.Name}\" can't be built: {e.Message}", e));
                loading.Fail(e);
            }
        }
    }

    internal static void Reset()
    {
        Coming.Clear();
        foreach (var scene in Loaded) scene.Destroy();
        for (var i = KeptRoot.Children.Count - 1; i >= 0; i--) KeptRoot.Children[i].Destroy();
        Loaded.Clear();
        ActiveChanged.Clear();
        DestroyQueue.Bury();
    }

    private static void Build(SceneLoading loading)
    {
        if (!loading.Add)
        {
            foreach (var scene in Loaded) scene.Destroy();
            Loaded.Clear();

            // Runs the last hooks of the old scene: its managers must be gone before new ones take their places.
            DestroyQueue.Bury();
        }

        var next = Open(loading.Name, isActive: !loading.Add || ActiveScene == KeptRoot);
        loading.Finish();
        if (ActiveScene == next) ActiveChanged.Raise();
    }
}

/// <summary>Holds the roots of a scene. Their <c>Parent</c> is null all the same.</summary>
internal sealed class Scene : Node
{
    public Scene(string name) : base(name) => EnterScene();

    /// <summary>Takes over the roots while it is inactive, so that everything is created before anything is enabled.</summary>
    public void Fill(Node built)
    {
        Active = false;
        while (built.Children.Count > 0) built.Children[0].MoveTo(this, keepWorld: false);
        Active = true;
    }
}
