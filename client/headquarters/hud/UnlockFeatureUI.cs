/*
 * Shows a banner with an unlocked feature's name for a limited time. Build returns it inactive;
 * ShowUnlockFeature activates it, unfolds the ribbon and the words and schedules
 * HideUnlockFeature, which folds both and then deactivates the node. An announcement that comes
 * while another is on screen replaces its words and restarts the wait.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Announces what the player has just unlocked: an entry of the headquarters' menu, or a map.</summary>
public sealed class UnlockFeatureUI : Component
{
    private const float Moves = .15f, Waits = .25f, Unfolds = .5f;

    public required Text UnlockText { get; init; }
    public required Node UnlockEffect { get; init; }

    /// <summary>Inactive until something is announced.</summary>
    [Template(nameof(UnlockFeatureUI))]
    public static Node Build()
    {
        var ribbon = new UiRect("Ribbon", At.Full()) { new Plate(PlateStyle.Glass) { Radius = 52, HitTarget = false } };
        // The ribbon's growth starts from whatever scale it has, so without this zero the first
        // announcement would show it at full size at once.
        ribbon.LocalScale = Vector3.Zero;
        var banner = new UnlockFeatureUI
        {
            UnlockText = new() { Style = Theme.Display, Color = Theme.Gold, Wraps = false, HitTarget = false }, UnlockEffect = ribbon,
        };
        return new UiRect("Unlocked", At.Top(0, -240, 1000, 104))
        {
            Active = false, Components = { new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Banners }, banner },
            Children = { ribbon, new UiRect("Words", At.Full()) { banner.UnlockText } },
        };
    }

    public void ShowUnlockFeature(string featureName, float timerClean)
    {
        // Stops the last announcement's tweens: they would hide the new one.
        Tweens.Kill(UnlockText.Node);
        Tweens.Kill(UnlockEffect);
        Node.Active = true;
        UnlockText.Value = $"{featureName} Unlocked!";
        UnlockText.Node.Scale(1, Moves).Delay(Waits).Ease(Ease.OutBack).From(Vector3.Zero);
        UnlockEffect.Scale(1, Unfolds).Ease(Ease.OutBack);
        // Drops the hiding that an earlier announcement scheduled, which would cut this one short.
        // The new wait counts from this call, so the words' delay of .25 and growth of .15 use up
        // its first .4.
        CancelInvoke(HideUnlockFeature);
        Invoke(HideUnlockFeature, timerClean);
    }

    public void HideUnlockFeature()
    {
        UnlockText.Node.Scale(0, Moves).Ease(Ease.InBack).OnComplete(() => Node.Active = false);
        UnlockEffect.Scale(0, Moves).Ease(Ease.InBack);
    }
}
