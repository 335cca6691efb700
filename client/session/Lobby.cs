namespace Draskel.Client;

/// <summary>Marks the scene of the headquarters.</summary>
public sealed class Lobby : Component
{
    protected override void OnCreated()
    {
        FTUEDialogueMissionManager.Instance?.CheckHQFTUE();
        FTUEDialogueMissionManager.Instance?.AnnounceMaps();
    }
}
