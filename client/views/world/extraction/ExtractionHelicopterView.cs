namespace Draskel.Client;

/// <summary>The helicopter that takes players home. The simulation knows nothing of it. It lands when its node is switched on.</summary>
public sealed class ExtractionHelicopterView : Component
{
    public enum FlightState { Landed = 0, Landing = 1, TakingOff = 2, Flying = 3 }

    /// <summary>How long the landing takes, and also the take-off.</summary>
    public const float FlightSeconds = 5;

    private const float HighUp = 15, OnTheGround = .5f, Hovering = 7.5f, WindDelay = 2, DoorClosed = .015f, DoorOpen = -1.25f;

    private ParticleEffect? _windEffectInstance;

    public FlightState State { get; private set; }

    /// <summary>Degrees a second.</summary>
    public float MainBladesRotationSpeed { get; init; } = 900;
    public float BackBladesRotationSpeed { get; init; } = 1400;
    public required Node MainBlades { get; init; }
    public required Node BackBlades { get; init; }

    /// <summary>Where boarding players climb to.</summary>
    public required Node ClimbingPoint { get; init; }
    public required Node Door { get; init; }
    public EffectLook WindEffectTemplate { get; init; } = EffectLooks.Downwash;
    public required Renderer[] Renderers { get; init; }
    public Material AllyMat { get; init; } = ViewPieces.Painted(new(34, 191, 168));
    public Material EnemyMat { get; init; } = ViewPieces.Painted(new(180, 67, 47));

    public static Node Build()
    {
        var root = new Node("Helicopter") { Active = false };
        var body = root.Pivot("Body", new(0, .09f - OnTheGround, 0));
        body.Model("helicopter_frame");
        body.Hang(new ParticleEffect { Look = EffectLooks.RotorBlur, Loop = true, PlayWhenEnabled = true }, Vehicles.Hub, 3);
        var door = body.Model("helicopter_doors");
        var seat = body.Pivot("Seat", new(-1.15f, .6f, .15f));
        seat.LocalEuler = new(0, -90, 0);
        root.Add(new AudioSource { Clip = new("helicopter.near"), Loop = true, PlayWhenCreated = true, SpatialBlend = 1 });
        root.Add(new SeeThroughHull());
        root.Add(new ExtractionHelicopterView
        {
            MainBlades = body.Model("helicopter_rotor", Vehicles.Hub).Node,
            BackBlades = body.Model("helicopter_tail_rotor", Vehicles.TailHub).Node,
            ClimbingPoint = seat, Door = door.Node, Renderers = [body.Model("helicopter_shell"), door],
        });
        return root;
    }

    public void SetVersion(bool isLocalTeam)
    {
        foreach (var renderer in Renderers) renderer.SharedMaterials = [isLocalTeam ? AllyMat : EnemyMat];
    }

    /// <summary>Ends the landing at once, for a player who comes when it is over.</summary>
    public void Land() => Tweens.Kill(Node, complete: true);

    /// <summary>Lets the helicopter fly away. <c>staysInSight</c>: false for a player who isn't on board. He plays on, so the helicopter must not hang in front
    /// of the camera.</summary>
    public void TakeOff(bool staysInSight = true)
    {
        if (!Node.Active) return;
        State = FlightState.TakingOff;
        Tweens.Kill(Node);
        CancelInvoke(StartWind);
        Invoke(() => _windEffectInstance?.StopWorldAndClean(), WindDelay);
        Node.Lift(Hovering, FlightSeconds).Ease(Ease.InSine).OnComplete(() =>
        {
            State = FlightState.Flying;
            if (!staysInSight) Node.Lift(HighUp, 3).Ease(Ease.Linear).OnComplete(() => Node.Active = false);
        });
    }

    protected override void OnEnabled()
    {
        State = FlightState.Landing;
        MoveDoor(DoorClosed);
        _windEffectInstance = Node.Parent!.Looping(WindEffectTemplate);
        _windEffectInstance.Node.Position = Node.Position.SetY(.12f);
        Invoke(StartWind, WindDelay);
        Node.Lift(OnTheGround, FlightSeconds).From(HighUp).Ease(Ease.OutSine).OnComplete(() =>
        {
            MoveDoor(DoorOpen);
            State = FlightState.Landed;
        });
    }

    protected override void OnDisabled() => Tweens.Kill(Node, complete: true);

    protected override void OnFrame()
    {
        Spin(MainBlades, Vector3.UnitY, MainBladesRotationSpeed);
        Spin(BackBlades, Vector3.UnitX, BackBladesRotationSpeed);
    }

    private static void Spin(Node blades, Vector3 axis, float speed) =>
        blades.LocalRotation = Quaternion.CreateFromAxisAngle(axis, float.DegreesToRadians(speed * Clock.Time % 360));

    private void StartWind() => _windEffectInstance?.Play();

    private void MoveDoor(float to)
    {
        Tweens.Kill(Door);
        Door.LocalMove(Door.LocalPosition.SetZ(to), 1).Ease(Ease.InOutSine);
    }
}
