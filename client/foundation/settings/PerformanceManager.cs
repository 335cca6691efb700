namespace Draskel.Client;

/// <summary>The player's choice of cheaper drawing, which keeps his computer cool. Without a graphics card it is on by default.</summary>
public sealed class PerformanceManager : Manager<PerformanceManager>
{
    private const string Preference = "PerformanceModeEnabled";

    public static Notice OnPerformanceModeChanged { get; } = new();

    /// <summary>Whether the player has turned the performance mode on himself. Then the sun casts no shadows. If the mode is only on by default, the sun still
    /// does.</summary>
    public bool IsChosen => Prefs.Get(Preference, 0) == 1;

    public bool PerformanceModeEnabled
    {
        get => Prefs.Get(Preference, Device.HasGraphicsCard ? 0 : 1) == 1;
        set
        {
            Prefs.Set(Preference, value ? 1 : 0);
            Prefs.Save();
            OnPerformanceModeChanged.Raise();
        }
    }
}
