namespace Draskel.Client;

/// <summary>A place that the map's designer has named. A character that is put there looks in its direction.</summary>
public sealed class MapPoint : Component
{
    public static Node? Find(string name) => Array.Find(Scenes.FindAll<MapPoint>(), point => point.Node.Name == name)?.Node;
}

/// <summary>A view that the map's designer has named.</summary>
public sealed class MapCamera : Component
{
    public required VirtualCamera Camera { get; init; }

    public static VirtualCamera? Find(string name) => Array.Find(Scenes.FindAll<MapCamera>(), view => view.Node.Name == name)?.Camera;
}
