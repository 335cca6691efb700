namespace Draskel.Client;

/// Everything that a raid needs besides its map.
static class RaidScene
{
    [Scene("raid")]
    static Node Build()
    {
        Joystick move = new() { DeadZone = .1f }, aim = new();
        return new Node
        {
            new Node("Managers")
            {
                new GameManager { DDOL = true }, new MultiplayerManager(), new RaidManager(), new PlayerDataSender(), new LocalInput(),
                new PlayerControlsManager { MovementJoystick = move, AimJoystick = aim }, new MouseAim(), new Surroundings(), new RaidStart(),
            },
            new Node("Effects") { new RaidEffects() },
            CameraManager.Build(),
            new UiRect("Sticks", At.Full())
            {
                new Canvas { SortingOrder = -1 },
                new UiRect("Move", At.BottomLeft(256, 256, 300, 300)) { move },
                new UiRect("Aim", At.BottomRight(-256, 256, 300, 300)) { aim },
            },
            RaidHud.Build(),
            RaidEnd.Build(),
        };
    }
}

/// Until there are headquarters, the game begins with a raid.
sealed class RaidStart : Component
{
    protected override void OnStarted()
    {
        foreach (var manager in Scenes.FindAll<Manager>()) Scenes.KeepAlive(manager.Node);
        MultiplayerManager.Instance!.ConnectToSessionGame("solo", 1);
    }
}
