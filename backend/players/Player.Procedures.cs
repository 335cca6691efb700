using System.Text.Json;

namespace Draskel.Backend;

// Procedures: requests that name what they call, and carry its arguments as JSON.
public sealed partial class Player
{
    private readonly TokenBucket _invitations = new(10, TimeSpan.FromMinutes(1));

    /// <summary>The friends who have invited the player in the last minute, and when. One invitation from each friend is always shown. Further ones share a
    /// limit: an invitation covers the whole screen, and strangers may have become friends through the player's link.</summary>
    private readonly Dictionary<string, TimeSpan> _inviters = [];
    private readonly TokenBucket _repeatedInvitations = new(5, TimeSpan.FromMinutes(1));

    /// <summary>How much a won raid adds to the rating, in the mode that adds most.</summary>
    private const int MostWon = 20;

    /// <summary>Limits how often won raids raise the rating: nobody wins them faster. The server remembers a player for as long as this takes to refill, so
    /// logging in again doesn't help.</summary>
    private readonly TokenBucket _wins = new(3, TimeSpan.FromMinutes(5));

    public async Task<bool> TellInvitation(string friend, byte[] news)
    {
        var now = clock.SinceStart();
        foreach (var (inviter, at) in _inviters)
        {
            if (now - at >= TimeSpan.FromMinutes(1)) _inviters.Remove(inviter);
        }

        if (!_inviters.TryAdd(friend, now) && !_repeatedInvitations.TryTake(1, now)) return false;
        await Tell(news);
        return true;
    }

    internal async Task<string> Run(Call request)
    {
        using var json = JsonDocument.Parse(request.Json, new() { AllowDuplicateProperties = false });
        var with = new ProcedureArguments(json.RootElement);
        await (request.Procedure switch
        {
            Procedure.RpcInvitePlayerToPlay => Invite(with.Text("playerId"), with.Text("partyId"), with.Text("version"), with.Text("playID")),
            Procedure.RpcInvitePlayerToParty => Invite(with.Text("playerId"), with.Text("partyId"), with.Text("version"), ""),
            Procedure.RpcForceFriendship => Befriend(with.Text("inviterID"), with.Text("invitedID"), with.Text("code")),
            Procedure.AddScoreToLeaderboard => AddScore(with.Text("id"), with.Number("score"), with.Text("ownerId"), with.TextOr("change", "")),
            Procedure.CreateLeaderboard => with.Text("id") == Scores.Rating ? Task.CompletedTask : throw new Refused(403, "New boards can't be made."),
            _ => throw Refused.Malformed,
        });
        return "{}";
    }

    internal async Task<Rank[]> Run(ReadRank request)
    {
        if (request.Limit <= 0 || !Ids.IsOne(request.Owner) || request.Board != Scores.Rating) return [];
        return await scores.Read(request.Board, request.Owner) is { } score ? [new(request.Owner, score.ToString())] : [];
    }

    private async Task Invite(string friend, string party, string version, string play)
    {
        _ = OwnParty(party);
        if (_squad!.Members.Length >= _squad.MaxSize) throw new Refused(409, "Squad is full!");
        if (!(await friendships.Of(Id)).Contains(friend)) throw new Refused(403, "You can only invite friends.");
        if ((await Look([friend])).Count == 0) throw new Refused(404, "This player is offline.");
        if (!_invitations.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        await CurrentParty.Invite(friend);
        var name = (await accounts.Read([Id]))[0].DisplayName;
        var news = BackendProtocol.Event(new Notification(NotificationCode.PlayInvitation, Id, JsonSerializer.Serialize(new Dictionary<string, string>
        {
            ["version"] = version, ["partyId"] = party, ["username"] = name, ["playID"] = play,
        })));
        if (!await grains.GetGrain<IPlayer>(friend).TellInvitation(Id, news)) throw Refused.TooFast;
    }

    /// <summary>Called when this player has followed another one's invitation into the game. With the other's invite code, the two become friends. Without it,
    /// this only sends a friend request, since every player can read the other's id. In the request, <c>inviterID</c> is this player.</summary>
    private async Task Befriend(string caller, string other, string code)
    {
        if (caller != Id) throw Refused.ForOthers;
        if (!Ids.IsOne(other) || await accounts.Read([other]) is []) throw Refused.UnknownPlayer;
        if (!_requests.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        var isInvited = Ids.Knows(code, await accounts.ReadInviteCode(other));
        var outcome = isInvited ? await friendships.Force(Id, other) : await friendships.Ask(Id, other);
        await TellOutcome(other, outcome);
        // This player's game is notified as well, since his own list of friends has changed.
        if (outcome is Friendships.FriendRequestOutcome.Befriended or Friendships.FriendRequestOutcome.Linked or Friendships.FriendRequestOutcome.LinkedQuietly)
            await Tell(BackendProtocol.Event(new Notification(NotificationCode.RequestAccepted, other, "")));
    }

    /// <summary>Adds a raid's result to the player's rating. The client decides by how much, also for raids that it plays alone, of which the server knows nothing.</summary>
    private Task AddScore(string board, long change, string owner, string id)
    {
        if (owner != Id) throw Refused.ForOthers;
        if (id != "" && !Ids.IsOne(id)) throw Refused.Malformed;
        if (board != Scores.Rating || change is < -100 or > MostWon) throw new Refused(403, "This score isn't possible.");
        if (change > 0 && !_wins.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        return scores.Add(board, owner, change, id);
    }
}
