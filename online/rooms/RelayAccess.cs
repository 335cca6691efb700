namespace Draskel.Online;

/// <summary>What a player needs to get into a room: the relay that has it, or will have it, and the secret that proves there who he is.</summary>
public sealed record RelayAccess(Region Relay, string Secret);
