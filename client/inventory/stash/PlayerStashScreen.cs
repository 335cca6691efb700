using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Shows what the player takes along into the next raid, beside everything in his stash.</summary>
public sealed class PlayerStashScreen : UIScreen, IDetailScreen
{
    private const float Side = 632, Beside = 624, BackpackSize = 122;
    private const string Backpack = "backpack";

    private readonly JuicyButton _swap = new() { Caption = "Open backpack", Key = Key.B };
    private readonly StashView _stash = new();
    private readonly JuicyButton _fill = new() { Caption = "Auto-equip", Lettering = Theme.Body };
    private readonly UiRect _looks = new("Looks", At.Middle(256, 378, 72, 64)), _ways = new("Ways", At.Middle(256, 264, 72, 140));
    private UiRect _leftPanel = null!, _loadout = null!, _backpack = null!, _character = null!, _noSpace = null!, _back = null!, _scrap = null!;

    private float _aside;

    public override bool CanClose => true;

    /// <summary>Items without room in the stash open the screen after a raid, with a button that scraps them all.</summary>
    protected override bool MayOpenByItself => Overflow.InventoryItems.Count > 0;

    /// <summary>Whether the player has time to sort his stash: he is at home, or on board the helicopter.</summary>
    private static bool IsSafe => GameManager.IsAtHome || Q.IsRunning && Q.FP.IsAboard(Q.Me);

    private static ClientInventory Overflow => PlayerDataManager.Instance!.Stash.Overflow;

    public StashView StashView => _stash;
    public PlayerLoadoutView PlayerLoadoutView => _loadout.InChildren<PlayerLoadoutView>(inactive: true)!;

    public static UiRect Build()
    {
        var screen = new PlayerStashScreen
        {
            Content = new("Content", At.Full()), TypeScreen = ScreenType.StashScreen, FillsWindow = true,
        };
        var room = MenuBackdrop.Build("Stash", () => InventoryHandler.Leave(screen.GoBack), light: new(0, 140));
        room.Add(screen._character = CharacterPreview.Build(At.Middle(0, 0, 616, 860)));

        // The loadout comes first: a player who uses keys finds the ring on "Auto-equip".
        room.Add(screen._leftPanel = screen.BuildLoadout());
        screen._looks.Add(new JuicyButton { Icon = Icon.Outfit, Style = ButtonStyle.Tool, Clicked = { screen.DisplayLooks } });
        room.Add(screen._looks);
        screen._ways.Add(Way(38, Icon.Shop, screen.DisplayShop));
        screen._ways.Add(SkillsButton.Build(At.Middle(0, -38, 72, 64), screen.DisplaySkillTree));
        room.Add(screen._ways);
        room.Add(screen._noSpace = StashViewNoSpace.Build(MenuBackdrop.Column(-Beside, Side)).Inactive());
        room.Add(screen._scrap = new("Scrap", At.Bottom(0, 115, 300, 150)) { new SellButton() });
        room.Add(screen._stash.Dress(MenuBackdrop.Column(Beside, Side)));
        screen._back = (UiRect)room.InChildren<JuicyButton>()!.Node;
        screen.Content.Add(room);
        return Frame("Stash", screen);
    }

    /// <summary>Shows the items that the stash has no room for. The player has to make room before he can do anything else.</summary>
    public void ShowNoMoreSpace()
    {
        if (!IsOpen)
        {
            Show();
            return;
        }

        if (!_noSpace.Active) _stash.OpenFullTab();
        ShowOverflow();
    }

    public At PlaceDetails(InventoryItemView tile, Vector2 size)
    {
        const float edge = 308, gap = 16;
        var place = ((UiRect)Node).ToLocal(tile.Rectangle.Position);
        var y = Math.Clamp(place.Y, -440 + size.Y / 2, 410 - size.Y / 2);
        return At.Middle(MathF.CopySign(edge - gap - size.X / 2, place.X), y, size.X, size.Y);
    }

    public override void InitScreen()
    {
        PlayerDataManager.Instance!.Stash.OnNoMoreSpace += _ =>
        {
            if (IsSafe) ShowNoMoreSpace();
        };
        _noSpace.Get<StashViewNoSpace>()!.OnEmpty.Subscribe(this, ShowOverflow);

        // A player who grabs an item from the overflow sees the tab where it could lie.
        InventoryHandler.OnInventoryItemViewSelected.Subscribe(this, tile =>
        {
            if (IsOpen && tile.InventoryView?.ClientInventory == Overflow) _stash.OpenInventory(tile.Config.ItemType);
        });
        GameManager.OnStateChange.Subscribe(this, state =>
        {
            if (state == GameManager.State.Lobby) PreparePictures();
        });
    }

    public override void OnShow()
    {
        ShowBackpack(false);
        ShowOverflow();
        Tracking.TrackEvent("HQ_Loadout_Opened");
    }

    public override void OnHide()
    {
        InventoryHandler.Instance?.PutDown();
        SaveManager.Instance?.TrySave();
    }

    /// <summary>Fills each free slot with the best item that fits, and replaces worn items that every player gets for free. Gear and outfits are left to the
    /// player's taste.</summary>
    public void AutoEquipEmptySlot()
    {
        Tracking.TrackEvent("SCREEN_Loadout_AutoEq_clicked");
        PlayerDataManager.Instance!.Belongings.EquipBest(
            EquipmentSlotType.Weapon, EquipmentSlotType.Armor, EquipmentSlotType.Action1, EquipmentSlotType.Action2);
    }

    /// <summary>Opens the screen with the character's looks. When the player leaves it, the stash opens again. The screen that led to the stash stays closed
    /// until the player leaves the stash.</summary>
    public void DisplayLooks() => LeadTo(UIManager.Instance!.GetScreen<PlayerCustomizationScreen>()!);

    /// <summary>Opens the shop. When the player leaves it, the stash opens again. If he has come to the stash from the shop, he goes back instead.</summary>
    public void DisplayShop()
    {
        var shop = UIManager.Instance!.GetScreen(ScreenType.ShopScreen)!;
        if (ScreenToDisplayWhenHide == null) shop.SetScreenToDisplayWhenHide(this);
        else HideInstantly();
        shop.Show();
    }

    /// <summary>Opens the screen with the skills, some of which make the stash larger. When the player leaves it, the stash opens again.</summary>
    public void DisplaySkillTree() => LeadTo(UIManager.Instance!.GetScreen(ScreenType.SkillTreeScreen)!);

    private void LeadTo(UIScreen next)
    {
        OverrideDisplayPreviousScreen = false;
        next.SetScreenToDisplayWhenHide(this);
        next.Show();
    }

    public void SwitchBetweenLoadoutAndBackpack() => ShowBackpack(!_backpack.Active);

    /// <summary>Has the pictures of all stored and worn items drawn ahead, since the player may open this screen soon.</summary>
    private void PreparePictures()
    {
        var player = PlayerDataManager.Instance!;
        FrameOutput.Preload(Backpack, new(BackpackSize));
        foreach (var slot in Node.AllInChildren<EquipmentSlotView>(inactive: true))
            Ask(player.Belongings.LoadoutInfo[slot.SlotType], _ => slot.Rectangle.Size);
        foreach (var item in player.Stash.Items)
            Ask(item, static config => new Vector2(config.SizeX, config.SizeY) * InventoryView.UnitSize);

        static void Ask(in InventoryItem item, Func<ItemConfig, Vector2> sizeOf)
        {
            if (ItemConfigs.ConfigOf(item) is { } config)
                FrameOutput.Preload(ItemLookFactory.Of(item, config).Picture, Tile.PictureSize(sizeOf(config)));
        }
    }

    /// <summary>Closes the backpack if it is shown in place of the loadout. Otherwise, closes the screen.</summary>
    private void GoBack()
    {
        if (_backpack.Active) ShowBackpack(false);
        else Hide();
    }

    private void ShowBackpack(bool isShown)
    {
        _loadout.Active = !isShown;
        _backpack.Active = isShown;
        _swap.Caption = isShown ? "Back to the loadout" : "Open backpack";
    }

    private void ShowOverflow()
    {
        var hasOverflow = Overflow.InventoryItems.Count > 0;
        _noSpace.Active = hasOverflow;
        _leftPanel.Active = !hasOverflow;
        _back.Active = !hasOverflow;

        // Fills the slots now. Otherwise, the loadout would be drawn empty in this frame.
        foreach (var slot in _leftPanel.AllInChildren<EquipmentSlotView>()) slot.Follow();
        _scrap.Active = SellButton.IsOffered;

        // Hides the buttons that make no sense on the way home. There are no other screens to go to yet, and the raid's frame still has a backpack full of what
        // was carried out.
        _looks.Active = GameManager.IsAtHome;
        _ways.Active = GameManager.IsAtHome && SellButton.IsOffered;
        _swap.Node.Active = GameManager.IsAtHome;
    }

    private UiRect BuildLoadout()
    {
        _fill.Clicked.Subscribe(this, AutoEquipEmptySlot);
        const float cell = Slot.Cell;
        _swap.Clicked.Subscribe(this, SwitchBetweenLoadoutAndBackpack);
        _loadout = new("Worn", At.Full())
        {
            Caption("Weapon", 22, 90), Caption("Armor", 22, 296), Caption("Gear and quick items", 322, 296),
            PlayerLoadoutView.Build(16, 108, cell, 56),
            Caption("Outfit", 22, 652), Caption("Backpack", 178, 652),
            new UiRect("Outfit", At.TopLeft(16 + cell / 2, -670 - cell / 2, cell, cell))
            {
                new EquipmentSlotView(EquipmentSlotType.Outfit) { Icon = Icon.Outfit },
            },
            new UiRect("Filled", At.TopLeft(178 + 217, -674 - 71, 434, 142)) { HudParts.Drawing(PaintBackpack) },
        };
        _backpack = new UiRect("Backpack", At.Full())
        {
            new UiRect("Window", At.Full(16, 84, 16, 104))
            {
                new ScrollArea(), new ScrollBar(), new UiRect("Cells", At.Size(4 * cell, 3 * cell)) { new InventoryView { LockDrop = true } },
            },
        }.Inactive();
        return new("Loadout", MenuBackdrop.Column(-Beside, Side))
        {
            new Plate(),
            new UiRect("Title", At.Top(0, -35, Side, 60)) { HudParts.Drawing(PaintTitle) },
            new UiRect("Auto-equip", At.TopRight(-104, -40, 176, 52)) { _fill },
            _loadout, _backpack,
            new UiRect("Swap", At.Bottom(0, 52, 600, 72)) { _swap },
        };
    }

    private void PaintTitle(Painter paint, Rect area) =>
        Heading.Draw(paint, new(area.X + 20, area.Centre.Y), _backpack.Active ? "Backpack" : "Loadout");

    /// <summary>Moves the character aside while an item's details are open, and back afterwards, so that he and his whole disc are seen beside them.</summary>
    private void StepAside()
    {
        const float step = 203, smaller = .62f;
        var details = InventoryHandler.Instance?.Details;
        var place = details == null ? 0 : -MathF.CopySign(step, ((UiRect)details.Node).Anchored.X);
        if (place == _aside) return;
        _aside = place;
        Tweens.Kill(_character);
        _character.Anchored(new(place, 0), MotionTimes.Panel).Ease(Ease.OutCubic);
        _character.Scale(place == 0 ? 1 : smaller, MotionTimes.Panel).Ease(Ease.OutCubic);
    }

    protected override void OnFrame()
    {
        StepAside();
        if (Q.IsRunning && _backpack.InChildren<InventoryView>(inactive: true) is { } view && !view.Shows(Q.Me)) view.SetInventory(Q.Me);
    }

    private static UiRect Way(float y, int icon, Action go) => new("Way", At.Middle(0, y, 72, 64))
    {
        new JuicyButton { Icon = icon, Style = ButtonStyle.Tool, Clicked = { go } },
    };

    private static UiRect Caption(string text, float x, float y) => new(text, At.TopLeft(x + 150, -y, 300, 32))
    {
        new Text { Value = text, Style = Theme.Caption, Color = Theme.Muted.Lighter(.1f), Align = Corner.Left, Wraps = false, HitTarget = false },
    };

    private static void PaintBackpack(Painter paint, Rect area)
    {
        paint.Field(area);
        paint.Picture(Backpack, new(area.X + 10, area.Y + 10, BackpackSize, BackpackSize));
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out Inventory bag)) return;
        var taken = GameManager.IsAtHome ? bag.GetOccupiedSlots(Q.FP) : 0;
        var color = taken < bag.TotalSlots ? Theme.Text : Theme.Gold;
        paint.Text(Theme.Title, $"{taken} / {bag.TotalSlots}", new(area.X + 144, area.Y + 49), color);
        Bar.Draw(paint, new(area.X + 144, area.Y + 88, 266, 20), taken / MathF.Max(1, bag.TotalSlots), Theme.Own);
    }
}
