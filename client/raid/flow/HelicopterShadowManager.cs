namespace Draskel.Client;

/// <summary>Shows how a raid begins: the squad drops out of a helicopter, which then flies off. Only its shadow is seen.</summary>
public sealed class HelicopterShadowManager : Manager<HelicopterShadowManager>, IPausesWithRaid
{
    private const float DropSeconds = 1, NextOne = .25f, FlightSeconds = 7.5f, FlightLength = 50;

    private Coroutine? _arrival;

    public required HelicopterShadowController HelicopterShadow { get; init; }

    private Node Shadow => HelicopterShadow.Node;

    public static Node Build()
    {
        var shadow = HelicopterShadowController.Build();
        return new("Arrival") { new HelicopterShadowManager { HelicopterShadow = shadow.Get<HelicopterShadowController>()! }, shadow };
    }

    public void SetHelicopterVisible(bool value) => Shadow.Active = value;
    public Tween MoveHelicopter(Vector3 from, Vector3 to, float duration) => HelicopterShadow.Fly(from, to, duration);

    protected override void OnCreated()
    {
        base.OnCreated();
        SimulationEvents.Subscribe<EventOnGameStart>(this, _ =>
        {
            Stop(_arrival);

            // The helicopter isn't shown to a player who comes back: he stands where he stood before, maybe in the middle of a fight.
            if (RaidEndManager.Instance is not { HasReturned: true }) _arrival = Run(Arrive());
        });

        // Hides the shadow when the session ends. The end of its flight wouldn't do that, since the flight is stopped with all other animations.
        MultiplayerManager.OnDisconnectedEvent.Subscribe(this, () =>
        {
            Stop(_arrival);
            SetHelicopterVisible(false);
        });
    }

    private IEnumerator<Wait> Arrive()
    {
        yield return Wait.EndOfFrame;
        while (Q.Me.IsNone) yield return Wait.Frame;
        var game = GameManager.Instance!;
        List<PlayerView> squad = [game.GetPlayerView(Q.Me)!, .. game.GetPlayerViewsTeam()];
        Tweens.Kill(Shadow);
        Shadow.Position = squad[0].Node.Position;
        Shadow.Euler = new(0, 45, 0);
        SetHelicopterVisible(true);
        for (var i = 0; i < squad.Count; i++)
            squad[i].CharacterView.Drop(HelicopterShadow.RolledOutRopeAltitude, DropSeconds + NextOne * i);

        yield return Wait.Seconds(DropSeconds);
        MoveHelicopter(Shadow.Position, Shadow.Position - FlightLength * Vector3.UnitX, FlightSeconds)
            .OnComplete(() => SetHelicopterVisible(false));
    }
}
