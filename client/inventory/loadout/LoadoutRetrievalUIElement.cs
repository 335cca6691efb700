using System.Globalization;
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using TypeCollect = Draskel.Accounts.LoadoutRetrieval.TypeCollect;

namespace Draskel.Client;

/// <summary>A loadout that was lost in a raid, and what it takes to get it back. It may also be one that is still in an unfinished raid.</summary>
public sealed class LoadoutRetrievalUIElement(LoadoutRetrieval loadout) : Component
{
    public const float Width = 600, Height = 944;
    private const float Cell = 92, Margin = 28;
    private const int Side = 6;

    private readonly ClientInventory _worn = Filled(loadout.GetItems()), _carried = Filled(loadout.IsFree ? [] : loadout.LoadoutInfoSave.Backpack);
    private readonly InventoryView _view = new() { Cell = Cell, IsInteractable = false };
    private readonly JuicyButton _price = new(), _wornTab = new() { Caption = "Loadout" }, _carriedTab = new() { Caption = "Backpack" };

    /// <summary>The next lost loadout will replace this one, and the player hasn't bought it back yet.</summary>
    public bool WillBeReplaced { get; private set; }

    /// <summary>The caption for a kit that is still in its raid. It says at what time the player will know, at the latest, what is left of the kit.</summary>
    internal static string SettledBy(UnfinishedRaid raid) => $"Settled by {RaidInquiry.EndOf(raid).AddMinutes(1):HH:mm}";

    private static LostLoadouts Loadouts => LoadoutRetrievalManager.Instance!.Loadouts;

    private readonly PlayData? _raid = GameAssets.All.Find<PlayData>(loadout.NameMap);

    /// <summary>The raid's title as players know it.</summary>
    private string Place => _raid?.Title ?? loadout.NameMap;

    public TypeCollect TypeCollect { get; private set; }

    public UiRect Dress(At at)
    {
        var card = new UiRect(loadout.NameText, at)
        {
            this, new CustomGraphic(PaintGround),
            new UiRect("Map", At.TopLeft(Margin + 36, -60, 72, 72)) { HudParts.Drawing((paint, area) => MapIcon.Draw(paint, area, _raid)) },
            new UiRect("Words", At.Full(Margin + 92, 24, Margin, Height - 96)) { HudParts.Drawing(PaintWords) },
            new UiRect("Items", At.TopLeft(Margin - Slot.Gap + Side * Cell / 2, -116 - Side * Cell / 2, Side * Cell, Side * Cell)) { _view },
            new UiRect("Worth", At.Full(Margin, 764, Margin, 132)) { HudParts.Drawing(PaintWorth) },
            new UiRect("Price", At.Bottom(0, 68, Width - 2 * Margin, 88)) { _price },
        };

        // Adds the two tabs only if there are items of a backpack to show. The backpack of a lost loadout isn't saved, so it is forgotten when the program
        // ends.
        if (_carried.InventoryItems.Count == 0) return card;
        card.Add(new UiRect("Loadout", At.TopLeft(Margin + 132, -720, 264, 64)) { _wornTab });
        card.Add(new UiRect("Backpack", At.TopRight(-Margin - 132, -720, 264, 64)) { _carriedTab });
        return card;
    }

    /// <summary>Gives the player his loadout back, for gems, for watching an advertisement, or for nothing.</summary>
    public void TryRetrieve()
    {
        if (TypeCollect == TypeCollect.Reward) Monetization.TryShowRewardedAd("RetrivalCollect", Collect, Fail);
        else Collect();
    }

    protected override void OnCreated()
    {
        _price.Clicked.Subscribe(this, TryRetrieve);
        _wornTab.Clicked.Subscribe(this, () => Show(_worn));
        _carriedTab.Clicked.Subscribe(this, () => Show(_carried));
        ResourceManager.OnStaticResourceChanged.Subscribe(this, (_, _) => SetStateButton());
        Show(_worn);
        SetStateButton();
    }

    private static bool CanPay(int gems) => ResourceManager.Instance!.HardCurrency.CanRemove(gems);

    private static ClientInventory Filled(InventoryItem[] items)
    {
        var grid = new ClientInventory(GameAssets.Rules);
        grid.InitClientInventory(ClientInventory.TypeInventory.All, new() { X = Side, Y = Side });
        foreach (var item in items) grid.TryAddItem(item with { IsRotated = false, InstanceId = ItemIdGenerator.Next() }, out _);
        return grid;
    }

    private void Collect()
    {
        if (!this.Alive()) return;
        var overflow = PlayerDataManager.Instance!.Stash.Overflow.InventoryItems;
        var waiting = overflow.Count;
        if (!Loadouts.TryRetrieve(loadout, static gems => ResourceManager.Instance!.HardCurrency.TryRemove(gems)))
        {
            ResourceManager.Instance!.RefuseGems(Loadouts.GetOffer(loadout).Gems);
            Fail();
            return;
        }
        // The next lost loadout replaces this one now, so the others are safe.
        foreach (var card in Node.Parent!.AllInChildren<LoadoutRetrievalUIElement>()) card.SetStateButton();
        _price.Node.Punch(.1f, .25f, 4, 1);
        Sounds.Play("ui.buy");

        // Tells the player that he has his loadout back only if all its items had room in the stash. Otherwise, he is shown the items without room.
        if (overflow.Count == waiting) UIManager.Toast("You have it back", ToastKind.Done);
        SaveManager.Instance?.TrySave();
    }

    private void Fail()
    {
        if (!this.Alive()) return;
        Log.Warn("The loadout was not given back");
        ((UiRect)_price.Node).FailShake();
    }

    private void Show(ClientInventory grid)
    {
        _wornTab.Style = grid == _worn ? ButtonStyle.Own : null;
        _carriedTab.Style = grid == _carried ? ButtonStyle.Own : null;
        _view.SetInventory(grid);
    }

    private void SetStateButton()
    {
        var (type, gems) = Loadouts.GetOffer(loadout);
        TypeCollect = type;
        WillBeReplaced = Loadouts.IsLastChance(loadout);
        var (caption, icon, canPress) = type switch
        {
            TypeCollect.Reward => ("Get back for free", Icon.Radio, true),
            TypeCollect.HardCurrency => ($"Get back for {gems}", Icon.Gem, true),
            TypeCollect.Free => ("Get back", 0, true),
            TypeCollect.Awaited => (SettledBy(loadout.Raid!), Icon.Clock, false),
            _ => ("Collected", Icon.Check, false),
        };
        _price.Caption = caption;
        _price.Icon = icon;
        _price.Interactable = canPress;
        _price.Style = type == TypeCollect.HardCurrency && !CanPay(gems) ? ButtonStyle.TooManyGems
            : WillBeReplaced ? ButtonStyle.Next
            : type == TypeCollect.HardCurrency ? ButtonStyle.GemPrice
            : null;
    }

    private void PaintGround(Painter paint, Rect area)
    {
        paint.Panel(area);
        if (WillBeReplaced) paint.Stroke(area, Theme.Wide, Theme.Border, new Ramp(Theme.Accent, Theme.Accent.Fade(.25f)));
    }

    private void PaintWords(Painter paint, Rect area)
    {
        paint.Text(Theme.Title, Place, new(area.X, area.Y + 20), Theme.Text);
        var whereOrWhen = loadout.Raid is { } open ? TextMeasure.Cut(Theme.Caption, ServerOf(open), area.Width) : Lost(loadout.TimeDate);
        paint.Text(Theme.Caption, whereOrWhen, new(area.X, area.Y + 58), Theme.Muted.Lighter(.1f));
        if (!WillBeReplaced) return;

        const string words = "Last chance";
        var width = paint.Width(Theme.Caption, words) + 60;
        var tag = new Rect(area.Right - width, area.Y + 44, width, 40);
        paint.Fill(tag, 20, new Ramp(Theme.DeepDanger, Theme.DeepDanger.Darker(.15f)));
        paint.Icon(Icon.Clock, Theme.SmallIcon, new(tag.X + 24, tag.Centre.Y), Theme.White);
        paint.Text(Theme.Caption, words, new(tag.X + 44, tag.Centre.Y), Theme.White);
    }

    private void PaintWorth(Painter paint, Rect area)
    {
        if (_view.ClientInventory == _carried && loadout.Raid == null)
        {
            paint.Text(Theme.Caption, "Gone for good: only the loadout comes back", new(area.X, area.Centre.Y), Theme.Danger.Lighter(.3f));
            return;
        }

        paint.Text(Theme.Caption, "Worth in the shop", new(area.X, area.Centre.Y), Theme.Muted.Lighter(.1f));
        var worth = $"{Loadouts.GetTotalPrice(loadout):N0}";
        var width = paint.Text(Theme.Label, worth, new(area.Right, area.Centre.Y), Theme.Gold.Lighter(.2f), Align.Right);
        paint.Icon(Icon.Coins, Theme.SmallIcon, new(area.Right - width - 22, area.Centre.Y), Theme.Gold);
    }

    /// <summary>The server that has the kit's raid, and whether it answers.</summary>
    private static string ServerOf(UnfinishedRaid raid)
    {
        var state = raid.Silence > default(TimeSpan) ? "No answer from" : "On";
        return $"{state} {Online.ReconnectInformation.Read(raid.Place)?.Address}";
    }

    /// <summary>The date in a player's words, such as "Yesterday, 18:05".</summary>
    private static string Lost(string date)
    {
        if (!DateTime.TryParse(date, CultureInfo.InvariantCulture, out var time)) return date;
        var days = (DateTime.Now.Date - time.Date).Days;
        return (days switch { 0 => "Today", 1 => "Yesterday", _ => time.ToString("d MMMM", CultureInfo.InvariantCulture) })
            + time.ToString(", HH:mm", CultureInfo.InvariantCulture);
    }
}
