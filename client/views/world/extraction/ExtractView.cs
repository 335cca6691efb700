using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows a team's way out: the marked ground, the countdown, and when its aircraft comes and goes.</summary>
public sealed partial class ExtractView : RaidObjectView
{
    /// <summary>Seconds. <c>Patience</c>: how long a player must stand behind the countdown until it moves aside, so that it stays when he only passes by.</summary>
    const float FadeSeconds = .5f, RopeSeconds = 2, Patience = .6f;

    // Lets this view handle an event before the players' views do, since they look for the rope that this view adds.
    const int BeforePlayers = -10;

    ExtractionState shownState, counted;
    bool knowsOwner, isOwn, isStrangerNear;

    /// <summary>On which side of the zone's middle the countdown stands. 1: right. -1: left.</summary>
    int side = 1;

    /// <summary>How long a player of the squad has stood behind the countdown.</summary>
    float blockedSeconds;
    bool hasRoom = true;

    /// <summary>True while the view catches up for a player who has returned to his raid: he has heard the radio messages before.</summary>
    bool hasHeardMessages;

    /// <summary>Raised when the verified frame has both the zone and the local player's character.</summary>
    public static Notice<ExtractView> OnExtractViewSpawn { get; } = new();

    /// <summary>Raised when the local player's team may call the helicopter, or has called it.</summary>
    public static Notice<ExtractView> OnExtractActivated { get; } = new();

    public required Pulse _timerTextParent { get; init; }
    public required Node _timerTextArrow { get; init; }
    public required CountdownText _timerText { get; init; }
    public required ParticleEffect _timerOnGoingCircle { get; init; }
    public required ParticleEffect _timerStartCircle { get; init; }

    /// <summary>Null: the zone has an <c>ExtractionHelicopterShadow</c> instead.</summary>
    public ExtractionHelicopterView? ExtractionHelicopter { get; init; }
    public HelicopterShadowController? ExtractionHelicopterShadow { get; init; }

    public Dialogue _draskelWaitingDialogue { get; init; } = Radio("Landing site unlocked.");
    public Dialogue _draskelTriggeredDialogue { get; init; } = Radio("Helicopter inbound. Hold the zone!");
    public Dialogue _draskelReadyDialogue { get; init; } = Radio("We're down. Board now!");
    public Dialogue _draskelGoneDialogue { get; init; } = Radio("I can't wait. I leave without you!");

    public Tween MoveHelicopterShadow(Vector3 fromPosition, Vector3 toPosition, float duration) =>
        ExtractionHelicopterShadow!.Fly(fromPosition, toPosition, duration);

    /// <summary>The place of the countdown while the local player has to hold out or to get on board. Null: it isn't shown.</summary>
    public Vector3? Countdown => isOwn && counted is ExtractionState.TRIGGERED or ExtractionState.READY && _timerText.Enabled
        ? _timerText.Node.Position : null;

    protected override void OnCreated() => EntityView.Instantiated.Subscribe(this, _ => Run(ShowToLocalPlayer()));

    protected override void OnStarted()
    {
        Hear<EventExtractionChangedState>(static e => e.ExtractionEntity, changed => OnChangedState(changed.state));
        Hear<EventExtractionTriggered>(static e => e.ExtractionEntity, _ => OnTriggered());
        Hear<EventExtractionReady>(static e => e.ExtractionEntity, ready => OnReady(ready.Extraction));
        Hear<EventPlayerCommittedExtraction>(static e => e.ExtractionEntity, OnBoarded, BeforePlayers);
        HearTrue<EventExtractionClosed>(static e => e.ExtractionEntity, _ =>
        {
            OnClosed();
            if (!HasLocalPlayerAboard) Say(_draskelGoneDialogue);
        });
    }

    /// <summary>Updates the countdown from the frame, so that it stops while the raid is paused.</summary>
    protected override void OnViewUpdate(Game game)
    {
        // Hides the words when the player has died: he can't leave any more, and reads the page with his losses.
        if (isOwn) _timerText.Enabled = hasRoom && !game.Verified.IsDead(Q.Me);
        else ExplainToStranger();
        if (isOwn && _timerTextParent.Node.ActiveInTree) KeepClear();
        if (counted is not (ExtractionState.TRIGGERED or ExtractionState.READY) || !game.Predicted.TryGet(Entity, out Extraction zone))
            return;
        if (counted == ExtractionState.READY)
        {
            if (zone.DelayBeforeLeaving > 0)
                _timerText.Count("LEAVING IN :", (zone.DelayBeforeLeaving - zone.ElapsedTimeSinceReady).ToFloat());
            return;
        }

        var timeUntilReady = TimeUntilReady(zone);
        _timerText.Count("DRASKEL READY IN :", timeUntilReady);
        if (timeUntilReady <= ExtractionHelicopterView.FlightSeconds) ExtractionHelicopter?.Node.Active = true;
    }

    /// <summary>Explains to the local player at another squad's zone why he can't board here, even when a helicopter has landed.</summary>
    void ExplainToStranger()
    {
        const float reach = 3, overHead = 2.5f;
        if (!knowsOwner || GameManager.Instance?.LocalView.OrNone()?.Node.Position is not { } player) return;
        var wasNear = isStrangerNear;
        isStrangerNear = Vector3.Distance(player, Node.Position) < reach;
        if (isStrangerNear && !wasNear && !Q.FP.IsDead(Q.Me))
            DamageNumbersDisplayer.Instance?.DisplayHint("Another squad's landing site", player + overHead * Vector3.UnitY);
    }

    /// <summary>Moves the words away from players who hold the zone, since these must see themselves. Moving words can't be read, so a countdown stands still
    /// beside the upper rim, where players seldom are. It changes to the other side only if a player of the squad stays behind it.</summary>
    void KeepClear()
    {
        const float speed = 8;
        if (HUDManager.Instance is not { Pins: var pins }) return;

        var place = pins.BelowGauge(Node.Position, overRim);
        var counts = counted is ExtractionState.TRIGGERED or ExtractionState.READY;
        if (counts)
        {
            place = pins.BelowGauge(Node.Position, Beside(side));
            var hasChoice = counted == ExtractionState.TRIGGERED || ExtractionHelicopter == null;
            blockedSeconds = hasChoice && IsBlocked(pins, place) ? blockedSeconds + Clock.Delta : 0;
            if (blockedSeconds > Patience && pins.BelowGauge(Node.Position, Beside(-side)) is var other && !IsBlocked(pins, other))
            {
                side = -side;
                place = other;
                blockedSeconds = 0;
            }
        }
        place += pins.FindClearOffset(Node.Position + place);

        // When the zone leaves the picture, only a countdown is moved to stay in it. The zone's name is hidden, since the arrow below it would point to the
        // wrong place.
        hasRoom = counts || place.Z > 0;
        if (_timerTextArrow.Active) _timerTextArrow.Get<WorldSprite>()!.Enabled = hasRoom;
        var words = _timerTextParent.Node;
        words.LocalPosition = Vector3.Lerp(words.LocalPosition, place, Math.Min(1, speed * Clock.Delta));

        // Moves a countdown down at once if it is under the HUD: the picture follows a running player faster than the words glide. It jumps only down, since it
        // would never get past the HUD in other directions.
        if (counts && pins.FindClearOffset(words.Position) is { X: 0, Z: < 0 } down) words.LocalPosition += down;

        static Vector3 Beside(int side) => overRim with { X = side * FromMiddle };
    }

    bool IsBlocked(ScreenPinsManager pins, Vector3 place)
    {
        var game = GameManager.Instance!;
        if (game.LocalView.OrNone() is { } player && pins.WouldHide(player.Node.Position, Node.Position + place)) return true;
        foreach (var mate in game.GetPlayerViewsTeam())
            if (pins.WouldHide(mate.Node.Position, Node.Position + place)) return true;
        return false;
    }

    bool HasLocalPlayerAboard => isOwn && Q.FV.IsAboard(Q.Me);

    static float TimeUntilReady(in Extraction zone) => (zone.DelayBeforeReady - zone.ElapsedTimeSinceTriggered).ToFloat();

    IEnumerator<Wait> ShowToLocalPlayer()
    {
        // Waits until the verified frame has the zone and the local player: the compass reads both when `OnExtractViewSpawn` is raised, and that happens only
        // once.
        while (!Q.IsRunning || !Q.FV.Has<Extraction>(Entity) || !Q.FV.Has<PlayerLink>(Q.Me)) yield return Wait.Frame;
        OnExtractViewSpawn.Raise(this);
        if (!Q.FP.TryGet(Entity, out Extraction zone)) yield break;

        isOwn = GameManager.Instance!.IsInSameTeamAsLocal(zone.TeamID);
        knowsOwner = true;
        ExtractionHelicopter?.SetVersion(isOwn);
        hasHeardMessages = RaidEndManager.Instance is { HasReturned: true };
        CatchUp(zone);
        hasHeardMessages = false;
    }

    /// <summary>Shows how things stand to a player who has come late and missed the events.</summary>
    void CatchUp(in Extraction zone)
    {
        OnChangedState(zone.State);
        if (zone.State == ExtractionState.TRIGGERED) OnTriggered();
        if (zone.State != ExtractionState.READY) return;
        if (isOwn) Activate();
        ExtractionHelicopterShadow?.Node.Active = isOwn;
        OnReady(zone);
        ExtractionHelicopter?.Land();
    }

    void OnChangedState(ExtractionState state)
    {
        if (!isOwn || state == shownState) return;
        shownState = state;
        if (state == ExtractionState.WAITING) OnUnlocked();
        if (state != ExtractionState.TRIGGERED) return;

        Activate();
        if (ExtractionHelicopterShadow is not { } shadow || !Q.FP.TryGet(Entity, out Extraction zone)) return;
        MoveHelicopterShadow(Node.Position - 25 * Vector3.UnitX, Node.Position, TimeUntilReady(zone))
            .OnStart(() => shadow.Node.Active = true);
    }

    void Activate()
    {
        _timerOnGoingCircle.Play();
        _timerTextParent.Node.Active = true;
        OnExtractActivated.Raise(this);
    }

    void OnUnlocked()
    {
        Activate();
        if (hasHeardMessages) return;
        if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds))
            Tracking.TrackEvent("Draskel_Unlocked", new() { ["time_in_raid"] = seconds });
        if (GameManager.Instance!.Story.HasReached(Chapter.NextMap)) Say(_draskelWaitingDialogue);
    }

    void OnTriggered()
    {
        if (counted == ExtractionState.TRIGGERED) return;
        counted = ExtractionState.TRIGGERED;
        blockedSeconds = Patience;
        _timerText.Fade(1, FadeSeconds).From(0f);
        _timerStartCircle.Play();
        _timerTextParent.Enabled = false;
        _timerTextArrow.Active = false;
        Say(_draskelTriggeredDialogue);
    }

    void OnReady(in Extraction zone)
    {
        if (counted == ExtractionState.READY) return;
        counted = ExtractionState.READY;
        _timerTextParent.Enabled = true;

        // Moves the countdown to the left, because the helicopter stands on the right.
        if (ExtractionHelicopter != null) side = -1;
        ExtractionHelicopter?.Node.Active = true;
        if (zone.DelayBeforeLeaving > 0) _timerText.Color = Theme.Danger;
        else _timerText.Show("DRASKEL");
        Say(_draskelReadyDialogue);
    }

    void OnBoarded(EventPlayerCommittedExtraction boarded)
    {
        if (!Q.IsMe(boarded.PlayerEntity)) return;
        _timerOnGoingCircle.Stop();
        if (ExtractionHelicopterShadow is not { } shadow) return;
        var id = boarded.PlayerEntity.ToString();
        shadow.RollOutRope(id);
        Invoke(() => shadow.RollUpRope(id), RopeSeconds);
    }

    void OnClosed()
    {
        counted = ExtractionState.CLOSED;
        ExtractionHelicopter?.TakeOff(staysInSight: HasLocalPlayerAboard);
        if (ExtractionHelicopterShadow is { Node: var shadow })
        {
            Tweens.Kill(shadow);
            MoveHelicopterShadow(shadow.Position, shadow.Position + 50 * Vector3.UnitX, 7.5f).Delay(4)
                .OnComplete(() => shadow.Active = false);
        }

        _timerOnGoingCircle.Stop();
        _timerTextArrow.Active = false;
        Tweens.Kill(_timerText);
        _timerText.Fade(0, FadeSeconds).OnKill(() => _timerText.Node.Active = false);
    }

    static Dialogue Radio(string line) => new() { Speaker = Dialogue.SpeakerName.JESS, text = line, Timer = 4 };

    /// <summary>Shows the pilot's radio message if the helicopter comes for the local player's team. A player who has died doesn't get it, since he reads the
    /// page with his losses.</summary>
    void Say(in Dialogue line)
    {
        if (isOwn && !hasHeardMessages && !Q.FV.IsDead(Q.Me)) DialogueManager.Instance?.DisplayDialogue(line, SkipPrevious: false);
    }
}
