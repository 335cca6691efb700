namespace QZAttribution.Attribution;

/// Finds out what brought the player here. On a desktop that is a link among the program's arguments, as in
/// draskel://FRIEND_INVITE?af_sub1=USER
public sealed class AttributionService : Component
{
    const string LinkFile = "link.txt";

    /// Whoever sends a longer one wants something else with it. An id and a code have some seventy letters.
    const int LongestParameter = 200;

    public Notice<DeepLink> OnDeepLink { get; } = new();

    /// Empty: the game was opened without one.
    public string Link { get; init; } = "";

    /// To the game that runs already with this profile.
    public static void HandOver(string link) => Files.Replace(LinkFile, link);

    /// One frame late, when everybody has had time to listen.
    protected override void OnStarted()
    {
        if (Link.Length > 0) Invoke(() => OnDeepLink.Raise(Read(Link)), 0);
        Invoke(TakeOver, 1, every: 1);
    }

    void TakeOver()
    {
        if (!Files.Exists(LinkFile)) return;
        var link = Files.Read(LinkFile)!;
        Files.Delete(LinkFile);
        OnDeepLink.Raise(Read(link));
    }

    public void Write(string tag, string text) => Log.Info($"{tag}: {text}");

    public static DeepLink Read(string link)
    {
        // Whoever was sent one copies the words around it as well.
        link = Array.Find(link.Split(), static word => word.Contains("://")) ?? link;
        if (!Uri.TryCreate(link, UriKind.Absolute, out var address)) return new(DeepLinkStatus.Error);
        if (address.Host.Length == 0) return new(DeepLinkStatus.NotFound);

        const string inviter = "af_sub1=";
        var parameter = address.Query.TrimStart('?').Split('&').FirstOrDefault(part => part.StartsWith(inviter, StringComparison.Ordinal));
        return parameter?.Length > inviter.Length + LongestParameter ? new(DeepLinkStatus.Error)
            : new(DeepLinkStatus.Found, address.Host.ToUpperInvariant(), Uri.UnescapeDataString(parameter?[inviter.Length..] ?? ""));
    }
}
