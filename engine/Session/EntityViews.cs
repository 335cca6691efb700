namespace Draskel.Engine;

public static class EntityViews
{
    internal static void Create() { }
    internal static void Place() { }
    internal static void RemoveVanished() { }
}
