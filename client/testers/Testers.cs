namespace Draskel.Client.Subjects;

/// <summary>Managers that help testers to find faults.</summary>
public static class Testers
{
    public static Node[] Managers() => [new("Reports") { new Troubleshooter() }, new("Overlay") { new DebugOverlay() }];
}
