using Draskel.Online;

namespace Draskel.Client;

// Messages for which the squad waits are sent again until the server takes them.
public sealed partial class Matchmaking
{
    private const float SecondsToRepeat = 1;

    /// <summary>The newest message of each kind, and the kinds of which a message is on its way to the server. Of each kind, only one message is sent at a
    /// time, since the server limits messages.</summary>
    private readonly Dictionary<PartyMessage, object> _newest = [];
    private readonly HashSet<PartyMessage> _underWay = [];

    /// <summary>Tells the squad where its raid begins. If the leader is home again before this message arrives, the raid is cancelled: otherwise, the members
    /// would enter an empty one.</summary>
    private async Task SayStart(PartyMatchmakingForceStart start)
    {
        var step = _steps;
        if (!await SayWhile(() => _steps == step, OpcodeForceMatchmakingStart, start)) await SayCancel();
    }

    /// <summary>Tells the squad that its raid is cancelled, unless the player is on his way into another one by now.</summary>
    private Task SayCancel() => SayWhile(() => _stage is Stage.Home or Stage.SettingOut, OpcodeSentMatchmakingCancel, new PlayCancel(Automatic: false));

    private Task SayUnready() => SayWhile(() => !IsReady, OpcodeSetReadyStatus, new SetReadyStatus(me.Id, Ready: false));

    /// <summary>Sends a message again as long as it is true. False: it never arrived, and isn't true any more or was replaced by a newer one.</summary>
    private async Task<bool> SayWhile<T>(Func<bool> isTrue, PartyMessage opCode, T body) where T : class
    {
        _newest[opCode] = body;
        while (isTrue() && _newest[opCode] == body)
        {
            if (!_underWay.Add(opCode))
            {
                await MainThread.NextFrame();
                continue;
            }
            try
            {
                if (await TrySay(opCode, body)) return true;
            }
            finally
            {
                // Also if the player has left the squad since then, which ends `TrySay` with an exception.
                _underWay.Remove(opCode);
            }
            for (var end = Clock.SinceStart + SecondsToRepeat; Clock.SinceStart < end;) await MainThread.NextFrame();

            // The message needn't be repeated: either the player has no squad mates, or his connection is lost, and the server tells the squad.
            if (!me.Socket.IsConnected || me.Squad.Members.Count < 2) return true;
        }
        return false;
    }

    /// <summary>Sends a message once. False: the server hasn't taken it, but may take it later. True: it needn't be sent again. That is also so if the server
    /// refuses it for good, for example because the player doesn't lead the squad any more.</summary>
    private async Task<bool> TrySay<T>(PartyMessage opCode, T body) where T : class
    {
        try
        {
            await me.Squad.Say(opCode, body);
            return true;
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            LogTolvanhex.Social.Log($"The squad hasn't heard message {opCode:D}: {error.Message}");
            return error is BackendException { IsPassing: false };
        }
    }
}
