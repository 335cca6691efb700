using Draskel.Online;

namespace Draskel.Client;

// What his mates wait for is said again until the server takes it.
public sealed partial class Matchmaking
{
    const float SecondsToRepeat = 1;

    /// Of each kind the newest word, and those kinds of which one is on its way to the server: it refuses whoever says too much.
    readonly Dictionary<PartyMessage, object> newest = [];
    readonly HashSet<PartyMessage> underWay = [];

    /// Once he is home again, they would come into an empty raid.
    async Task SayStart(PartyMatchmakingForceStart start)
    {
        var step = steps;
        if (!await SayWhile(() => steps == step, OPCODE_FORCE_MATCHMAKING_START, start)) await SayCancel();
    }

    /// Whoever has set out anew has told them more by then.
    Task SayCancel() => SayWhile(() => stage is Stage.Home or Stage.SettingOut, OPCODE_SENT_MATCHMAKING_CANCEL, new PlayCancel(automatic: false));

    Task SayUnready() => SayWhile(() => !IsReady, OPCODE_SET_READY_STATUS, new SetReadyStatus(me.Id, ready: false));

    /// False: it isn't true any more, or was said anew, and nobody has heard it.
    async Task<bool> SayWhile<T>(Func<bool> isTrue, PartyMessage opCode, T body) where T : class
    {
        newest[opCode] = body;
        while (isTrue() && newest[opCode] == body)
        {
            if (!underWay.Add(opCode))
            {
                await MainThread.NextFrame();
                continue;
            }
            var isSaid = await IsSaid(opCode, body);
            underWay.Remove(opCode);
            if (isSaid) return true;
            for (var end = Clock.SinceStart + SecondsToRepeat; Clock.SinceStart < end;) await MainThread.NextFrame();

            // If his line breaks, they hear of that.
            if (!me.Socket.IsConnected || me.Squad.Members.Count < 2) return true;
        }
        return false;
    }

    /// True also if it concerns nobody: he has no such squad any more, or leads it no longer.
    async Task<bool> IsSaid<T>(PartyMessage opCode, T body) where T : class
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
