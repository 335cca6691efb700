namespace Draskel.Client;

/// The scenes' names. Each map is a scene, too, with the map's name.
public static class GameScenes
{
    public const string Start = "start", Main = "main", NoStart = "no-start";
}
