using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A reward above or below the track. It can be collected as soon as its step is reached.</summary>
public sealed class BattlePassRewardUI : Component
{
    public const float Height = 276;
    const float Size = 212, Large = 232;

    readonly CollectButton _buttonCollect = new();
    readonly JuicyButton closerLook = new();
    readonly UiRect _imageReward = new("Reward", At.Size(Size, Size));
    RewardBP reward = null!;
    ItemLook look;
    CurrencyLook? sign;
    string name = "";

    /// <summary>The reward is drawn larger than the others.</summary>
    public required bool IsBig { get; init; }
    public JuicyButton ButtonCollect => _buttonCollect;
    public RewardBP Reward => reward;

    public UiRect Dress(At at) => new("Reward", at)
    {
        this, HudParts.Drawing(PaintReward), new UiRect("Middle", At.Top(0, -Size / 2, Size, Size)) { closerLook, _imageReward },
        new UiRect("Collect", At.Bottom(0, 32, Size - 8, 56)) { _buttonCollect },
    };

    public void InitReward(RewardBP shown)
    {
        reward = shown;
        var given = shown.Reward;
        var item = GameAssets.All.Find<ItemConfig>(shown.Reward.Item.Id);
        sign = given.Type == TypeReward.XPPlayer ? new(Icon.Star, Theme.Accent)
            : given.Type == TypeReward.Ressource && given.Ressource != ResourceType.Gold ? CurrencyLook.Of(given.Ressource)
            : null;
        look = item != null ? ItemLookFactory.Of(ItemDatabase.Make(item), item) : new("coin", RarityOf(given), given.Amount);
        name = item != null ? ItemManager.GetItem(item.ID)!.Name
            : given.Type == TypeReward.XPPlayer ? "XP"
            : given.Ressource == ResourceType.HardCurrency ? "Gems"
            : $"{given.Ressource}";
        closerLook.Enabled = item != null;
        closerLook.TakesRing = item != null;
        if (sign == null) FrameOutput.Preload(look.Picture, Tile.PictureSize(new(IsBig ? Large : Size)));
        SetState();
    }

    public void SetState(bool isFirst = false)
    {
        _buttonCollect.Node.Active = reward.CanCollect;
        _buttonCollect.IsFirst = isFirst;
    }

    protected override void OnCreated()
    {
        _buttonCollect.Clicked.Subscribe(this, () =>
        {
            if (BattlePassManager.Instance!.TryCollect(reward, _imageReward)) Sounds.Play("ui.sell");
        });
        closerLook.Clicked.Subscribe(this, () =>
        {
            if (GameAssets.All.Find<ItemConfig>(reward.Reward.Item.Id) is { } item) ItemDetailView.OnCloserLook.Raise(ItemDatabase.Make(item));
        });
    }

    /// <summary>The rarity in whose colour a reward without an item is framed. Gems count as rare. For other rewards, the amount decides.</summary>
    static RarityLook RarityOf(Reward reward) =>
        reward.Ressource == ResourceType.HardCurrency || reward.Amount >= 600 ? RarityLook.Rare
        : reward.Amount >= 300 ? RarityLook.Uncommon
        : RarityLook.Common;

    void PaintReward(Painter paint, Rect area)
    {
        var size = IsBig ? Large : Size;
        var cell = Rect.Around(new(area.Centre.X, area.Y + Size - size / 2), size, size);
        if (reward.CanCollect) paint.Blur(area, Theme.Wide, 26, Theme.Accent.Fade(.5f + .3f * MathF.Sin(4 * Clock.Time)));
        using (paint.Faded(reward.IsCollected ? .45f : 1))
        {
            if (sign is { } drawn) Tile.DrawSign(paint, cell, drawn.Icon, drawn.Color, look);
            else Tile.Draw(paint, cell, look);
        }

        if (reward.IsCollected)
        {
            paint.Disc(cell.Centre, 36, Theme.Ink.Fade(.9f));
            paint.Ring(cell.Centre, 36, Theme.Border, Theme.Good);
            paint.Icon(Icon.Check, 40, cell.Centre, Theme.Good);
        }

        if (!reward.CanCollect) paint.Text(Theme.Caption, name, new(area.Centre.X, area.Bottom - 34), Theme.Muted.Lighter(.2f), Align.Centre);
    }
}
