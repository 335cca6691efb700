using Draskel.Online;

namespace Draskel.Client;

/// Asks relays what has become of raids in which the player was when his line broke or his program ended. They may be away for days.
sealed class RaidInquiry : IRoomListener
{
    const float SecondsBetween = 3;

    /// His own line may have woken up late.
    static readonly TimeSpan timeToAnswer = TimeSpan.FromMinutes(1);

    /// Of that one question takes no more, however long his machine slept meanwhile.
    static readonly TimeSpan timeOfQuestion = TimeSpan.FromSeconds(10);

    RoomClient? line;
    UnfinishedRaid? raid;
    double next;

    /// Each gets its turn.
    int asked;

    /// His character still waits there.
    public Notice<(UnfinishedRaid Raid, RaidAnswer Answer)> OnGoesOn { get; } = new();

    /// Nobody's things hang on another one's machine for longer than a raid lasts: if it doesn't answer, this one is called off then.
    public static DateTime EndOf(UnfinishedRaid raid)
    {
        var (isOver, isSilent) = (raid.HeardAt + ReconnectInformation.Lifetime, RaidEndManager.Now + timeToAnswer - raid.Silence);
        return isOver > isSilent ? isOver : isSilent;
    }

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
        var (answer, took) = (line!.Answer, TimeSpan.FromSeconds(Math.Max(SecondsBetween, Clock.SinceStart - next + SecondsBetween)));
        line = null;

        // His clock may have been set back.
        if (raid!.HeardAt > RaidEndManager.Now) raid.HeardAt = RaidEndManager.Now;
        raid.Silence = answer != null ? default : raid.Silence + (took < timeOfQuestion ? took : timeOfQuestion);
        if (answer is { SecondsLeft: > 0 })
        {
            if (!raid.IsGivenUp) OnGoesOn.Raise((raid, answer));
        }

        // A page tells it, and would close whatever he looks at.
        else if (UIManager.Instance is { IsClear: true } && (answer != null || RaidEndManager.Now >= EndOf(raid))) RaidEndManager.Instance!.Learn(raid, answer?.Fate ?? []);
    }
}
