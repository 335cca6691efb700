namespace Draskel.Client.Subjects;

/// <summary>One raid from its start to the player's end of it, and how everything sounds.</summary>
public static class Raid
{
    public static Node[] Managers() =>
    [
        new("Audio") { new AudioManager() },
        new("Raid") { new RaidManager() },
        new("Perks") { new PerksManager() },
        new("Raid end") { new RaidEndManager(), new EndPages() }, new("Statistics") { new PlayerStatisticsManager() },
        HelicopterShadowManager.Build(),
    ];

    public static UiRect[] Screens() => [ExploreSuccessPopup.Build(), HUDGameOver.Build()];
}
