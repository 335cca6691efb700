namespace Draskel.Client;

/// Marks the shop's badge among the others.
public sealed class NotificationShop : Component;
