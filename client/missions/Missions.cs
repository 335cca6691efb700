namespace Draskel.Client.Subjects;

/// What the player is asked to do, and how he learns it.
public static class Missions
{
    public static Node[] Managers() => [new("Missions") { new MissionManager() }];
    public static UiRect[] Screens() => [HelperFTUR_Screen.Build()];
}
