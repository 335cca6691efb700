using Draskel.Online;

namespace Draskel.Client;

/// Asks relays what has become of raids in which the player was when his line broke or his program ended. They may be away for days.
sealed class RaidInquiry : IRoomListener
{
    const float SecondsBetween = 3;

    RoomClient? line;
    OpenRaid? raid;
    double next;

    /// Each gets its turn.
    int asked;

    /// His character still waits there.
    public Notice<(OpenRaid Raid, RaidAnswer Answer)> OnGoesOn { get; } = new();

    /// Called each drawn frame. `mayAsk`: he has time for the answer, and no line of his own on its way, which the relay would end for this one.
    public void Service(bool mayAsk)
    {
        line?.Service();
        if (!mayAsk)
        {
            line?.Drop();
            (line, next) = (null, 0);
        }
        if (line != null || !mayAsk || Clock.SinceStart < next || PlayerDataManager.Instance!.Belongings.Raids is not { Count: > 0 } raids) return;
        (raid, next) = (raids[asked++ % raids.Count], Clock.SinceStart + SecondsBetween);
        if (ReconnectInformation.Read(raid.Place) is not { } place)
        {
            RaidEndManager.Instance!.Learn(raid, []);
            return;
        }
        line = MultiplayerManager.NewClient();
        line.AddListener(this);
        line.AskAfter(place, raid.IsGivenUp);
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        var answer = line!.Answer;
        line = null;
        if (answer is { SecondsLeft: 0 }) RaidEndManager.Instance!.Learn(raid!, answer.Fate);
        else if (answer != null && !raid!.IsGivenUp) OnGoesOn.Raise((raid, answer));

        // Nobody's things hang on another one's machine for longer than a raid lasts.
        else if (answer == null && DateTime.Now > raid!.HeardAt + ReconnectInformation.Lifetime) RaidEndManager.Instance!.Learn(raid, []);
    }
}
