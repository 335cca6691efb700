namespace Draskel.Engine;

/// What is loaded. A scene is registered like a template, by its name.
public static class Scenes
{
    /// Everything in the new scene is created, and the old one is dead.
    public static Notice ActiveChanged { get; } = new();

    /// Destroys everything but what is kept alive.
    public static void Load(string name) { }

    /// Add: beside what is there.
    public static Loading LoadAsync(string name, bool add = false) => new();
    public static void Unload(string name) { }

    /// Puts a node that code has built into the active scene.
    public static void Add(Node node) { }

    /// Survives every scene.
    public static void KeepAlive(Node node) { }

    public static T? Find<T>(bool inactive = false) where T : class => null;
    public static T[] FindAll<T>(bool inactive = false) where T : class => [];
    public static Node? FindNode(string name) => null;

    internal static void Step() { }
}

/// A scene on its way.
public sealed class Loading
{
    /// From 0 to 1.
    public float Progress { get; internal set; }
    public bool Done { get; internal set; }
}
