using System.Text.Json.Serialization;

namespace Draskel.Online;

/// The procedures that a client can call on the server by name.
[JsonConverter(typeof(JsonStringEnumConverter<Procedure>))]
public enum Procedure { rpcInvitePlayerToPlay, rpcInvitePlayerToParty, rpcForceFriendship, addScoreToLeaderboard, createLeaderboard }
