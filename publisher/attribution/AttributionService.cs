namespace QZAttribution.Attribution;

/// <summary>Finds out what brought the player here. On a desktop that is a link among the program's arguments, as in draskel://FRIEND_INVITE?af_sub1=USER</summary>
public sealed class AttributionService : Component
{
    private const string LinkFile = "link.txt";

    /// <summary>Longer parameters are refused: the id and the code of an invitation have some seventy letters.</summary>
    private const int LongestParameter = 200;

    public Notice<DeepLink> OnDeepLink { get; } = new();

    /// <summary>The link that opened the game. Empty: there was none.</summary>
    public string Link { get; init; } = "";

    /// <summary>Passes a link to the game that already runs with this profile.</summary>
    public static void HandOver(string link) => Files.Replace(LinkFile, link);

    /// <summary>The link is announced one frame late, when everything has subscribed.</summary>
    protected override void OnStarted()
    {
        if (Link.Length > 0) Invoke(() => OnDeepLink.Raise(Read(Link)), 0);
        Invoke(TakeOver, 1, every: 1);
    }

    private void TakeOver()
    {
        if (!Files.Exists(LinkFile)) return;
        var link = Files.Read(LinkFile)!;
        Files.Delete(LinkFile);
        OnDeepLink.Raise(Read(link));
    }

    public void Write(string tag, string text) => Log.Info($"{tag}: {text}");

    public static DeepLink Read(string link)
    {
        // Players who paste a link that they were sent often copy the words around it as well.
        link = Array.Find(link.Split(), static word => word.Contains("://")) ?? link;
        if (!Uri.TryCreate(link, UriKind.Absolute, out var address)) return new(DeepLinkStatus.Error);
        if (address.Host.Length == 0) return new(DeepLinkStatus.NotFound);

        const string inviter = "af_sub1=";
        var parameter = address.Query.TrimStart('?').Split('&').FirstOrDefault(part => part.StartsWith(inviter, StringComparison.Ordinal));
        return parameter?.Length > inviter.Length + LongestParameter ? new(DeepLinkStatus.Error)
            : new(DeepLinkStatus.Found, address.Host.ToUpperInvariant(), Uri.UnescapeDataString(parameter?[inviter.Length..] ?? ""));
    }
}
