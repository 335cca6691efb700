namespace Draskel.Client.Subjects;

/// For those who look for faults.
public static class Testers
{
    public static Node[] Managers() => [new("Reports") { new Troubleshooter() }, new("Overlay") { new DebugOverlay() }];
}
