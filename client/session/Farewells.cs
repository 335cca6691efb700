using Draskel.Online;

namespace Draskel.Client;

/// Asks relays what has become of raids that the player has given up, also while he plays the next one. They may be away for days.
sealed class Farewells : IRoomListener
{
    /// Between two questions. Relays that don't answer are asked less and less often.
    const float ShortestPause = 2, LongestPause = 30;

    RoomClient? line;
    ReconnectInformation? place;
    double nextQuestion, pause;

    /// So many times since he has given one up: each raid gets its turn.
    int asked;

    /// He has given one up, and waits for this answer. Or nobody asks any more.
    public void BeginAnew()
    {
        MakeWay();
        (asked, nextQuestion, pause) = (0, 0, ShortestPause);
    }

    /// Before his own line is opened: the relay may hear this one later, and would end his for it. The question is asked again.
    public void MakeWay()
    {
        line?.Drop();
        line = null;
    }

    /// Called each drawn frame. `mayAsk`: his own line can't end by it.
    public void Service(bool mayAsk)
    {
        line?.Service();
        if (line != null || !mayAsk || Clock.SinceStart < nextQuestion || OpenRaid.Unanswered is not { Length: > 0 } raids) return;
        place = raids[asked++ % raids.Length].Place!;
        pause = Math.Clamp(pause * 1.5f, ShortestPause, LongestPause);
        nextQuestion = Clock.SinceStart + pause;
        line = MultiplayerManager.NewClient();
        line.AddListener(this);
        line.GiveUp(place);
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        var relay = line!;
        line = null;
        if (relay.IsRoomLost) OpenRaid.Answer(place!, raid => raid.LoseRelay(relay.RelayAge, MultiplayerManager.ServerGone));
        else if (MultiplayerManager.WhyCalledOff(cause) is { } why) OpenRaid.Answer(place!, raid => raid with { WhyOver = why });
        else if (cause == DisconnectCause.ClientRequest) OpenRaid.Answer(place!, raid => raid.LearnOfOthers(relay.HasMissedOthers));
    }
}
