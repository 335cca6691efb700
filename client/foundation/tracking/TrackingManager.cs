using Draskel.Publisher;

namespace Draskel.Client;

/// <summary>Sends events to the analytics service, and after each one the state of the player and his computer.</summary>
public sealed class TrackingManager : Manager<TrackingManager>
{
    private IAnalytics _analytics = null!;

    /// <summary>Raised with each event. Listeners add what they know of the player's state.</summary>
    public static Notice<Dictionary<string, object>> OnContext { get; } = new();

    public bool IsInitialized { get; private set; }

    private static string ProjectKey => Device.DebugBuild ? GameSettings.Instance.AnalyticsDebugKey : GameSettings.Instance.AnalyticsProdKey;

    public void TrackEvent(string name, Dictionary<string, object>? data = null)
    {
        _analytics.Track(name, data);
        var context = new Dictionary<string, object>
        {
            ["Battery_Level"] = Device.Battery, ["Battery_Status"] = Device.BatteryState,
            ["FPS_current"] = (int)MathF.Round(1 / Math.Max(Clock.Delta, .001f)),
        };
        OnContext.Raise(context);
        _analytics.Set(context);
        LogTolvanhex.Track.Log($"Sent {name}");
    }

    public void AddUserProperty(string name, double value)
    {
        _analytics.Add(name, value);
        LogTolvanhex.Track.LogFormat("Added {0} += {1}", name, value);
    }

    public void SetUserProperty(string name, double value) => Set(name, value);
    public void SetUserProperty(string name, bool value) => Set(name, value);
    public void SetUserProperty(string name, string value) => Set(name, value);

    protected override void OnCreated()
    {
        base.OnCreated();
        LogTolvanhex.Init.Log("Initializing TrackingManager");
        _analytics = Services.Analytics;
        _analytics.BeginSession(ProjectKey);
        IsInitialized = true;
    }

    protected override void OnFocus(bool gained)
    {
        if (gained) _analytics.BeginSession(ProjectKey);
        Tracking.TrackEvent(gained ? "Focus_Gained" : "Focus_Lost");
        if (!gained) _analytics.EndSession();
    }

    private void Set(string name, object value)
    {
        _analytics.Set(new Dictionary<string, object> { [name] = value });
        LogTolvanhex.Track.LogFormat("Set {0} = {1}", name, value);
    }
}
