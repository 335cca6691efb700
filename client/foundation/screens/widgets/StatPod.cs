/*
 * Builds and fills a row with a name on the left and a value on the right. Build creates the row's
 * node and puts the pod on it, together with the two texts that the setters write to. The SetStat
 * that takes numbers only formats them, and leaves the writing to the overload that takes text.
 */
using System.Globalization;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A value of an item, and what upgrades add to it.</summary>
public sealed class StatPod : Component
{
    public required Text StatName { get; init; }
    public required Text StatValue { get; init; }

    [Template(nameof(StatPod))]
    public static Node Build()
    {
        var pod = new StatPod
        {
            StatName = new() { Style = Theme.Body, Color = Theme.Muted, Align = Corner.Left },
            StatValue = new() { Align = Corner.Right, Wraps = false },
        };
        return new UiRect("Stat", At.Size(480, 48))
        {
            new Plate(PlateStyle.Field), pod, new UiRect(At.Full(16, 0, 16, 0)) { pod.StatName, pod.StatValue },
        };
    }

    public void SetStat(string statName, float statValue, string unit, float bonusValue = 0)
    {
        // With 12.5, the unit "%" and a bonus of 3, the row reads "12.5% +3". The unit follows
        // only the base value, and a bonus of 0 adds nothing.
        var bonus = bonusValue == 0 ? "" : $"<color=#00F0F9>{(bonusValue > 0 ? " +" : "-")}{Written(Math.Abs(bonusValue))}";
        SetStat(statName, Written(statValue) + unit + bonus);
    }

    public void SetStat(string statName, string statValue)
    {
        StatName.Value = statName;
        StatValue.Value = statValue;
    }

    public void SetRectHeight(float height)
    {
        // The cast holds because Build adds the pod to a UiRect.
        var rect = (UiRect)Node;
        rect.SizeDelta = rect.SizeDelta with { Y = height };
    }

    private static string Written(float value) => value.ToString("0.##", CultureInfo.InvariantCulture);
}
