namespace Draskel.Online;

/// Into a room: where it is, or will be, and what proves there who the player is.
public sealed record RelayAccess(Region Relay, string Secret);
