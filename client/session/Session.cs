namespace Draskel.Client.Subjects;

/// What starts and feeds sessions: with these, the game goes home or into a raid by itself.
public static class Session
{
    public static Node[] Managers() => [new("Sessions") { new MultiplayerManager(), new CustomCallbacks(), new LocalInput() }];
}
