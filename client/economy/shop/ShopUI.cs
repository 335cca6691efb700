using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The shop's shelves side by side.</summary>
public sealed class ShopUI : UIScreen
{
    private const float Gap = 16;

    private static readonly (ShopCategory Type, string Title)[] Shelves =
    [
        (ShopCategory.DailyDeal, "Just in"), (ShopCategory.Weapon, "Weapons"), (ShopCategory.Armor, "Armor"),
        (ShopCategory.Items, "Quick items"), (ShopCategory.Gear, "Gear"),
    ];

    private readonly List<CategoryShopUI> _listUIShop = [];
    private readonly ScrollArea _list = new() { Horizontal = true, Vertical = false };
    private readonly OfferDetails _details;
    private readonly UiRect _ways = new("Ways", At.TopLeft(400, -56, 200, 64));
    private string _timerText = "";
    private int _secondsLeft = -1;

    private ShopUI() => _details = new(_list);

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new ShopUI { Content = new("Content", At.Full()), TypeScreen = ScreenType.ShopScreen, FillsWindow = true };
        var room = MenuBackdrop.Build("Shop", screen.Leave, light: new(-300, 120));
        room.Add(screen.BuildList());
        screen._ways.Add(SkillsButton.Build(At.Middle(-54, 0, 80, 64), screen.ShowSkillTree));
        screen._ways.Add(Way(38, Icon.Box, screen.ShowStash));
        room.Add(screen._ways);
        screen.Content.Add(room);
        return Frame("Shop", screen);
    }

    public CategoryShopUI? GetCategoryUI(ShopCategory category) => _listUIShop.Find(shelf => shelf.CategoryType == category);

    /// <summary>Hides the buttons to other screens, since lessons lead only to the offers.</summary>
    public void HideForTutorial(bool hide) => _ways.Active = !hide;

    /// <summary>Fills the shelves. Also called before the shop opens: pictures of items that weren't seen yet take a moment.</summary>
    public void Bind()
    {
        foreach (var shelf in _listUIShop) shelf.SetInventory(ShopManager.Instance!.Shop.GetShopInventory(shelf.CategoryType)!.ItemSlot);
    }

    public override void OnShow()
    {
        var from = ScreenToDisplayWhenHide is { TypeScreen: ScreenType.StashScreen } ? "prep" : "HQ";
        Tracking.TrackEvent("HQ_Shop_Opened", new() { ["context"] = from });
    }

    public override void OnHide() { }

    /// <summary>Opens the skills about trading, which lead back to the shop.</summary>
    public void ShowSkillTree()
    {
        OverrideDisplayPreviousScreen = false;
        var skills = UIManager.Instance!.GetScreen<SkillTreeScreen>()!;
        skills.SetScreenToDisplayWhenHide(this);
        skills.Show(UpgradeTree.TypeSkillTree.Shop);
    }

    public void ShowStash()
    {
        if (ScreenToDisplayWhenHide != null)
        {
            HideInstantly();
            return;
        }

        var stash = UIManager.Instance!.GetScreen(ScreenType.StashScreen)!;
        stash.SetScreenToDisplayWhenHide(this);
        stash.Show();
    }

    /// <summary>Fills the shelves whenever the shop becomes visible, also when the player comes back from his skills or his stash. <c>OnShow</c> is called only
    /// at the end of the frame.</summary>
    protected override void OnEnabled()
    {
        Bind();
        ShowTime();
    }

    protected override void OnFrame() => ShowTime();

    private void Leave()
    {
        if (!_details.TryClose()) Hide();
    }

    private static UiRect Way(float x, int icon, Action go) => new("Way", At.Middle(x, 0, 80, 64))
    {
        new JuicyButton { Icon = icon, Style = Engine.Widgets.ButtonStyle.Tool, Clicked = { go } },
    };

    private UiRect BuildList()
    {
        var table = GameAssets.Only<ShopTable>();
        var width = MenuBackdrop.Margin;
        var row = new UiRect("Shelves", At.Full()) { new Row { Spacing = Gap, PaddingLeft = (int)MenuBackdrop.Margin } };
        foreach (var (type, title) in Shelves)
        {
            var shelf = new CategoryShopUI { CategoryType = type };
            _listUIShop.Add(shelf);
            Add(shelf.Dress(title, type == ShopCategory.DailyDeal ? table.DailyDeals
                : [.. Enumerable.Repeat(type, table.Categories.First(row => row.Category == type).InitialSlotCount)]));
        }

        _listUIShop[0].Node.Add(new UiRect("Time", At.TopRight(-181, -40, 330, 44)) { HudParts.Drawing(PaintTime) });
        Add(ProductView.BuildShelf(MenuBackdrop.Height));
        var content = new UiRect("Content", At.Size(width, MenuBackdrop.Height)) { row };
        return new("List", new(Corner.Left, Corner.Right, new(0, MenuBackdrop.Middle), new(0, MenuBackdrop.Height))) { _list, _details, content };

        void Add(UiRect panel)
        {
            row.Add(panel);
            width += panel.SizeDelta.X + Gap;
        }
    }

    /// <summary>Updates the words about the time only once a second.</summary>
    private void ShowTime()
    {
        if (ShopManager.Instance?.Shop.Timer is not { } timer) return;
        var left = timer.State == InternetTimer.StateTimer.OnGoing ? Math.Max(0, (int)timer.RemainingTime.TotalSeconds) : 0;
        if (left == _secondsLeft) return;
        _secondsLeft = left;
        var time = Extender.ToHMS(TimeSpan.FromSeconds(left));
        var next = $"New deals in {(left > 0 ? time : "a moment")}";
        _timerText = left > 0 ? next : "Last Chance";
        foreach (var shelf in _listUIShop)
            foreach (var slot in shelf.Slots) slot.ShowReturn(next);
    }

    private void PaintTime(Painter paint, Rect area)
    {
        paint.Fill(area, area.Height / 2, Theme.Ink.Fade(.7f));
        paint.Icon(Icon.Clock, Theme.SmallIcon, new(area.X + 26, area.Centre.Y), Theme.Accent.Lighter(.15f));
        paint.Text(Theme.Caption, _timerText, new(area.Right - 18, area.Centre.Y), Theme.Text, Align.Right);
    }
}
