using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows a team's way out: the marked ground, the countdown, and when its aircraft comes and goes.</summary>
public sealed partial class ExtractView : RaidObjectView
{
    /// <summary>Seconds. <c>Patience</c>: how long a player must stand behind the countdown until it moves aside, so that it stays when he only passes by.</summary>
    private const float FadeSeconds = .5f, RopeSeconds = 2, Patience = .6f;

    // Lets this view handle an event before the players' views do, since they look for the rope that this view adds.
    private const int BeforePlayers = -10;

    private ExtractionState _shownState, _counted;
    private bool _knowsOwner, _isOwn, _isPlayerNear;

    /// <summary>On which side of the zone's middle the countdown stands. 1: right. -1: left.</summary>
    private int _side = 1;

    /// <summary>How long a player of the squad has stood behind the countdown.</summary>
    private float _blockedSeconds;
    private bool _hasRoom = true;

    /// <summary>True while the view catches up for a player who has returned to his raid: he has heard the radio messages before.</summary>
    private bool _hasHeardMessages;

    /// <summary>Raised when the verified frame has both the zone and the local player's character.</summary>
    public static Notice<ExtractView> OnExtractViewSpawn { get; } = new();

    /// <summary>Raised when the local player's team may call the helicopter, or has called it.</summary>
    public static Notice<ExtractView> OnExtractActivated { get; } = new();

    public required Pulse TimerTextParent { get; init; }
    public required Node TimerTextArrow { get; init; }
    public required CountdownText TimerText { get; init; }
    public required ParticleEffect TimerOnGoingCircle { get; init; }
    public required ParticleEffect TimerStartCircle { get; init; }

    /// <summary>Null: the zone has an <c>ExtractionHelicopterShadow</c> instead.</summary>
    public ExtractionHelicopterView? ExtractionHelicopter { get; init; }
    public HelicopterShadowController? ExtractionHelicopterShadow { get; init; }

    public Dialogue DraskelWaitingDialogue { get; init; } = Radio("Landing site unlocked.");
    public Dialogue DraskelTriggeredDialogue { get; init; } = Radio("Helicopter inbound. Hold the zone!");
    public Dialogue DraskelReadyDialogue { get; init; } = Radio("We're down. Board now!");
    public Dialogue DraskelGoneDialogue { get; init; } = Radio("I can't wait. I leave without you!");

    public Tween MoveHelicopterShadow(Vector3 fromPosition, Vector3 toPosition, float duration) =>
        ExtractionHelicopterShadow!.Fly(fromPosition, toPosition, duration);

    /// <summary>The place of the countdown while the local player has to hold out or to get on board. Null: it isn't shown.</summary>
    public Vector3? Countdown => _isOwn && _counted is ExtractionState.Triggered or ExtractionState.Ready && TimerText.Enabled
        ? TimerText.Node.Position : null;

    protected override void OnCreated() => EntityView.Instantiated.Subscribe(this, _ => Run(ShowToLocalPlayer()));

    protected override void OnStarted()
    {
        Hear<EventExtractionChangedState>(static e => e.ExtractionEntity, changed => OnChangedState(changed.State));
        Hear<EventExtractionTriggered>(static e => e.ExtractionEntity, _ => OnTriggered());
        Hear<EventExtractionReady>(static e => e.ExtractionEntity, ready => OnReady(ready.Extraction));
        Hear<EventPlayerCommittedExtraction>(static e => e.ExtractionEntity, OnBoarded, BeforePlayers);
        HearTrue<EventExtractionClosed>(static e => e.ExtractionEntity, _ =>
        {
            OnClosed();
            if (!HasLocalPlayerAboard) Say(DraskelGoneDialogue);
        });
    }

    /// <summary>Updates the countdown from the frame, so that it stops while the raid is paused.</summary>
    protected override void OnViewUpdate(Game game)
    {
        // Hides the words when the player has died: he can't leave any more, and reads the page with his losses.
        if (_isOwn) TimerText.Enabled = _hasRoom && !game.Verified.IsDead(Q.Me);
        ExplainWhyClosed();
        if (_isOwn && TimerTextParent.Node.ActiveInTree) KeepClear();
        if (_counted is not (ExtractionState.Triggered or ExtractionState.Ready) || !game.Predicted.TryGet(Entity, out Extraction zone))
            return;
        if (_counted == ExtractionState.Ready)
        {
            if (zone.DelayBeforeLeaving > 0)
                TimerText.Count("LEAVING IN :", (zone.DelayBeforeLeaving - zone.ElapsedTimeSinceReady).ToFloat());
            return;
        }

        var timeUntilReady = TimeUntilReady(zone);
        TimerText.Count("DRASKEL READY IN :", timeUntilReady);
        if (timeUntilReady <= ExtractionHelicopterView.FlightSeconds) ExtractionHelicopter?.Node.Active = true;
    }

    /// <summary>Tells the local player who comes to the zone why he can't leave from here: his squad's way out isn't open yet, or the zone is another squad's, even
    /// when a helicopter has landed. Says nothing in a match, which nobody leaves.</summary>
    private void ExplainWhyClosed()
    {
        const float reach = 3, overHead = 2.5f;
        if (!_knowsOwner || Q.FV.RuntimeConfig.GameMode == GameMode.Deathmatch) return;
        if (GameManager.Instance?.LocalView.OrNone()?.Node.Position is not { } player) return;
        var wasNear = _isPlayerNear;
        _isPlayerNear = Vector3.Distance(player, Node.Position) < reach;
        if (!_isPlayerNear || wasNear || Q.FP.IsDead(Q.Me)) return;
        var reason = !_isOwn ? "Another squad's landing site"
            : Q.FV.TryGet(Entity, out Extraction zone) && zone.State == ExtractionState.Hidden ? HUDManager.Instance?.GoalDisplay.ExitHint
            : null;
        if (!string.IsNullOrEmpty(reason)) DamageNumbersDisplayer.Instance?.DisplayHint(reason, player + overHead * Vector3.UnitY);
    }

    /// <summary>Moves the words away from players who hold the zone, since these must see themselves. Moving words can't be read, so a countdown stands still
    /// beside the upper rim, where players seldom are. It changes to the other side only if a player of the squad stays behind it.</summary>
    private void KeepClear()
    {
        const float speed = 8;
        if (HUDManager.Instance is not { Pins: var pins }) return;

        var place = pins.BelowGauge(Node.Position, OverRim);
        var counts = _counted is ExtractionState.Triggered or ExtractionState.Ready;
        if (counts)
        {
            place = pins.BelowGauge(Node.Position, Beside(_side));
            var hasChoice = _counted == ExtractionState.Triggered || ExtractionHelicopter == null;
            _blockedSeconds = hasChoice && IsBlocked(pins, place) ? _blockedSeconds + Clock.Delta : 0;
            if (_blockedSeconds > Patience && pins.BelowGauge(Node.Position, Beside(-_side)) is var other && !IsBlocked(pins, other))
            {
                _side = -_side;
                place = other;
                _blockedSeconds = 0;
            }
        }
        place += pins.FindClearOffset(Node.Position + place);

        // When the zone leaves the picture, only a countdown is moved to stay in it. The zone's name is hidden, since the arrow below it would point to the
        // wrong place.
        _hasRoom = counts || place.Z > 0;
        if (TimerTextArrow.Active) TimerTextArrow.Get<WorldSprite>()!.Enabled = _hasRoom;
        var words = TimerTextParent.Node;
        words.LocalPosition = Vector3.Lerp(words.LocalPosition, place, Math.Min(1, speed * Clock.Delta));

        // Moves a countdown down at once if it is under the HUD: the picture follows a running player faster than the words glide. It jumps only down, since it
        // would never get past the HUD in other directions.
        if (counts && pins.FindClearOffset(words.Position) is { X: 0, Z: < 0 } down) words.LocalPosition += down;

        static Vector3 Beside(int side) => OverRim with { X = side * FromMiddle };
    }

    private bool IsBlocked(ScreenPinsManager pins, Vector3 place)
    {
        var game = GameManager.Instance!;
        if (game.LocalView.OrNone() is { } player && pins.WouldHide(player.Node.Position, Node.Position + place)) return true;
        foreach (var mate in game.GetPlayerViewsTeam())
            if (pins.WouldHide(mate.Node.Position, Node.Position + place)) return true;
        return false;
    }

    private bool HasLocalPlayerAboard => _isOwn && Q.FV.IsAboard(Q.Me);

    private static float TimeUntilReady(in Extraction zone) => (zone.DelayBeforeReady - zone.ElapsedTimeSinceTriggered).ToFloat();

    private IEnumerator<Wait> ShowToLocalPlayer()
    {
        // Waits until the verified frame has the zone and the local player: the compass reads both when `OnExtractViewSpawn` is raised, and that happens only
        // once.
        while (!Q.IsRunning || !Q.FV.Has<Extraction>(Entity) || !Q.FV.Has<PlayerLink>(Q.Me)) yield return Wait.Frame;
        OnExtractViewSpawn.Raise(this);
        if (!Q.FP.TryGet(Entity, out Extraction zone)) yield break;

        _isOwn = GameManager.Instance!.IsInSameTeamAsLocal(zone.TeamId);
        _knowsOwner = true;
        ExtractionHelicopter?.SetVersion(_isOwn);
        _hasHeardMessages = RaidEndManager.Instance is { HasReturned: true };
        CatchUp(zone);
        _hasHeardMessages = false;
    }

    /// <summary>Shows how things stand to a player who has come late and missed the events.</summary>
    private void CatchUp(in Extraction zone)
    {
        OnChangedState(zone.State);
        if (zone.State == ExtractionState.Triggered) OnTriggered();
        if (zone.State != ExtractionState.Ready) return;
        if (_isOwn) Activate();
        ExtractionHelicopterShadow?.Node.Active = _isOwn;
        OnReady(zone);
        ExtractionHelicopter?.Land();
    }

    private void OnChangedState(ExtractionState state)
    {
        if (!_isOwn || state == _shownState) return;
        _shownState = state;
        if (state == ExtractionState.Waiting) OnUnlocked();
        if (state != ExtractionState.Triggered) return;

        Activate();
        if (ExtractionHelicopterShadow is not { } shadow || !Q.FP.TryGet(Entity, out Extraction zone)) return;
        MoveHelicopterShadow(Node.Position - 25 * Vector3.UnitX, Node.Position, TimeUntilReady(zone))
            .OnStart(() => shadow.Node.Active = true);
    }

    private void Activate()
    {
        TimerOnGoingCircle.Play();
        TimerTextParent.Node.Active = true;
        OnExtractActivated.Raise(this);
    }

    private void OnUnlocked()
    {
        Activate();
        if (_hasHeardMessages) return;
        if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds))
            Tracking.TrackEvent("Draskel_Unlocked", new() { ["time_in_raid"] = seconds });
        if (GameManager.Instance!.Story.HasReached(Chapter.NextMap)) Say(DraskelWaitingDialogue);
    }

    private void OnTriggered()
    {
        if (_counted == ExtractionState.Triggered) return;
        _counted = ExtractionState.Triggered;
        _blockedSeconds = Patience;
        TimerText.Fade(1, FadeSeconds).From(0f);
        TimerStartCircle.Play();
        TimerTextParent.Enabled = false;
        TimerTextArrow.Active = false;
        Say(DraskelTriggeredDialogue);
    }

    private void OnReady(in Extraction zone)
    {
        if (_counted == ExtractionState.Ready) return;
        _counted = ExtractionState.Ready;
        TimerTextParent.Enabled = true;

        // Moves the countdown to the left, because the helicopter stands on the right.
        if (ExtractionHelicopter != null) _side = -1;
        ExtractionHelicopter?.Node.Active = true;
        if (zone.DelayBeforeLeaving > 0) TimerText.Color = Theme.Danger;
        else TimerText.Show("DRASKEL");
        Say(DraskelReadyDialogue);
    }

    private void OnBoarded(EventPlayerCommittedExtraction boarded)
    {
        if (!Q.IsMe(boarded.PlayerEntity)) return;
        TimerOnGoingCircle.Stop();
        if (ExtractionHelicopterShadow is not { } shadow) return;
        var id = boarded.PlayerEntity.ToString();
        shadow.RollOutRope(id);
        Invoke(() => shadow.RollUpRope(id), RopeSeconds);
    }

    private void OnClosed()
    {
        _counted = ExtractionState.Closed;
        ExtractionHelicopter?.TakeOff(staysInSight: HasLocalPlayerAboard);
        if (ExtractionHelicopterShadow is { Node: var shadow })
        {
            Tweens.Kill(shadow);
            MoveHelicopterShadow(shadow.Position, shadow.Position + 50 * Vector3.UnitX, 7.5f).Delay(4)
                .OnComplete(() => shadow.Active = false);
        }

        TimerOnGoingCircle.Stop();
        TimerTextArrow.Active = false;
        Tweens.Kill(TimerText);
        TimerText.Fade(0, FadeSeconds).OnKill(() => TimerText.Node.Active = false);
    }

    private static Dialogue Radio(string line) => new() { Speaker = Dialogue.SpeakerName.Jess, Text = line, Timer = 4 };

    /// <summary>Shows the pilot's radio message if the helicopter comes for the local player's team. A player who has died doesn't get it, since he reads the
    /// page with his losses.</summary>
    private void Say(in Dialogue line)
    {
        if (_isOwn && !_hasHeardMessages && !Q.FV.IsDead(Q.Me)) DialogueManager.Instance?.DisplayDialogue(line, skipPrevious: false);
    }
}
