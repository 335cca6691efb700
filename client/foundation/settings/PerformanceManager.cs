namespace Draskel.Client;

/// Whether players prefer a cool machine to a fine picture.
public sealed class PerformanceManager : Manager<PerformanceManager>
{
    const string Preference = "PerformanceModeEnabled";

    public static Notice OnPerformanceModeChanged { get; } = new();

    public bool PerformanceModeEnabled
    {
        get => Prefs.Get(Preference, 1) == 1;
        set
        {
            Prefs.Set(Preference, value ? 1 : 0);
            Prefs.Save();
            OnPerformanceModeChanged.Raise();
        }
    }
}
