namespace Draskel.Client.Subjects;

/// <summary>The managers that start sessions, and tell them who the player is and what he does.</summary>
public static class Session
{
    public static Node[] Managers() => [new("Sessions") { new MultiplayerManager(), new CustomCallbacks(), new LocalInput() }];
}
