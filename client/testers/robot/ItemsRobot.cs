namespace Draskel.Client;

/// <summary>An automatic player that handles items as players do. It loots a box, sorts and scraps at home, loses its equipment in the next raid, and buys it
/// back. Items are moved with the mouse or with fingers.
/// <para>The raids are emptied first, so that nothing else happens.</para></summary>
public sealed class ItemsRobot
{
    private const float Rest = .35f, LongRest = 1.2f;

    private readonly RobotHand _hand;
    private readonly IEnumerator<float> _steps;
    private float _until, _since;

    public ItemsRobot(WindowInput input, bool byTouch = false) => (_hand, _steps) = (new(input, byTouch), Play().GetEnumerator());

    /// <summary>What the automatic player is doing, in a word. A picture can be taken at each change.</summary>
    public string Doing
    {
        get;
        private set
        {
            if (value != field) _since = Clock.Time;
            field = value;
        }
    } = "";

    public float SecondsAtIt => Clock.Time - _since;
    public bool IsOver { get; private set; }

    private static UIManager Ui => UIManager.Instance!;
    private static bool HasArrived => Robot.StandsAtHome && !Ui.IsCovered && !InitializationManager.Instance!.SplashCanvas.Active;

    /// <summary>Call it before each frame.</summary>
    public void Step()
    {
        if (Clock.Time < _until || IsOver) return;
        if (_steps.MoveNext()) _until = Clock.Time + _steps.Current;
        else IsOver = true;
    }

    private IEnumerable<float> Play() =>
        new Func<IEnumerable<float>>[] { SetOut, Loot, GetOut, Sort, SetOut, Die, BuyBack }.SelectMany(static part => part());

    private IEnumerable<float> SetOut()
    {
        foreach (var wait in Until(static () => HasArrived)) yield return wait;
        Doing = "at home";
        yield return LongRest;
        Robot.Choose(TestRaidSetup.Mode);
        Robot.Arm();
        yield return LongRest;
        SocialManager.Instance!.Matchmaking.SetReadyStatus(true);
        foreach (var wait in Until(static () => Q.IsPlaying && Q.FP.Exists(Q.Me))) yield return wait;
        Doing = "";
        yield return 5;
    }

    private IEnumerable<float> Loot()
    {
        var stage = new TestRaidSetup();
        yield return LongRest;
        stage.Use(stage.Put("box_crate", 0, 1.2f, "burst_rifle", "statue", "bandage", "ring"));
        foreach (var wait in Until(static () => Tile("bandage") is { IsDiscovered: false })) yield return wait;
        Doing = "searching a box";
        foreach (var wait in Until(static () => Tile("ring") is { IsDiscovered: true })) yield return wait;
        var bag = Ui.GetScreen<InventoryScreen>()!.GetInventoryViews()[0];
        foreach (var wait in Drag("burst_rifle", bag, 0, 0, turned: false)) yield return wait;
        foreach (var wait in Drag("statue", bag, 0, 1, turned: true)) yield return wait;
        foreach (var wait in Drag("ring", bag, 3, 0, turned: false)) yield return wait;
        Doing = "looted";
        yield return LongRest;
        Ui.HideAll();
    }

    private IEnumerable<float> GetOut()
    {
        var stage = new TestRaidSetup();
        var exit = stage.Exit;
        var way = Q.FV.Ref<Transform3D>(exit).Position.ToVector() - stage.Middle;
        stage.Walk(way.X, way.Z);
        stage.Open(exit);
        yield return LongRest;
        stage.UseExit(exit);
        foreach (var wait in Until(() => Q.FV.Ref<Extraction>(exit).State == ExtractionState.Ready)) yield return wait;
        yield return LongRest;
        stage.UseExit(exit);
        foreach (var page in new[] { "extracted", "yours to keep" })
        {
            foreach (var wait in Until(static () => RobotHand.Shown("Continue") != null)) yield return wait;
            Doing = page;
            yield return LongRest;
            foreach (var wait in _hand.Click(RobotHand.Shown("Continue"))) yield return wait;
        }
        foreach (var wait in GoHome()) yield return wait;
        Doing = "";
        yield return 3;
    }

    /// <summary>Closes all pages that are left, such as that of a new level.</summary>
    private IEnumerable<float> GoHome()
    {
        while (!Robot.StandsAtHome || Ui.IsCovered)
        {
            foreach (var wait in _hand.Click(RobotHand.Shown("Continue"))) yield return wait;
            yield return Rest;
        }
    }

    private IEnumerable<float> Sort()
    {
        Ui.ShowPopup<PlayerStashScreen>();
        yield return LongRest;
        Doing = "the stash";
        yield return LongRest;
        var stash = Ui.GetScreen<PlayerStashScreen>()!;
        foreach (var wait in Drag("burst_rifle", stash.StashView.ViewOf(ItemType.Weapon)!, 1, 3, turned: false)) yield return wait;
        Doing = "sorted";
        yield return LongRest;
        var old = ItemConfigs.ConfigOf(PlayerDataManager.Instance!.LoadoutInfo.Weapon)!.ItemId;
        foreach (var wait in Drag("burst_rifle", stash.PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!)) yield return wait;
        Doing = "a new weapon";
        yield return LongRest;
        foreach (var wait in Drag(old, Scenes.Find<SellButton>()!)) yield return wait;
        Doing = "scrapped";
        yield return LongRest;
        Ui.HideAll();
    }

    private IEnumerable<float> Die()
    {
        var stage = new TestRaidSetup();
        yield return LongRest;
        for (var blow = 0; blow < 20 && UIManager.Instance!.GetScreen<HUDGameOver>() is not { IsOpen: true }; blow++)
        {
            MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
            yield return LongRest;
        }
        Doing = "fallen";
        yield return LongRest;
        foreach (var wait in Until(static () => RobotHand.Shown("Continue") != null)) yield return wait;
        foreach (var wait in GoHome()) yield return wait;
        Doing = "";
        yield return 3;
    }

    private IEnumerable<float> BuyBack()
    {
        ResourceManager.Instance!.HardCurrency.Add(500);
        Doing = "home with empty hands";
        yield return LongRest;
        Ui.ShowPopup<LoadoutRetrievalScreen>();
        yield return LongRest;
        Doing = "what was lost";
        yield return LongRest;
        var price = Scenes.FindAll<JuicyButton>()
            .First(static button => button.Caption.StartsWith("Get back for", StringComparison.Ordinal));
        foreach (var wait in _hand.Click(price.Node)) yield return wait;
        Doing = "bought back";
        yield return LongRest;
        Ui.HideAll();
        yield return LongRest;
        Ui.ShowPopup<PlayerStashScreen>();
        yield return LongRest;
        Doing = "all there again";
        yield return LongRest;
    }

    private static IEnumerable<float> Until(Func<bool> condition)
    {
        while (!condition()) yield return 0;
    }

    private IEnumerable<float> Drag(string item, InventoryView grid, int x, int y, bool turned)
    {
        var config = Tile(item)!.Config;
        var corner = ((UiRect)grid.Node).Corners()[1];
        var size = turned ? new Vector2(config.SizeY, config.SizeX) : new Vector2(config.SizeX, config.SizeY);
        var middle = (new Vector2(x, y) + size / 2) * grid.Cell / 100;
        return Drag(item, UiCamera.ToScreen(corner + new Vector3(middle.X, -middle.Y, 0)), turned);
    }

    private IEnumerable<float> Drag(string item, Component onto) => Drag(item, RobotHand.At(onto.Node), turned: false);

    private IEnumerable<float> Drag(string item, Vector2 to, bool turned)
    {
        var from = RobotHand.At(Tile(item)!.Node);
        _hand.Point(from);
        yield return Rest;
        _hand.Hold(from, true);
        yield return Rest;
        for (var step = 1; step <= 8; step++)
        {
            _hand.Hold(Vector2.Lerp(from, to, step / 8f), true);
            yield return .05f;
        }
        if (turned)
        {
            _hand.Turn(true);
            yield return Rest;
            _hand.Turn(false);
        }
        Doing = $"dragging {ItemManager.GetItem(item)!.Name.ToLowerInvariant()}";
        yield return LongRest;
        _hand.Hold(to, false);
        yield return LongRest;
    }

    /// <summary>The tile that shows this item. If there are several, one in a grid comes before one for equipment that is worn.</summary>
    private static InventoryItemView? Tile(string id) => Scenes.FindAll<InventoryItemView>().Where(tile => tile.Config.ItemId == id)
        .OrderBy(static tile => tile.InventoryView == null).FirstOrDefault();
}
