using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The shop's shelves side by side.</summary>
public sealed class ShopUI : UIScreen
{
    const float Gap = 16;

    static readonly (ShopCategorie Type, string Title)[] shelves =
    [
        (ShopCategorie.DailyDeal, "Just in"), (ShopCategorie.Weapon, "Weapons"), (ShopCategorie.Armor, "Armor"),
        (ShopCategorie.Items, "Quick items"), (ShopCategorie.Gear, "Gear"),
    ];

    readonly List<CategorieShopUI> listUIShop = [];
    readonly ScrollArea list = new() { Horizontal = true, Vertical = false };
    readonly OfferDetails details;
    readonly UiRect ways = new("Ways", At.TopLeft(400, -56, 200, 64));
    string _timerText = "";
    int secondsLeft = -1;

    ShopUI() => details = new(list);

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new ShopUI { _content = new("Content", At.Full()), TypeScreen = ScreenType.ShopScreen, FillsWindow = true };
        var room = MenuBackdrop.Build("Shop", screen.Leave, light: new(-300, 120));
        room.Add(screen.BuildList());
        screen.ways.Add(SkillsButton.Build(At.Middle(-54, 0, 80, 64), screen.ShowSkilltree));
        screen.ways.Add(Way(38, Icon.Box, screen.ShowStash));
        room.Add(screen.ways);
        screen._content.Add(room);
        return Frame("Shop", screen);
    }

    public CategorieShopUI? GetCategorieUI(ShopCategorie categorie) => listUIShop.Find(shelf => shelf.categorieType == categorie);

    /// <summary>Hides the buttons to other screens, since lessons lead only to the offers.</summary>
    public void HideForTuto(bool hide) => ways.Active = !hide;

    /// <summary>Fills the shelves. Also called before the shop opens: pictures of items that weren't seen yet take a moment.</summary>
    public void Bind()
    {
        foreach (var shelf in listUIShop) shelf.SetInventory(ShopManager.Instance!.Shop.GetShopInventory(shelf.categorieType)!.ItemSlot);
    }

    public override void OnShow()
    {
        var from = ScreenToDisplayWhenHide is { TypeScreen: ScreenType.StashScreen } ? "prep" : "HQ";
        Tracking.TrackEvent("HQ_Shop_Opened", new() { ["context"] = from });
    }

    public override void OnHide() { }

    /// <summary>Opens the skills about trading, which lead back to the shop.</summary>
    public void ShowSkilltree()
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

    void Leave()
    {
        if (!details.TryClose()) Hide();
    }

    static UiRect Way(float x, int icon, Action go) => new("Way", At.Middle(x, 0, 80, 64))
    {
        new JuicyButton { Icon = icon, Style = Engine.Widgets.ButtonStyle.Tool, Clicked = { go } },
    };

    UiRect BuildList()
    {
        var table = GameAssets.Only<ShopTable>();
        var width = MenuBackdrop.Margin;
        var row = new UiRect("Shelves", At.Full()) { new Row { Spacing = Gap, PaddingLeft = (int)MenuBackdrop.Margin } };
        foreach (var (type, title) in shelves)
        {
            var shelf = new CategorieShopUI { categorieType = type };
            listUIShop.Add(shelf);
            Add(shelf.Dress(title, type == ShopCategorie.DailyDeal ? table.DailyDeals
                : [.. Enumerable.Repeat(type, table.Categories.First(row => row.Categorie == type).InitialSlotCount)]));
        }

        listUIShop[0].Node.Add(new UiRect("Time", At.TopRight(-181, -40, 330, 44)) { HudParts.Drawing(PaintTime) });
        Add(ProductView.BuildShelf(MenuBackdrop.Height));
        var content = new UiRect("Content", At.Size(width, MenuBackdrop.Height)) { row };
        return new("List", new(Corner.Left, Corner.Right, new(0, MenuBackdrop.Middle), new(0, MenuBackdrop.Height))) { list, details, content };

        void Add(UiRect panel)
        {
            row.Add(panel);
            width += panel.SizeDelta.X + Gap;
        }
    }

    /// <summary>Updates the words about the time only once a second.</summary>
    void ShowTime()
    {
        if (ShopManager.Instance?.Shop.Timer is not { } timer) return;
        var left = timer.State == InternetTimer.StateTimer.onGoing ? Math.Max(0, (int)timer.RemainingTime.TotalSeconds) : 0;
        if (left == secondsLeft) return;
        secondsLeft = left;
        var time = Extender.ToHMS(TimeSpan.FromSeconds(left));
        var next = $"New deals in {(left > 0 ? time : "a moment")}";
        _timerText = left > 0 ? next : "Last Chance";
        foreach (var shelf in listUIShop)
            foreach (var slot in shelf.Slots) slot.ShowReturn(next);
    }

    void PaintTime(Painter paint, Rect area)
    {
        paint.Fill(area, area.Height / 2, Theme.Ink.Fade(.7f));
        paint.Icon(Icon.Clock, Theme.SmallIcon, new(area.X + 26, area.Centre.Y), Theme.Accent.Lighter(.15f));
        paint.Text(Theme.Caption, _timerText, new(area.Right - 18, area.Centre.Y), Theme.Text, Align.Right);
    }
}
