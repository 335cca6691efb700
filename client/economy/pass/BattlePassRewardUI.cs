/*
 * Draws one reward of the battle pass track, and lets the player collect it or look closer at its
 * item. BattlePassUI calls Dress to place the parts and then InitReward, because painting and
 * SetState read the reward that InitReward stores. InitReward works out the picture, sign and name
 * once. Painting asks the reward itself whether it can be or was collected, but the Collect button
 * follows only when SetState runs, so SetState must be called after the pass changes.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>A reward above or below the track. It can be collected as soon as its step is reached.</summary>
public sealed class BattlePassRewardUI : Component
{
    public const float Height = 276;
    private const float Size = 212, Large = 232;

    private readonly CollectButton _buttonCollect = new();
    private readonly JuicyButton _closerLook = new();
    /// <summary>
    /// Holds no picture of its own, since PaintReward draws the reward. It is the place handed to
    /// TryCollect.
    /// </summary>
    private readonly UiRect _imageReward = new("Reward", At.Size(Size, Size));
    private RewardBP _reward = null!;
    private ItemLook _look;
    /// <summary>
    /// Null for items and gold, which Tile.Draw shows by their picture instead of a sign.
    /// </summary>
    private CurrencyLook? _sign;
    private string _name = "";

    /// <summary>The reward is drawn larger than the others.</summary>
    public required bool IsBig { get; init; }
    public JuicyButton ButtonCollect => _buttonCollect;
    public RewardBP Reward => _reward;

    public UiRect Dress(At at) => new("Reward", at)
    {
        this, HudParts.Drawing(PaintReward), new UiRect("Middle", At.Top(0, -Size / 2, Size, Size)) { _closerLook, _imageReward },
        new UiRect("Collect", At.Bottom(0, 32, Size - 8, 56)) { _buttonCollect },
    };

    public void InitReward(RewardBP shown)
    {
        _reward = shown;
        var given = shown.Reward;
        var item = GameAssets.All.Find<ItemConfig>(shown.Reward.Item.Id);
        _sign = given.Type == TypeReward.XPPlayer ? new(Icon.Star, Theme.Accent)
            : given.Type == TypeReward.Resource && given.Resource != ResourceType.Gold ? CurrencyLook.Of(given.Resource)
            : null;
        // Without a known item the frame follows RarityOf: 450 gold is a coin framed as uncommon,
        // since 450 lies between 300 and 600.
        _look = item != null ? ItemLookFactory.Of(ItemDatabase.Make(item), item) : new("coin", RarityOf(given), given.Amount);
        _name = item != null ? ItemManager.GetItem(item.ItemId)!.Name
            : given.Type == TypeReward.XPPlayer ? "XP"
            : given.Resource == ResourceType.HardCurrency ? "Gems"
            : $"{given.Resource}";
        _closerLook.Enabled = item != null;
        _closerLook.TakesRing = item != null;
        // Asks for the picture in the size at which PaintReward will draw the cell.
        if (_sign == null) FrameOutput.Preload(_look.Picture, Tile.PictureSize(new(IsBig ? Large : Size)));
        SetState();
    }

    /// <summary>
    /// Without an argument the button loses its place as first. UpdateBattlePassUI then passes true
    /// for one reward at most.
    /// </summary>
    public void SetState(bool isFirst = false)
    {
        _buttonCollect.Node.Active = _reward.CanCollect;
        _buttonCollect.IsFirst = isFirst;
    }

    protected override void OnCreated()
    {
        _buttonCollect.Clicked.Subscribe(this, () =>
        {
            if (BattlePassManager.Instance!.TryCollect(_reward, _imageReward)) Sounds.Play("ui.sell");
        });
        _closerLook.Clicked.Subscribe(this, () =>
        {
            if (GameAssets.All.Find<ItemConfig>(_reward.Reward.Item.Id) is { } item) ItemDetailView.OnCloserLook.Raise(ItemDatabase.Make(item));
        });
    }

    /// <summary>The rarity in whose colour a reward without an item is framed. Gems count as rare. For other rewards, the amount decides.</summary>
    private static RarityLook RarityOf(Reward reward) =>
        reward.Resource == ResourceType.HardCurrency || reward.Amount >= 600 ? RarityLook.Rare
        : reward.Amount >= 300 ? RarityLook.Uncommon
        : RarityLook.Common;

    private void PaintReward(Painter paint, Rect area)
    {
        var size = IsBig ? Large : Size;
        // Both sizes end 212 below the area's upper edge, so a large cell begins 20 above the area
        // and doesn't reach down to the name.
        var cell = Rect.Around(new(area.Centre.X, area.Y + Size - size / 2), size, size);
        // The glow's strength swings between .2 and .8.
        if (_reward.CanCollect) paint.Blur(area, Theme.Wide, 26, Theme.Accent.Fade(.5f + .3f * MathF.Sin(4 * Clock.Time)));
        using (paint.Faded(_reward.IsCollected ? .45f : 1))
        {
            if (_sign is { } drawn) Tile.DrawSign(paint, cell, drawn.Icon, drawn.Color, _look);
            else Tile.Draw(paint, cell, _look);
        }

        if (_reward.IsCollected)
        {
            paint.Disc(cell.Centre, 36, Theme.Ink.Fade(.9f));
            paint.Ring(cell.Centre, 36, Theme.Border, Theme.Good);
            paint.Icon(Icon.Check, 40, cell.Centre, Theme.Good);
        }

        // The name makes room for the Collect button, which takes the same lower edge.
        if (!_reward.CanCollect) paint.Text(Theme.Caption, _name, new(area.Centre.X, area.Bottom - 34), Theme.Muted.Lighter(.2f), Align.Centre);
    }
}
