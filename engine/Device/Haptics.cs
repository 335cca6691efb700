namespace Draskel.Engine;

public enum HapticPreset { Selection, Success, Warning, Failure, Light, Medium, Heavy, Rigid, Soft }

/// A desktop has nothing that shakes, so this is silent; the switch is a preference all the same.
public static class Haptics
{
    public static bool On { get; set; } = true;

    public static void Play(HapticPreset preset) { }
}
