namespace Draskel.Client;

/// The scenes by name. Maps come as further ones.
public static class GameScenes
{
    public const string Start = "start", Main = "main", NoStart = "no-start";
}
