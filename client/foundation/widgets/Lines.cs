using System.Globalization;

namespace Draskel.Client;

/// A value of an item, and what upgrades add to it.
public sealed class StatPod : Component
{
    const string Number = "0.##";

    public required Text _statName { get; init; }
    public required Text _statValue { get; init; }

    public void SetStat(string statName, float statValue, string unit, float bonusValue = 0)
    {
        var value = statValue.ToString(Number, CultureInfo.InvariantCulture) + unit;
        if (bonusValue != 0) value += $"<color=#00F0F9> {(bonusValue > 0 ? '+' : '-')}{Math.Abs(bonusValue).ToString(Number, CultureInfo.InvariantCulture)}";
        SetStat(statName, value);
    }

    public void SetStat(string statName, string statValue) => (_statName.Value, _statValue.Value) = (statName, statValue);

    public void SetRectHeight(float height)
    {
        var rect = (UiRect)Node;
        rect.SizeDelta = rect.SizeDelta with { Y = height };
    }
}

/// What a raid brought in experience, and for what.
public sealed class XpDetails : Component
{
    public required Text _xpAmountText { get; init; }
    public required Text _xpDescriptionText { get; init; }

    public void SetDetails(int xpAmount, string xpDescription) => (_xpAmountText.Value, _xpDescriptionText.Value) = ($"{xpAmount}xp", xpDescription);
}

/// Announces what the headquarters can do now.
public sealed class UnlockFeatureUI : Component
{
    const float Moves = .15f, Waits = .25f, Unfolds = .5f;

    public required Text _unlockText { get; init; }
    public required Node _unlockEffect { get; init; }

    public void ShowUnlockFeature(string featureName, float timerClean)
    {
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
