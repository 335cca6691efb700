namespace Draskel.Client.Subjects;

/// The place between raids.
public static class Headquarters
{
    public static Node[] Managers() => [];

    public static UiRect[] Screens() =>
        [RaidSelectionScreen.Build(), PlayScreen.Build(), SettingsScreen.Build(), ChooseNameScreen.Build()];
}
