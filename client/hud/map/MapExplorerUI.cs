using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>The map that a player can open. It shows the raid from above: the way he has come, his squad, his way out, unopened supplies, keycards that others
/// have lost, and the bosses who guard the best loot.</summary>
public sealed class MapExplorerUI : Component
{
    private const float Side = 600, PopSeconds = .2f, PopsFrom = .92f, CrossSize = 72, CrossGap = 8;

    /// <summary>The place at which the map marks each mate. It follows the mate while he and the player are in the same building or both outdoors, even if the
    /// map is closed.</summary>
    private readonly Dictionary<EntityHandle, Vector3> _seen = [];
    private readonly List<MapMark> _marks = [];
    private readonly AssetGuid[] _bosses = [.. GameAssets.All.All.OfType<GameModifierBossFight>().Select(static fight => fight.BossPrototype.Id)];

    /// <summary>The map. It stands at the left edge, below the counters, so that a player who walks with it still sees his character, his offers and his
    /// attackers.</summary>
    public UiRect Panel { get; } = new UiRect("Map", At.TopLeft(20 + Side / 2, -Top - Side / 2, Side, Side)).Inactive();

    /// <summary>How far the map is below the screen's upper edge.</summary>
    public const float Top = 160;

    /// <summary>How far the buttons stand out at the map's right.</summary>
    public const float Beside = CrossGap + CrossSize;

    /// <summary>Opens and closes the map.</summary>
    public UiRect Button { get; } = new("Map button", At.TopRight(-420, -60, 80, 80));

    /// <summary>Closes the map. It stands beside the drawing, where it covers no character.</summary>
    public UiRect Cross { get; } = new("Close", At.TopRight(CrossGap + CrossSize / 2, -CrossSize / 2, CrossSize, CrossSize));

    /// <summary>Opens the settings, with the way out of the raid, below the cross. Who plays on a touch screen has no Escape key.</summary>
    public UiRect Settings { get; } = new("Settings", At.TopRight(CrossGap + CrossSize / 2, -CrossGap - CrossSize * 3 / 2, CrossSize, CrossSize));
    public bool IsShown => Panel.Active;
    public IReadOnlyList<MapMark> Marks => _marks;
    public Notice Shown { get; } = new();

    /// <summary>How high the map is now. 0: it is closed.</summary>
    public float Height => IsShown ? Side : 0;

    /// <summary>Builds the button and the panel.</summary>
    public UiRect[] Dress()
    {
        var toggle = new JuicyButton { Style = ButtonStyle.Tool, Icon = Icon.Map, Key = Key.M };
        var close = new JuicyButton { Icon = Icon.Cross };
        var settings = new JuicyButton { Icon = Icon.Gear };
        toggle.Clicked.Subscribe(this, () => DisplayTacticalMap(!IsShown));
        close.Clicked.Subscribe(this, () => DisplayTacticalMap(false));
        settings.Clicked.Subscribe(this, static () => UIManager.Instance?.ShowPopup<SettingsScreen>());
        foreach (var part in (Component[])[this, toggle, HudParts.KeyCapOf(Key.M)]) Button.Add(part);
        // The map takes presses: a player who taps on it doesn't aim at an enemy behind it.
        Panel.Add(new CustomGraphic(Paint));
        Cross.Add(close);
        Panel.Add(Cross);
        Settings.Add(settings);
        Panel.Add(Settings);
        return [Button, Panel];
    }

    public void DisplayTacticalMap(bool display)
    {
        if (display == Panel.Active) return;
        Panel.Active = display;
        if (!display) return;
        Shown.Raise();
        UpdateMap();
        Tweens.Kill(Panel);
        Panel.Scale(1, PopSeconds).Ease(Ease.OutBack).From(new Vector3(PopsFrom));
    }

    /// <summary>Marks players, enemies and things where they are now.</summary>
    public void UpdateMap()
    {
        _marks.Clear();
        if (!Q.IsPlaying) return;
        var frame = Q.FV;
        foreach (var exit in frame.Each<Extraction>())
        {
            ref readonly var zone = ref frame.Ref<Extraction>(exit);
            if (zone.State is ExtractionState.Hidden or ExtractionState.Closed) continue;
            if (GameManager.Instance!.IsInSameTeamAsLocal(zone.TeamId)) Mark(frame, exit, Icon.Helicopter, Theme.Own);
        }
        foreach (var entity in frame.Each<Container>())
        {
            ref readonly var pod = ref frame.Ref<Container>(entity);
            if (pod.Type < LootPointType.Drop || !ScreenPinsManager.HoldsSomethingNew(frame, entity, pod)) continue;
            var hasCard = pod.Type == LootPointType.DropKeyCard && KeyCards.AreSought(frame);
            Mark(frame, entity, hasCard ? Icon.KeyCard : Icon.Airdrop, hasCard ? Theme.Gems : Theme.Gold);
        }
        foreach (var item in frame.Each<Pickable>())
            if (ScreenPinsManager.IsCardOfFallen(frame, item) && KeyCards.AreSought(frame)) Mark(frame, item, Icon.KeyCard, Theme.Gems);
        foreach (var enemy in frame.Each<Enemy, View>())
            if (_bosses.Contains(frame.Ref<View>(enemy).Template) && !frame.IsDead(enemy)) Mark(frame, enemy, Icon.Skull, Theme.Danger);
        FollowMates(frame);
        foreach (var (mate, place) in _seen) MarkMate(frame, mate, place);
    }

    protected override void OnCreated()
    {
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ => Close());
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, Close);

        // A player who opens his backpack or another screen is done with the map.
        UIScreen.OnOpen.Subscribe(this, _ => DisplayTacticalMap(false));
    }

    protected override void OnLateFrame()
    {
        if (IsShown) UpdateMap();
        else if (Q.IsPlaying) FollowMates(Q.FV);
    }

    private void Close()
    {
        Panel.Active = false;
        _seen.Clear();
    }

    private void Mark(Frame frame, EntityHandle entity, int icon, Color color)
    {
        if (!frame.TryGet(entity, out Transform3D transform)) return;
        var place = transform.Position.ToVector();
        _marks.Add(new(place.X, place.Z, icon, color));
    }

    private void FollowMates(Frame frame)
    {
        var game = GameManager.Instance!;
        foreach (var mate in frame.Each<PlayerLink, PlayerCharacter, Transform3D>())
        {
            if (Q.IsMe(mate) || !game.IsInSameTeamAsLocal(mate)) continue;
            if (game.PlayerInSameArea(mate, Q.Me) || !_seen.ContainsKey(mate)) _seen[mate] = frame.Ref<Transform3D>(mate).Position.ToVector();
        }
    }

    private void MarkMate(Frame frame, EntityHandle mate, Vector3 place)
    {
        if (!frame.Exists(mate) || frame.IsAboard(mate)) return;
        var icon = frame.IsDeadForGood(mate) ? Icon.Skull
            : frame.IsDown(mate) ? Icon.Help
            : GameManager.Instance!.PlayerInSameArea(mate, Q.Me) ? Icon.Person
            : Icon.House;
        _marks.Add(new(place.X, place.Z, icon, Theme.Own.Lighter(.3f)));
    }

    private void Paint(Painter paint, Rect area)
    {
        if (MapManager.Instance is not { } map || GameManager.Instance?.LocalView.OrNone() is not { } player || !Q.IsPlaying) return;
        var (centre, size) = Ground(Q.FV);
        var self = Place(player.Node.Position);
        var heading = player.Node.Get<PlayerView>()!.CharacterView.Node.Forward;
        TacticalMap.Draw(paint, area, $"card/{map.Map}", centre, size, map.PlayerPos, _marks, new(self.X, self.Z, 0, Theme.Own),
            MathF.Atan2(heading.X, heading.Z));
    }

    /// <summary>Where the player is marked on the map. Inside a building he is marked at its door, because the building's rooms may lie anywhere in the
    /// world.</summary>
    private static Vector3 Place(Vector3 own) =>
        Q.FV.TryGet(Q.Me, out PlayerLink link) && Q.FV.TryGet(link.Interior, out Transform3D door) ? door.Position.ToVector() : own;

    private static (Vector2 Centre, float Size) Ground(Frame frame)
    {
        foreach (var entity in frame.Each<GameMap>())
        {
            ref readonly var map = ref frame.Ref<GameMap>(entity);
            return (new(map.MapCenter.X.ToFloat(), map.MapCenter.Y.ToFloat()), MathF.Max(map.MapSize.X.ToFloat(), map.MapSize.Y.ToFloat()));
        }
        return (default, 1);
    }
}
