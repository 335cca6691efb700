namespace Draskel.Engine;

public enum HapticPreset { Selection, Success, Warning, Failure, Light, Medium, Heavy, Rigid, Soft }

/// <summary>Vibration, as of a phone. Desktops have none, so <c>Play</c> does nothing. The player's setting is saved all the same.</summary>
public static class Haptics
{
    private const string Preference = "HapticsEnabled";

    public static bool On { get => Prefs.Get(Preference, 1) == 1; set => Prefs.Set(Preference, value ? 1 : 0); }

    public static void Play(HapticPreset preset) { }
}
