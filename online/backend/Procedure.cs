using System.Text.Json.Serialization;

namespace Draskel.Online;

/// <summary>The procedures that a client can call on the server by name.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Procedure>))]
public enum Procedure
{
    [JsonStringEnumMemberName("rpcInvitePlayerToPlay")] RpcInvitePlayerToPlay,
    [JsonStringEnumMemberName("rpcInvitePlayerToParty")] RpcInvitePlayerToParty,
    [JsonStringEnumMemberName("rpcForceFriendship")] RpcForceFriendship,
    [JsonStringEnumMemberName("addScoreToLeaderboard")] AddScoreToLeaderboard,
    [JsonStringEnumMemberName("createLeaderboard")] CreateLeaderboard,
}
