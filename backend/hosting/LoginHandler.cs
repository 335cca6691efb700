using System.Net;
using Draskel.Lockstep;
using Microsoft.Extensions.Hosting;

namespace Draskel.Backend;

/// <summary>Answers clients that haven't logged in: players who do so now, relays, and servers that need this one's port.</summary>
internal sealed class LoginHandler(
    HostSettings settings, Task<SessionRules> rules, Accounts accounts, ServerKey key, NewPlayerLimit newPlayerLimit, KeyGuessLimit keyGuessLimit,
    ConnectedPlayers connectedPlayers, DuplicateServerShutdown handover, IGrainFactory grains, IHostApplicationLifetime program, FaultLog faults)
{
    public async Task<User> Admit(Login login, IPAddress from)
    {
        if (login.Game != BackendProtocol.Game) throw new Refused(401, "This server belongs to another game.");
        if (login.Protocol != BackendProtocol.Protocol) throw Outdated(login.Protocol);

        // The player's game has other rules or designers' data than this server, so he couldn't play here. If a game has started this server and no player is
        // connected, the server ends. Otherwise, the login goes on, and only the relay refuses the player.
        if (HasOtherRules(login) && TryGiveWay()) throw Refused.Of(Refusal.GivesWay);
        if (login.DeviceId.Length is < 8 or > 128 || login.Former is { IsSound: false }) throw Refused.Malformed;
        if (login.Former != null) await accounts.TakeOver(login.Former, login.DeviceId, [await key.ReadName(), settings.Address.ToLowerInvariant()]);
        return await accounts.Login(login.DeviceId, login.Create, from, () => newPlayerLimit.MayCome(from));
    }

    public async Task<byte[]> Answer(ClientRequest? request, long number, AcceptedConnection visitor)
    {
        // A connection that is known already belongs to a relay. It isn't held up, since players wait for what it asks.
        if (!visitor.IsKnown && request is AnnounceRelay or Online.MayEnter) await keyGuessLimit.Await(visitor.From);
        switch (request)
        {
            case AnnounceRelay news when Ids.Knows(news.Key, settings.RelayKey):
                await grains.GetGrain<IRelays>(0).Announce(Place.Of(news.Relay), news.Rooms);
                return BackendProtocol.Answer(number, await key.ReadSecretOfRelays());
            case MayEnter question when Ids.Knows(question.Key, settings.RelayKey):
                return BackendProtocol.Answer(number, await MayEnter(question.UserId, question.Game, question.Room));
            case MakeWay when settings.IsStartedByGame:
                _ = handover.GiveWay();
                return BackendProtocol.Answer(number, true);
            case AnnounceRelay or Online.MayEnter:
                keyGuessLimit.Add(visitor.From);
                throw new Refused(401, "The relay's key is wrong.");
            default:
                throw request == null ? Refused.Malformed : Refused.NotLoggedIn;
        }
    }

    /// <summary>Answers a relay whether a user may enter a room. The account is read first: an id without an account must not create a grain in this host's
    /// memory. If reading fails, it is tried again, since the player can only wait for his raid.</summary>
    public async Task<Pass?> MayEnter(string userId, Guid game, string room)
    {
        if (await Retry.Do(() => accounts.Read([userId])) is not [var user]) return null;
        var entry = await grains.GetGrain<IPlayer>(userId).MayEnter(game, room);
        return entry?.ToPass(user.DisplayName);
    }

    public Refusal Refuse(Exception error)
    {
        if (Refused.Of(error) is { } refused) return new(refused.Code, refused.Message, refused.Code == 401 ? BackendProtocol.Protocol : null);
        faults.Tell("A login", error);
        return new(500, "The server has a problem. Please try again.");
    }

    private bool HasOtherRules(Login login) => login.Rules != null && rules.IsCompletedSuccessfully && rules.Result.Hash != login.Rules;

    private Refused Outdated(int protocol)
    {
        if (protocol < BackendProtocol.Protocol) return new(401, "There is a newer version of the game. Please update it.");
        TryGiveWay();
        return new(401, "The server is older than your game. Whoever runs it has to update it.");
    }

    /// <summary>Ends this server if another game has started it and no player is connected: then it is only in the way of this game.</summary>
    private bool TryGiveWay()
    {
        if (settings.Quit == null || connectedPlayers.Count > 0) return false;
        program.StopApplication();
        return true;
    }
}
