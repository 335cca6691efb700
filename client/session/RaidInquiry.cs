using Draskel.Online;

namespace Draskel.Client;

/// <summary>Asks relays what has become of raids in which the player's connection or program has ended. A relay may be away for days.</summary>
internal sealed class RaidInquiry : IRoomListener
{
    private const float SecondsBetween = 3;

    /// <summary>How long a relay must have been asked in vain before its raid is called off: the player's own connection may just have come back.</summary>
    private static readonly TimeSpan TimeToAnswer = TimeSpan.FromMinutes(1);

    /// <summary>At most this much of one question counts as silence: the player's machine may have slept since the question was sent.</summary>
    private static readonly TimeSpan TimeOfQuestion = TimeSpan.FromSeconds(10);

    private RoomClient? _client;
    private UnfinishedRaid? _raid;
    private double _next;

    /// <summary>How many questions were asked so far. It decides which raid is asked about next, since they take turns.</summary>
    private int _asked;

    /// <summary>A relay has answered that the player's character still waits in its raid.</summary>
    public Notice<(UnfinishedRaid Raid, LeftRaidStatus Answer)> OnGoesOn { get; } = new();

    /// <summary>When a raid is called off because its relay doesn't answer. The player gets his things back then: he shouldn't have to wait for that relay for
    /// longer than a raid can last.</summary>
    public static DateTime EndOf(UnfinishedRaid raid)
    {
        var endOfRaid = raid.HeardAt + ReconnectInformation.Lifetime;
        var endOfSilence = RaidEndManager.Now + TimeToAnswer - raid.Silence;
        return endOfRaid > endOfSilence ? endOfRaid : endOfSilence;
    }

    /// <summary>Called in each drawn frame. <c>mayAsk</c>: the player has time for the answer, and isn't connecting to a raid. If his game asked while it
    /// connects, the relay could end the connection to that raid.</summary>
    public void Service(bool mayAsk)
    {
        _client?.Service();
        if (!mayAsk)
        {
            _client?.Drop();
            _client = null;
            _next = 0;
        }
        if (_client != null || !mayAsk || Clock.SinceStart < _next) return;
        if (PlayerDataManager.Instance!.Belongings.Raids is not { Count: > 0 } raids) return;
        _raid = raids[_asked++ % raids.Count];
        _next = Clock.SinceStart + SecondsBetween;
        if (ReconnectInformation.Read(_raid.Place) is not { } place)
        {
            RaidEndManager.Instance!.Learn(_raid, []);
            return;
        }
        _client = MultiplayerManager.NewClient();
        _client.AddListener(this);
        _client.AskAfter(place, _raid.IsGivenUp);
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        var answer = _client!.Answer;
        var took = TimeSpan.FromSeconds(Math.Max(SecondsBetween, Clock.SinceStart - _next + SecondsBetween));
        _client = null;

        // The machine's clock may have been set back.
        if (_raid!.HeardAt > RaidEndManager.Now) _raid.HeardAt = RaidEndManager.Now;
        var silence = took < TimeOfQuestion ? took : TimeOfQuestion;
        _raid.Silence = answer != null ? default : _raid.Silence + silence;

        // Other relays that haven't answered stay silent meanwhile. Otherwise, the player would wait a minute for each of his raids.
        foreach (var other in PlayerDataManager.Instance!.Belongings.Raids) if (other != _raid && other.Silence > default(TimeSpan)) other.Silence += silence;
        if (answer is { SecondsLeft: > 0 })
        {
            if (!_raid.IsGivenUp) OnGoesOn.Raise((_raid, answer));
            return;
        }

        // The raid's result is shown on a page of its own, which would close any other screen. So it waits until the player has none open.
        if (UIManager.Instance is not { IsClear: true }) return;
        if (answer != null || RaidEndManager.Now >= EndOf(_raid)) RaidEndManager.Instance!.Learn(_raid, answer?.Fate ?? []);
    }
}
