namespace Draskel.Client.Subjects;

/// <summary>Builds the managers and screens that accompany a raid from its start until it is over for the player, and the manager of all sounds.</summary>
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
