namespace Draskel.Client;

/// <summary>Adds pins for players, things and events, and removes them. The pins of players are found by their views.</summary>
public sealed partial class ScreenPinsManager : Manager<ScreenPinsManager>
{
    /// <summary>Canvas units for one unit of the world.</summary>
    public const float UnitsOfCanvas = 100;

    /// <summary>How far the middle of words is above the point that they are about, on the canvas.</summary>
    private static readonly Vector2 HeadingAbove = new(0, 20);

    private readonly Dictionary<EntityView, SquadScreenPinController> _squadEntityViewPinPairs = [];
    private readonly Dictionary<EntityView, EnemyScreenPinController> _enemiesEntityViewPinPairs = [];
    private readonly List<UiRect> _uiElementsToAvoidInRaid = [], _uiElementsToAvoidInLobby = [], _covers = [];
    private ExtractView? _exit;

    /// <summary>The headquarters' pins, which lie in <c>HUDManager.BuildingPins</c>.</summary>
    private readonly Dictionary<Building, BuildingPinController> _buildings = [];

    /// <summary>The parts of the HUD that pins at the edge must not cover.</summary>
    public IReadOnlyList<UiRect> UIElementsToAvoid =>
        GameManager.IsInRaid ? _uiElementsToAvoidInRaid : _uiElementsToAvoidInLobby;

    /// <summary>Parts of the HUD that reach into the middle of the screen. Pins move sideways to avoid them: toward the middle they would cover the fight.</summary>
    public List<UiRect> Middle { get; } = [];

    /// <summary>Covers the helicopter's countdown.</summary>
    public UiRect Countdown { get; } = new UiRect("Countdown", At.Size(300, 130)).Inactive();

    /// <summary>Covers the hint over the player's head while he reads there why something can't be done. Names that would lie on it are hidden.</summary>
    public UiRect Hint { get; } = new UiRect("Hint", At.Size(380, 64)).Inactive();

    /// <summary>Covers the ring over the player's head while he is down: how long he has left, or how far his revival has come. Names that would lie on it are hidden.</summary>
    public UiRect Ring { get; } = new UiRect("Ring", At.Size(LastStandTimerView.Size, LastStandTimerView.Size)).Inactive();

    /// <summary>The size of the canvas on which the pins lie.</summary>
    public Vector2 Room => ((UiRect)Node).Size;

    public static ScreenPinsManager Build()
    {
        var manager = new ScreenPinsManager();
        _ = new UiRect("Pins", At.Full()) { manager, new Canvas { TakesHits = false } };
        return manager;
    }

    /// <summary>Lets pins keep clear of the part. Returns it, so that the call fits in where the part is built.</summary>
    public T Avoid<T>(T part) where T : UiRect
    {
        _uiElementsToAvoidInRaid.Add(part);
        return part;
    }

    /// <summary>Hides names over characters' heads where they would overlap this part of the HUD.</summary>
    public UiRect HideNamesUnder(UiRect part)
    {
        _covers.Add(part);
        return part;
    }

    public bool IsCovered(UiRect words)
    {
        foreach (var cover in _covers)
            if (cover.ActiveInTree && ScreenPinController.RectOverlaps(cover, words, out _, 0, 0)) return true;
        return false;
    }

    /// <summary>Where words about a character go: over his head, or below his feet while the HUD would cover them there.</summary>
    public Vector3 InSight(Vector3 overHead)
    {
        var belowFeet = overHead - new Vector3(0, 2.5f, 1.4f);
        return HidesWords(overHead) && !HidesWords(belowFeet) ? belowFeet : overHead;
    }

    private bool HidesWords(Vector3 place)
    {
        Hint.Anchored = OnCanvas(place);
        return IsCovered(Hint);
    }

    /// <summary>How far the helicopter's countdown has to move in the world until nothing covers it, sideways or toward the picture's middle. <c>place</c>: the
    /// point over which the countdown stands.</summary>
    public Vector3 FindClearOffset(Vector3 place)
    {
        const float farthest = 420;
        var seen = OnCanvas(place);
        var right = OnCanvas(place + Vector3.UnitX);
        var down = OnCanvas(place - Vector3.UnitZ);
        var (foot, head) = ScreenPinController.GetWorldRect((UiRect)Node);
        Countdown.Anchored = seen;
        for (var rounds = 4; rounds > 0; rounds--)
        {
            var isClear = true;
            foreach (var cover in _covers)
            {
                if (!cover.ActiveInTree || !ScreenPinController.RectOverlaps(cover, Countdown, out _, 0, 0)) continue;
                var (other, words) = (ScreenPinController.GetWorldRect(cover), ScreenPinController.GetWorldRect(Countdown));
                var (toRight, toLeft) = (other.Max.X - words.Min.X, words.Max.X - other.Min.X);
                var upOrDown = other.Min.Y + other.Max.Y < foot.Y + head.Y ? other.Max.Y - words.Min.Y : other.Min.Y - words.Max.Y;
                var aside = new Vector2(toRight < toLeft ? toRight : -toLeft, 0);
                Countdown.Anchored += UnitsOfCanvas * (MathF.Abs(upOrDown) <= MathF.Min(toRight, toLeft) ? new(0, upOrDown) : aside);
                isClear = false;
            }
            if (isClear) break;
        }
        var way = Countdown.Anchored - seen;

        // A countdown that would have to move so far is leaving the picture, so it stays where it is.
        if (way.Length() > farthest) return default;
        return new(way.X / (right - seen).X, 0, -way.Y / (down - seen).Y);
    }

    /// <summary>Moves words down the picture until the gauge at the top doesn't cover them. <c>place</c>: where they stand, seen from <c>origin</c>.</summary>
    public Vector3 BelowGauge(Vector3 origin, Vector3 place)
    {
        const float gauge = 195;
        var (seen, down) = (OnCanvas(origin + place), OnCanvas(origin + place - Vector3.UnitZ));
        var beyond = seen.Y + Countdown.Size.Y / 2 - (Room.Y / 2 - gauge);
        return beyond > 0 ? place with { Z = place.Z - beyond / (seen.Y - down.Y) } : place;
    }

    /// <summary>Whether the helicopter's countdown would cover the character, his name, or other characters close to him. <c>place</c>: the point over which
    /// the countdown stands.</summary>
    public bool WouldHide(Vector3 character, Vector3 place)
    {
        const float beside = 70, feet = 30, name = 238;
        var way = OnCanvas(place) - OnCanvas(character);
        var words = Countdown.Size / 2;
        return MathF.Abs(way.X) < words.X + beside && way.Y > -words.Y - feet && way.Y < words.Y + name;
    }

    public void AvoidAtHome(IEnumerable<UiRect> parts) => _uiElementsToAvoidInLobby.AddRange(parts);

    public SquadScreenPinController? GetSquadPin(EntityView view) => _squadEntityViewPinPairs.GetValueOrDefault(view);
    public EnemyScreenPinController? GetEnemyPin(EntityView view) => _enemiesEntityViewPinPairs.GetValueOrDefault(view);
    public static BarkData GetBarkData(BarkType type) => BarkData.All[(int)type];

    public void AddPlayerPin(EntityView view)
    {
        if (GameManager.Instance!.IsInSameTeamAsLocal(view.Entity)) AddSquadPin(view);
        else AddEnemyPlayerPin(view);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        PlayerView.OnPlayerViewCreated.Subscribe(this, view =>
        {
            // A character on a stage, as at home, gets no pin.
            if (view.Node.Layer != PlayerView.RenderingLayer) Run(PinWhenLocalPlayerIsThere(view.EntityView));
        });
        ScreenPinController.OnScreenPinDestroyed.Subscribe(this, Forget);
        ExtractView.OnExtractActivated.Subscribe(this, view => _exit = view);
        BuildingsManager.OnStaticStateChange.Subscribe(this, (building, _, state) => FollowBuilding(building, state));
        HearOfEvents();
        MultiplayerManager.OnGameStarted.Subscribe(this, LeaveHome);
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, LeaveHome);
    }

    /// <summary>Containers are read from the frame: a player who came late, or whose connection was broken, has missed their events.</summary>
    protected override void OnViewUpdate(Game game)
    {
        if (game.Verified.Global.Playing) FollowContainers(game.Verified);
        Follow(Countdown, _exit.OrNone()?.Countdown);
        Follow(Hint, DamageNumbersDisplayer.Instance?.HintPlace ?? GameManager.Instance?.GetPlayerView(Q.Me)?.FeedbackPlace);
        Follow(Ring, GameManager.Instance?.GetPlayerView(Q.Me)?.RingPlace(game.Verified));
        if (Ring.Active) Ring.Anchored -= HeadingAbove;
    }

    private void Follow(UiRect words, Vector3? place)
    {
        words.Active = place != null;
        if (place is { } over) words.Anchored = OnCanvas(over);
    }

    /// <summary>Where the middle of words over <c>place</c> lies on the canvas.</summary>
    private Vector2 OnCanvas(Vector3 place)
    {
        var seen = CameraRig.Game.ToViewport(place);
        return (new Vector2(seen.X, seen.Y) - new Vector2(.5f)) * Room + HeadingAbove;
    }

    /// <summary>Pins go at the end of every session, not only on the way home: a player who restarts his first lesson never comes home.</summary>
    protected override void OnGameDestroyed(Game game) => Clear();

    private void FollowBuilding(Building building, Building.BuildingState state)
    {
        if (_buildings.Remove(building, out var old) && old.Alive()) old.Node.Destroy();
        if (state != Building.BuildingState.NextBuilding || MapPoint.Find(building.Id) is not { } place) return;
        HUDManager.Instance!.BuildingPins.Add((_buildings[building] = BuildingPinController.Build(building, place)).Node);
    }

    private IEnumerator<Wait> PinWhenLocalPlayerIsThere(EntityView view)
    {
        while (Q.Me.IsNone) yield return Wait.Frame;
        if (view.Alive()) AddPlayerPin(view);
    }

    private void AddSquadPin(EntityView view)
    {
        if (_squadEntityViewPinPairs.ContainsKey(view)) return;
        Add(_squadEntityViewPinPairs[view] = SquadScreenPinController.Build(view, isLocal: Q.IsMe(view.Entity)));
    }

    private void AddEnemyPlayerPin(EntityView view)
    {
        if (_enemiesEntityViewPinPairs.ContainsKey(view)) return;
        Add(_enemiesEntityViewPinPairs[view] = EnemyScreenPinController.Build(view));
    }

    private void Add(ScreenPinController pin) => Node.Add(pin.Node);

    private void Forget(ScreenPinController pin)
    {
        foreach (var (view, own) in _squadEntityViewPinPairs)
            if (own == pin) _squadEntityViewPinPairs.Remove(view);
        foreach (var (view, own) in _enemiesEntityViewPinPairs)
            if (own == pin) _enemiesEntityViewPinPairs.Remove(view);
    }

    private void LeaveHome()
    {
        HUDManager.Instance?.BuildingPins.DestroyChildren();
        _buildings.Clear();
    }

    private void Clear()
    {
        Node.DestroyChildren();
        _squadEntityViewPinPairs.Clear();
        _enemiesEntityViewPinPairs.Clear();
        _drops.Clear();
        _timers.Clear();
        _marks.Clear();
    }
}
