namespace Draskel.Client.Subjects;

/// Starts sessions and feeds them with input. With these managers, the game goes home or into a raid by itself.
public static class Session
{
    public static Node[] Managers() => [new("Sessions") { new MultiplayerManager(), new CustomCallbacks(), new LocalInput() }];
}
