namespace Draskel.Client;

/// <summary>The helicopter that takes players home. The simulation knows nothing of it. It lands when its node is switched on.</summary>
public sealed class ExtractionHelicopterView : Component
{
    public enum State { Landed = 0, Landing = 1, TakingOff = 2, Flying = 3 }

    /// <summary>How long the landing takes, and also the take-off.</summary>
    public const float FlightSeconds = 5;

    const float HighUp = 15, OnTheGround = .5f, Hovering = 7.5f, WindDelay = 2, DoorClosed = .015f, DoorOpen = -1.25f;

    ParticleEffect? _windEffectInstance;

    public State _state { get; private set; }

    /// <summary>Degrees a second.</summary>
    public float _mainBladesRotationSpeed { get; init; } = 900;
    public float _backBladesRotationSpeed { get; init; } = 1400;
    public required Node _mainBlades { get; init; }
    public required Node _backBlades { get; init; }

    /// <summary>Where boarding players climb to.</summary>
    public required Node climbingPoint { get; init; }
    public required Node _door { get; init; }
    public EffectLook _windEffectTemplate { get; init; } = EffectLooks.Downwash;
    public required Renderer[] _renderers { get; init; }
    public Material _allyMat { get; init; } = ViewPieces.Painted(new(34, 191, 168));
    public Material _enemyMat { get; init; } = ViewPieces.Painted(new(180, 67, 47));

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
            _mainBlades = body.Model("helicopter_rotor", Vehicles.Hub).Node,
            _backBlades = body.Model("helicopter_tail_rotor", Vehicles.TailHub).Node,
            climbingPoint = seat, _door = door.Node, _renderers = [body.Model("helicopter_shell"), door],
        });
        return root;
    }

    public void SetVersion(bool isLocalTeam)
    {
        foreach (var renderer in _renderers) renderer.SharedMaterials = [isLocalTeam ? _allyMat : _enemyMat];
    }

    /// <summary>Ends the landing at once, for a player who comes when it is over.</summary>
    public void Land() => Tweens.Kill(Node, complete: true);

    /// <summary>Lets the helicopter fly away. <c>staysInSight</c>: false for a player who isn't on board. He plays on, so the helicopter must not hang in front
    /// of the camera.</summary>
    public void TakeOff(bool staysInSight = true)
    {
        if (!Node.Active) return;
        _state = State.TakingOff;
        Tweens.Kill(Node);
        CancelInvoke(StartWind);
        Invoke(() => _windEffectInstance?.StopWorldAndClean(), WindDelay);
        Node.Lift(Hovering, FlightSeconds).Ease(Ease.InSine).OnComplete(() =>
        {
            _state = State.Flying;
            if (!staysInSight) Node.Lift(HighUp, 3).Ease(Ease.Linear).OnComplete(() => Node.Active = false);
        });
    }

    protected override void OnEnabled()
    {
        _state = State.Landing;
        MoveDoor(DoorClosed);
        _windEffectInstance = Node.Parent!.Looping(_windEffectTemplate);
        _windEffectInstance.Node.Position = Node.Position.SetY(.12f);
        Invoke(StartWind, WindDelay);
        Node.Lift(OnTheGround, FlightSeconds).From(HighUp).Ease(Ease.OutSine).OnComplete(() =>
        {
            MoveDoor(DoorOpen);
            _state = State.Landed;
        });
    }

    protected override void OnDisabled() => Tweens.Kill(Node, complete: true);

    protected override void OnFrame()
    {
        Spin(_mainBlades, Vector3.UnitY, _mainBladesRotationSpeed);
        Spin(_backBlades, Vector3.UnitX, _backBladesRotationSpeed);
    }

    static void Spin(Node blades, Vector3 axis, float speed) =>
        blades.LocalRotation = Quaternion.CreateFromAxisAngle(axis, float.DegreesToRadians(speed * Clock.Time % 360));

    void StartWind() => _windEffectInstance?.Play();

    void MoveDoor(float to)
    {
        Tweens.Kill(_door);
        _door.LocalMove(_door.LocalPosition.SetZ(to), 1).Ease(Ease.InOutSine);
    }
}
