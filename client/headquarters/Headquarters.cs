namespace Draskel.Client.Subjects;

/// <summary>The place between raids.</summary>
public static class Headquarters
{
    public static Node[] Managers() => [new("People") { new NPCManager() }, new("Buildings") { new BuildingsManager() }];

    public static UiRect[] Screens() =>
        [RaidSelectionScreen.Build(), PlayScreen.Build(), SettingsScreen.Build(), ChooseNameScreen.Build(), BuildingPurchaseScreen.Build()];
}
