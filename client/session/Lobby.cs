namespace Draskel.Client;

/// Marks the scene of the headquarters.
public sealed class Lobby : Component
{
    protected override void OnCreated()
    {
        FTUEDialogueMissionManager.Instance?.CheckHQFTUE();
        FTUEDialogueMissionManager.Instance?.AnnounceMaps();
    }
}
