using QZAttribution.Attribution;

namespace Draskel.Publisher;

/// <summary>Creates the publisher's services for this machine.</summary>
public static class Services
{
    /// <summary>The link that opened the game, if any.</summary>
    public static string Link { get; set; } = "";

    public static IAnalytics Analytics => _analytics ??= new FileAnalytics();
    private static IAnalytics? _analytics;

    public static Node Build() => new("Services") { new HouseAds(), new ConsentDialog(), new ProjectServerInterface() };

    /// <summary><c>follower</c>: the game's own component that handles links.</summary>
    public static Node BuildAttribution(Component follower) =>
        new("Attribution") { new AttributionEventsListener(), new AttributionService { Link = Link }, follower };
}
