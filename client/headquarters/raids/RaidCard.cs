using Draskel.Engine.Drawing;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A raid to choose: its map from above, its name and how hard it is.</summary>
public sealed class RaidCard : JuicyButton
{
    public enum CardStatus { Locked = 0, Unlocked = 1, Selected = 2 }

    public const string EmptyStar = "<sprite name=star_grey>", FullStar = "<sprite name=star>";
    public const float Width = 420, Height = 360;

    private const int Stars = 5;
    private static readonly Color Shut = new(128, 128, 128);
    private static readonly Emitter Sparks = new()
    {
        Burst = 40, Lifetime = 1, Speed = 6, Drag = 2.5f, Shape = ParticleShape.Star, Size = .22f, EndSize = .04f, Color = Palette.Gold,
    };

    private readonly Text _raidName = new() { Style = Theme.Label, Align = Corner.Left };
    private readonly Text _difficultyText = new() { Style = Theme.Body, Align = Corner.Left };
    private readonly Text _entry = new() { Style = Theme.Caption, Align = Corner.Right };
    private readonly Image _render = new();
    private readonly ParticleEffect _unlockEffect = new() { Look = Sparks, WhenFinished = WhenDone.Deactivate };
    private readonly UiRect _selected = new("Selected", At.Full()) { new CustomGraphic(PaintChosen) { HitTarget = false } };
    private readonly Text _need = new() { Style = Theme.Caption };
    private readonly UiRect _lock;

    public RaidCard() => _lock = new("Lock", At.Middle(0, 48, 356, 56))
    {
        new Plate(PlateStyle.Glass) { Radius = 28 },
        new UiRect("Icon", At.Left(34, 0, 24, 24)) { new Image { Sprite = Sprite.Of(Engine.Themes.Icon.Lock), Color = Theme.Text } },
        new UiRect("Need", At.Full(52, 0, 16, 0)) { _need },
    };

    /// <summary>Raised by any card that is chosen.</summary>
    public static Notice<PlayData> OnRaidSelected { get; } = new();

    public PlayData? PlayData { get; private set; }
    public CardStatus Status { get; private set; }
    public bool IsNew() => Status == CardStatus.Unlocked && !AlreadyPlayLockAnimation;

    /// <summary>The card has already shown that its raid was unlocked.</summary>
    public bool AlreadyPlayLockAnimation
    {
        get => Prefs.Get($"alreadyPlayAnimation_{PlayData?.RaidId}", 0) == 1;
        set => Prefs.Set($"alreadyPlayAnimation_{PlayData?.RaidId}", value ? 1 : 0);
    }

    public static UiRect Build(string name, out RaidCard card)
    {
        card = new RaidCard { Style = ButtonStyle.Tool };
        return new UiRect(name, At.Size(Width, Height))
        {
            card,
            new UiRect("Map", At.Full(12, 14, 12, 108)) { Clips = true, Children = { new UiRect(At.Size(Width, Width)) { card._render } } },
            new UiRect("Name", At.Bottom(0, 76, Width - 56, 44)) { card._raidName },
            new UiRect("Difficulty", At.Bottom(0, 38, Width - 56, 36)) { card._difficultyText, card._entry },
            card._lock, card._selected,
            new UiRect("Sparks") { Active = false, Layer = Layers.Interface, LocalScale = new(100), Components = { card._unlockEffect } },
        };
    }

    /// <summary>The raid's name, with its number in the list before it.</summary>
    public static string NameOf(PlayData playData)
    {
        var place = Array.FindIndex(GameManager.Instance!.PlayDataInfo.AvailablePlayData, other => other.Title == playData.Title);
        return place < 0 ? playData.Title : $"{place + 1}. {playData.Title}";
    }

    /// <summary>The raid's map from above. The picture was drawn in advance, since building six maps would stop the menu for seconds.</summary>
    public static Sprite BackgroundOf(PlayData playData) => new($"card/{GameAssets.All.Find<MapAsset>(playData.MapPool[0].Id)!.Name}");

    /// <summary>The price of the raid, red if the player can't pay it.</summary>
    public static string EntryOf(PlayData playData)
    {
        if (playData.Cost == 0) return "Entry free".Color(Theme.Good.ToHexadecimal());
        var price = $"{playData.Cost:N0}";
        return $"<sprite name=gold> {(EntryFee.CanPayFor(playData) ? price : price.Color(Theme.TooDear.ToHexadecimal()))}";
    }

    /// <summary>What unlocks the raid: each map holds the keycard of the next one.</summary>
    public static string NeedOf(PlayData playData)
    {
        var all = GameManager.Instance!.PlayDataInfo.AvailablePlayData;
        return Array.IndexOf(all, playData) is > 0 and var place ? $"Keycard from {all[place - 1].Title}" : "Needs a keycard";
    }

    public void SetRaid(PlayData playData)
    {
        this.PlayData = playData;
        _raidName.Value = NameOf(playData);
        _render.Sprite = BackgroundOf(playData);
        var difficulty = (int)playData.Difficulty;
        var stars = Enumerable.Range(0, Math.Max(Stars, difficulty)).Select(star => star < difficulty ? FullStar : EmptyStar);
        _difficultyText.Value = string.Concat(stars);
        _entry.Value = EntryOf(playData);
        _need.Value = NeedOf(playData);

        var manager = GameManager.Instance!;
        SetStatus(playData.RaidId == manager.PlayDataInfo.CurrentPlayData?.RaidId ? CardStatus.Selected
            : manager.IsWorldLock(playData.RaidId) ? CardStatus.Locked
            : CardStatus.Unlocked);
        Mark(manager.PlayDataInfo.CurrentPlayData);
    }

    public void SetStatus(CardStatus next)
    {
        var before = Status;
        Status = next;
        _selected.Active = next == CardStatus.Selected;

        // A chosen raid may still be locked, and then looks so.
        var isShut = next == CardStatus.Locked || next == CardStatus.Selected && GameManager.Instance!.IsWorldLock(PlayData!.RaidId);
        _lock.Active = isShut;
        _render.Color = isShut ? Shut : Color.White;
        Interactable = next != CardStatus.Locked;
        if (next == CardStatus.Selected) GameManager.Instance!.UpdateHasSeenNewWorld(PlayData!.RaidId);
        else if (next == CardStatus.Unlocked && before == CardStatus.Locked && !AlreadyPlayLockAnimation) UnlockAnimation();
    }

    public void SelectRaid()
    {
        if (Status != CardStatus.Selected && PlayData != null) OnRaidSelected.Raise(PlayData);
    }

    public void UnlockAnimation()
    {
        if (PlayData!.RaidId is not ("desert" or "desert_FTUE"))
        {
            _unlockEffect.Node.Active = true;
            _unlockEffect.Play();
        }
        AlreadyPlayLockAnimation = true;
        Tracking.TrackEvent("Raid_Unlock_map", new() { ["raid_id"] = PlayData.RaidId });
        GameManager.Instance!.UpdateHasSeenNewWorld(PlayData.RaidId);
    }

    protected override void OnEnabled()
    {
        OnRaidSelected.Subscribe(UntilDisabled, Mark);
        Clicked.Subscribe(UntilDisabled, SelectRaid);
    }

    /// <summary>Draws a tick beside the coloured ring, for players who can't tell the colours apart.</summary>
    private static void PaintChosen(Painter paint, Rect area)
    {
        paint.Stroke(area, Theme.Round, Theme.Ring, Theme.Accent);
        var corner = new Vector2(area.Right - 44, area.Y + 46);
        paint.Disc(corner, 24, Theme.Ink);
        paint.Disc(corner, 21, Theme.Accent);
        paint.Icon(Engine.Themes.Icon.Check, Theme.SmallIcon, corner, Theme.OnAccent);
    }

    private void Mark(PlayData? chosen) => _selected.Active = chosen != null && chosen.RaidId == PlayData?.RaidId;
}
