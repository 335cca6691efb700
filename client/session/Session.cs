namespace Draskel.Client.Subjects;

/// <summary>Starts sessions and feeds them with input. With these managers, the game goes home or into a raid by itself.</summary>
public static class Session
{
    public static Node[] Managers() => [new("Sessions") { new MultiplayerManager(), new CustomCallbacks(), new LocalInput() }];
}
