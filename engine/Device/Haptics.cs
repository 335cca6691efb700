namespace Draskel.Engine;

public enum HapticPreset { Selection, Success, Warning, Failure, Light, Medium, Heavy, Rigid, Soft }

/// <summary>A desktop has nothing that shakes, so this is silent; the switch is a preference all the same.</summary>
public static class Haptics
{
    const string Preference = "HapticsEnabled";

    public static bool On { get => Prefs.Get(Preference, 1) == 1; set => Prefs.Set(Preference, value ? 1 : 0); }

    public static void Play(HapticPreset preset) { }
}
