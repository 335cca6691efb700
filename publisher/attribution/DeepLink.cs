namespace QZAttribution.Attribution;

public enum DeepLinkStatus { Found, NotFound, Error }

/// A link that opened the game, such as a friend's invitation. `IsDeferred`: it came with the installation.
public sealed record DeepLink(DeepLinkStatus Status, string Value = "", string Parameter = "", bool IsDeferred = false);
