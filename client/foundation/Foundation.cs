namespace Draskel.Client.Subjects;

/// <summary>Managers and screens that all of the client uses.</summary>
public static class Foundation
{
    public static Node[] Managers() =>
    [
        new("Save") { new SaveManager() },
        new("Timers") { new TimerManager() },
        new("Performance") { new PerformanceManager() },
        new("Resolution") { new ScreenResolution() },
    ];

    public static UiRect[] Screens() => [DialogScreen.Build()];
}
