using System.Text.Json;

namespace Draskel.Backend;

// What is called by a name and a text.
public sealed partial class Player
{
    private const int Invitation = 11;

    private readonly Allowance _invitations = new(10, TimeSpan.FromMinutes(1));

    internal async Task<string> Run(Call request)
    {
        using var json = JsonDocument.Parse(request.Json, new() { AllowDuplicateProperties = false });
        var body = json.RootElement;
        await (request.Procedure switch
        {
            "rpcInvitePlayerToPlay" => Invite(Text(body, "playerId"), Text(body, "partyId"), Text(body, "version"), Text(body, "playID")),
            "rpcInvitePlayerToParty" => Invite(Text(body, "playerId"), Text(body, "partyId"), Text(body, "version"), ""),
            "rpcForceFriendship" => Befriend(Text(body, "inviterID"), Text(body, "invitedID")),
            "addScoreToLeaderboard" => AddScore(Text(body, "id"), body.GetProperty("score").GetInt64(), Text(body, "ownerId")),
            "createLeaderboard" => Text(body, "id") == Scores.Rating ? Task.CompletedTask : throw new Refused(403, "New boards can't be made."),
            _ => throw new Refused(404, "The server doesn't know this. Please update the game."),
        });
        return "{}";
    }

    internal async Task<Rank[]> Run(ReadRank request) => request.Limit > 0 && Ids.IsOne(request.Owner) && request.Board == Scores.Rating &&
        await scores.Read(request.Board, request.Owner) is { } score ? [new(request.Owner, score.ToString())] : [];

    private async Task Invite(string friend, string party, string version, string play)
    {
        _ = OwnParty(party);
        if (_squad!.Members.Length >= _squad.MaxSize) throw new Refused(409, "Squad is full!");
        if (!(await friendships.Of(Id)).Contains(friend)) throw new Refused(403, "You can only invite friends.");
        if ((await Look([friend])).Count == 0) throw new Refused(404, "This player is offline.");
        if (!_invitations.Take(clock.GetUtcNow())) throw Refused.TooFast;
        var name = (await accounts.Read([Id]))[0].DisplayName;
        await Notify(friend, Invitation, JsonSerializer.Serialize(new Dictionary<string, string>
        {
            ["version"] = version, ["partyId"] = party, ["username"] = name, ["playID"] = play,
        }));
    }

    /// He has followed the other's invitation into the game, so both want it. His message calls him the inviter.
    private async Task Befriend(string caller, string other)
    {
        if (caller != Id) throw new Refused(403, "Players speak only for themselves.");
        if (!Ids.IsOne(other) || await accounts.Read([other]) is []) throw Refused.UnknownPlayer;
        var outcome = await friendships.Force(Id, other);
        await TellOutcome(other, outcome);
        // His own list has changed as well.
        if (outcome == Friendships.Outcome.Befriended) await Tell(Wire.Event(new Notification(-3, other, "")));
    }

    /// The client decides how a raid changes the rating, so at least no raid changes much.
    private Task AddScore(string board, long change, string owner)
    {
        if (owner != Id) throw new Refused(403, "Players speak only for themselves.");
        if (board != Scores.Rating || change is < -100 or > 100) throw new Refused(403, "This score isn't possible.");
        return scores.Add(board, owner, change);
    }

    private static string Text(JsonElement body, string name) =>
        body.GetProperty(name).GetString() is { Length: <= 200 } text ? text : throw Refused.Malformed;
}
