using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Announces what the player has just unlocked: an entry of the headquarters' menu, or a map.</summary>
public sealed class UnlockFeatureUI : Component
{
    const float Moves = .15f, Waits = .25f, Unfolds = .5f;

    public required Text _unlockText { get; init; }
    public required Node _unlockEffect { get; init; }

    /// <summary>Inactive until something is announced.</summary>
    [Template(nameof(UnlockFeatureUI))]
    public static Node Build()
    {
        var ribbon = new UiRect("Ribbon", At.Full()) { new Plate(Ground.Glass) { Radius = 52, HitTarget = false } };
        ribbon.LocalScale = Vector3.Zero;
        var banner = new UnlockFeatureUI
        {
            _unlockText = new() { Style = Theme.Display, Color = Theme.Gold, Wraps = false, HitTarget = false }, _unlockEffect = ribbon,
        };
        return new UiRect("Unlocked", At.Top(0, -240, 1000, 104))
        {
            Active = false, Components = { new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Banners }, banner },
            Children = { ribbon, new UiRect("Words", At.Full()) { banner._unlockText } },
        };
    }

    public void ShowUnlockFeature(string featureName, float timerClean)
    {
        // Stops the last announcement's tweens: they would hide the new one.
        Tweens.Kill(_unlockText.Node);
        Tweens.Kill(_unlockEffect);
        Node.Active = true;
        _unlockText.Value = $"{featureName} Unlocked!";
        _unlockText.Node.Scale(1, Moves).Delay(Waits).Ease(Ease.OutBack).From(Vector3.Zero);
        _unlockEffect.Scale(1, Unfolds).Ease(Ease.OutBack);
        CancelInvoke(HideUnlockFeature);
        Invoke(HideUnlockFeature, timerClean);
    }

    public void HideUnlockFeature()
    {
        _unlockText.Node.Scale(0, Moves).Ease(Ease.InBack).OnComplete(() => Node.Active = false);
        _unlockEffect.Scale(0, Moves).Ease(Ease.InBack);
    }
}
