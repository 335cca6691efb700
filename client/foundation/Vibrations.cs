/*
 * Gives each kind of feedback a method that passes one fixed preset to Haptics.Play, so callers
 * need not name a preset and a kind can be given another one here.
 */
namespace Draskel.Client;

/// <summary>Haptic feedback, on devices that have it.</summary>
public static class Vibrations
{
    public static void Selection() => Haptics.Play(HapticPreset.Selection);
    public static void Success() => Haptics.Play(HapticPreset.Success);
    public static void Warning() => Haptics.Play(HapticPreset.Warning);
    public static void Failure() => Haptics.Play(HapticPreset.Failure);
    public static void LightImpact() => Haptics.Play(HapticPreset.Light);
    public static void MediumImpact() => Haptics.Play(HapticPreset.Medium);
    public static void HeavyImpact() => Haptics.Play(HapticPreset.Heavy);
}
