namespace Draskel.Client;

/// <summary>The scenes' names. Each map is a scene, too, with the map's name.</summary>
public static class GameScenes
{
    public const string Start = "start", Main = "main", NoStart = "no-start";
}
