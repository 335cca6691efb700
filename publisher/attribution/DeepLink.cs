namespace QZAttribution.Attribution;

public enum DeepLinkStatus { Found, NotFound, Error }

/// <summary>A link to the game, such as a friend's invitation. <c>IsDeferred</c>: it came with the installation.</summary>
public sealed record DeepLink(DeepLinkStatus Status, string Value = "", string Parameter = "", bool IsDeferred = false);
