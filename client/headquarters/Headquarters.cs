namespace Draskel.Client.Subjects;

/// <summary>Builds the managers and screens of the headquarters, where the player is between raids.</summary>
public static class Headquarters
{
    public static Node[] Managers() => [new("People") { new NPCManager() }, new("Buildings") { new BuildingsManager() }];

    public static UiRect[] Screens() =>
        [RaidSelectionScreen.Build(), PlayScreen.Build(), SettingsScreen.Build(), ChooseNameScreen.Build(), BuildingPurchaseScreen.Build()];
}
