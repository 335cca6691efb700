namespace Draskel.Client.Subjects;

/// Managers that help testers to find faults.
public static class Testers
{
    public static Node[] Managers() => [new("Reports") { new Troubleshooter() }, new("Overlay") { new DebugOverlay() }];
}
