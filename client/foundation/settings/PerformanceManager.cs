namespace Draskel.Client;

/// Whether players prefer a cool machine to a fine picture. Without a graphics card they do until they say otherwise.
public sealed class PerformanceManager : Manager<PerformanceManager>
{
    const string Preference = "PerformanceModeEnabled";

    public static Notice OnPerformanceModeChanged { get; } = new();

    /// Players have asked for it. Cheap drawing has small shadows, which only they do without.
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
