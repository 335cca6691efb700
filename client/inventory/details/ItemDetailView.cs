using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A screen that decides itself where the details of an item stand.</summary>
public interface IDetailScreen
{
    At PlaceDetails(InventoryItemView tile, Vector2 size);
}

/// <summary>A card with the details of an item: its values beside those of the worn one, and buttons for what can be done with it.</summary>
public sealed class ItemDetailView : Component
{
    public const float Width = 416, RoomForName = Width - 2 * Left;
    private const float Left = 24, FirstRow = 132, ButtonHeight = 64, ButtonGap = 12, Foot = 22;

    private readonly FadeGroup _fade = new() { Alpha = 0 };
    private Stat[] _stats = [];
    private JuicyButton[] _buttons = [];

    /// <summary>The scrolled list that holds <c>Subject</c>, and how far it was scrolled when the card opened.</summary>
    private ScrollArea? _list;
    private Vector2 _scrolledTo;

    /// <summary>Raised to show an item that has no tile of its own. <c>ItemDetailScreen</c> opens with it.</summary>
    public static Notice<InventoryItem> OnCloserLook { get; } = new();

    /// <summary>What the card points to: the tile of the item, or an offer of it. Null: the card is a part of a screen about the item.</summary>
    public Graphic? Subject { get; init; }
    public required InventoryItem Item { get; set; }
    public InventoryItemView? Tile => Subject as InventoryItemView;
    public IReadOnlyList<Stat> Stats => _stats;

    /// <summary>True: the card closes once the mouse leaves the item.</summary>
    public bool IsPeek { get; init; }

    /// <summary>The player has scrolled the subject's list since the card opened.</summary>
    public bool HasScrolled => _list.Alive() && _list!.Content.Anchored != _scrolledTo;

    /// <summary>The card's pointer: its distance from the card's top, and whether it is on the right. Null: the subject isn't beside the card.</summary>
    private (float Y, bool IsRight)? _pointer;

    private ItemConfig Config => ItemConfigs.ConfigOf(Item)!;

    /// <summary>Whether the card shows what an upgrade would add: at home, unless <c>Subject</c> is an offer.</summary>
    private bool IsUpgradable => Subject is null or InventoryItemView && GameManager.IsAtHome;

    public static ItemDetailView Open(InventoryItemView tile, bool isPeek, params ReadOnlySpan<JuicyButton> buttons) =>
        Open(tile, tile.InventoryItem, isPeek, buttons);

    /// <summary>Opens the card beside <c>subject</c>, on the same screen.</summary>
    public static ItemDetailView Open(Graphic subject, in InventoryItem item, bool isPeek, params ReadOnlySpan<JuicyButton> buttons)
    {
        var view = new ItemDetailView { Subject = subject, Item = item, IsPeek = isPeek, _list = subject.Node.InParents<ScrollArea>() };
        view._scrolledTo = view._list?.Content.Anchored ?? default;
        var screen = subject.Node.InParents<UIScreen>();
        var ground = (UiRect)(screen?.Node ?? subject.Node.Parent!);
        ground.Add(view.Build(size =>
        {
            var place = (screen as IDetailScreen)?.PlaceDetails(view.Tile!, size) ?? view.Beside(ground, size);
            return screen is { FillsWindow: true } ? BelowHead(place, ground.Size.Y) : place;
        }, buttons));
        view._fade.Fade(1, MotionTimes.Hover);
        return view;
    }

    /// <summary>Builds the card as a part of a screen about the item.</summary>
    public static UiRect Panel(in InventoryItem item, Func<Vector2, At> place, params ReadOnlySpan<JuicyButton> buttons)
    {
        var view = new ItemDetailView { Item = item };
        view._fade.Alpha = 1;
        return view.Build(place, buttons);
    }

    /// <summary>Shows the item's new values. The buttons stay and only change their looks: a quick second press on a new button would be ignored.</summary>
    public void Update(in InventoryItem item, ReadOnlySpan<JuicyButton> looks)
    {
        _stats = ItemStats.Of(item, WornInstead(), IsUpgradable);
        Item = item;
        for (var i = 0; i < looks.Length; i++)
        {
            var button = _buttons[i];
            var look = looks[i];
            button.Caption = look.Caption;
            button.Lettering = look.Lettering;
            button.Style = look.Style;
            button.Interactable = look.Interactable;
        }
    }

    private UiRect Build(Func<Vector2, At> place, ReadOnlySpan<JuicyButton> shown)
    {
        var view = ItemManager.GetItem(Config.ItemId)!;
        _stats = ItemStats.Of(Item, WornInstead(), IsUpgradable);
        _buttons = shown.ToArray();
        var words = _stats.Length < 3 || _buttons.Length == 0 ? view.Description : "";
        var wordsHeight = words == "" ? 0 : TextMeasure.Size(Theme.Caption, words, Width - 2 * Left).Y + 24;
        var rows = CountRows(_buttons);
        var height = FirstRow + _stats.Length * StatComparison.Height + wordsHeight + rows * (ButtonHeight + ButtonGap) + Foot;

        var size = new Vector2(Width, height);
        var panel = new UiRect("Details", place(size));
        panel.Add(new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Lifted, TakesHits = !IsPeek });
        panel.Add(_fade);
        panel.Add(this);
        panel.Add(new CustomGraphic(PaintGround));
        panel.Add(new UiRect("Name", At.Full(Left, 12, Left, height - 64))
        {
            new Text { Value = view.Name, Style = Theme.Title, Align = Corner.Left, Wraps = false, HitTarget = false },
        });
        panel.Add(new UiRect("Kind", At.Full(Left, 72, Left, height - 104)) { HudParts.Drawing(PaintKind) });
        for (var i = 0; i < _stats.Length; i++)
        {
            var row = i;
            panel.Add(new UiRect(_stats[i].Name, At.Top(0, -FirstRow - (i + .5f) * StatComparison.Height, Width - 2 * Left, StatComparison.Height))
            {
                HudParts.Drawing((paint, area) => StatComparison.Draw(paint, area, _stats[row])),
            });
        }
        var wordsTop = FirstRow + _stats.Length * StatComparison.Height + (_stats.Length > 0 ? 8 : 0);
        if (words != "") panel.Add(new UiRect("Description", At.Full(Left, wordsTop, Left, height - wordsTop - wordsHeight + 8))
        {
            new Text { Value = words, Style = Theme.Caption, Color = Theme.Muted.Lighter(.2f), Align = Corner.TopLeft, HitTarget = false },
        });
        AddButtons(panel, _buttons);
        return panel;
    }

    /// <summary>Two buttons share a row. A button that is left over, or has an icon, takes a row of its own.</summary>
    private static void AddButtons(UiRect panel, ReadOnlySpan<JuicyButton> buttons)
    {
        const float margin = 20, wide = Width - 2 * margin, half = (wide - ButtonGap) / 2;
        var y = Foot + ButtonHeight / 2 + (CountRows(buttons) - 1) * (ButtonHeight + ButtonGap);
        for (var i = 0; i < buttons.Length; y -= ButtonHeight + ButtonGap)
        {
            if (!IsPair(buttons[i..]))
            {
                Put(buttons[i++], Width / 2, wide);
                continue;
            }
            Put(buttons[i++], margin + half / 2, half);
            Put(buttons[i++], Width - margin - half / 2, half);
        }

        void Put(JuicyButton button, float x, float width) =>
            panel.Add(new UiRect("Button", At.BottomLeft(x, y, width, ButtonHeight)) { button });
    }

    private static bool IsPair(ReadOnlySpan<JuicyButton> buttons) => buttons is [{ Icon: 0 }, { Icon: 0 }, ..];

    private static int CountRows(ReadOnlySpan<JuicyButton> buttons)
    {
        var rows = 0;
        for (var i = 0; i < buttons.Length; rows++) i += IsPair(buttons[i..]) ? 2 : 1;
        return rows;
    }

    /// <summary>The worn item that the card's item would replace. Empty: there is none.</summary>
    private InventoryItem WornInstead()
    {
        if (Tile?.EquipmentSlotView != null) return default;
        return LoadoutSlot.For(Config.ItemType).Select(static slot => PlayerDataManager.Worn(slot.Slot))
            .FirstOrDefault(static item => !item.IsNull());
    }

    /// <summary>Places the card beside its subject, on the side where there is more room.</summary>
    private At Beside(UiRect ground, Vector2 size)
    {
        const float gap = 20;
        var room = ground.Size / 2;
        var local = ground.ToLocal(Subject!.Rectangle.Position);
        var half = SizeOf(Subject).X / 2;
        var x = local.X < 0 ? local.X + half + gap + size.X / 2 : local.X - half - gap - size.X / 2;
        var y = Math.Clamp(local.Y, -room.Y + size.Y / 2 + gap, room.Y - size.Y / 2 - gap);
        return At.Middle(x, y, size.X, size.Y);
    }

    /// <summary>How large the subject looks on the screen: a turned tile is as wide as it was high.</summary>
    private static Vector2 SizeOf(Graphic subject) => (subject as InventoryItemView)?.CoveredSize ?? subject.Rectangle.Size;

    /// <summary>Keeps the card below the screen's head, where a dialogue about the item may be shown.</summary>
    private static At BelowHead(At place, float height) =>
        place with { Anchored = place.Anchored with { Y = MathF.Min(place.Anchored.Y, (height - place.SizeDelta.Y) / 2 - MenuBackdrop.Top) } };

    private void PaintGround(Painter paint, Rect area)
    {
        var rarity = (RarityLook)(int)Config.Rarity;
        if (Subject.Alive())
        {
            var local = Rectangle.ToLocal(Subject!.Rectangle.Position);
            var y = area.Height / 2 - local.Y;
            var half = SizeOf(Subject).Y / 2;
            var nearest = Math.Clamp(y, 40, area.Height - 40);
            _pointer = MathF.Abs(nearest - y) < half ? (nearest, local.X > 0) : null;
        }
        paint.HighShadow(area, Theme.Wide);
        if (_pointer is { } tip)
        {
            var x = tip.IsRight ? area.Right - 4 : area.X + 4;
            paint.Pointer(new(x, area.Y + tip.Y), 40, Theme.Details.Top.Lighter(.06f));
        }
        paint.Fill(area, Theme.Wide, Theme.Details);
        paint.Stroke(area, Theme.Wide, Theme.Edge, new Ramp(rarity.Text().Fade(.8f), Theme.White.Fade(.08f)));
    }

    private void PaintKind(Painter paint, Rect area)
    {
        var rarity = (RarityLook)(int)Config.Rarity;
        var tag = new Rect(area.X, area.Y, paint.Width(Theme.Caption, rarity.Name()) + 20, area.Height);
        paint.Fill(tag, Theme.Tight, rarity.Border().Fade(.16f));
        paint.Text(Theme.Caption, rarity.Name(), tag.Centre, rarity.Text(), Align.Centre);

        // Gold on offer is shown without a size: once it is bought, it takes no cells.
        if (Config is CoinConfig && Tile == null) return;
        var words = $"{KindName}  {Config.SizeX} × {Config.SizeY}";
        paint.Text(Theme.Caption, words, new(tag.Right + 14, tag.Centre.Y), Theme.Muted.Lighter(.1f));
    }

    private UiRect Rectangle => (UiRect)Node;

    private string KindName => Config.ItemType switch
    {
        ItemType.Weapon => "Weapon",
        ItemType.Armor => "Armor",
        ItemType.Trinket => "Trinket",
        _ => "Item",
    };
}
