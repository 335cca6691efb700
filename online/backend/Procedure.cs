using System.Text.Json.Serialization;

namespace Draskel.Online;

/// What the server does for a client that calls it by its name.
[JsonConverter(typeof(JsonStringEnumConverter<Procedure>))]
public enum Procedure { rpcInvitePlayerToPlay, rpcInvitePlayerToParty, rpcForceFriendship, addScoreToLeaderboard, createLeaderboard }
