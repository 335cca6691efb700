namespace Draskel.Client;

/// <summary>The map's safe. It throws sparks while it is cut open, and then its doors fly open.</summary>
public sealed class SafeContainerView : ItemContainerView
{
    const float Closed = 90, Open = 20, Size = 1.5f;

    public required ParticleEffect _openingEffect { get; init; }
    public required ParticleEffect _openEffect { get; init; }

    /// <summary>The left door at the front of the safe, and the one at the back.</summary>
    public required Node[] _leftDoors { get; init; }
    public required Node[] _rightDoors { get; init; }
    public required CameraShake _impulseSource { get; init; }

    bool IsBeingCut => Q.IsRunning && Q.FP.TryGet(Entity, out Container safe) && safe.triggeredOpening && safe.openingTimer > 0;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear<EventContainerStartOpening>(static e => e.container, _ =>
        {
            _openingEffect.Play();
            OfferAgain();
        });
        Hear<EventContainerOpened>(static e => e.container, _ =>
        {
            _openEffect.Play();
            _impulseSource.GenerateNearby();
            _audioSource.PlayOnce(new("safe"));
        });
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (IsBeingCut) _openingEffect.Play();
    }

    protected override void OnContainerOpened()
    {
        base.OnContainerOpened();
        _openingEffect.Stop();
        foreach (var door in _leftDoors) door.LocalRotate(new(0, Open, 0), .15f).Ease(Ease.OutBack);
        foreach (var door in _rightDoors) door.LocalRotate(new(0, -Open, 0), .15f).Ease(Ease.OutBack);

        // Offers the safe to a local player who came while it was being cut open: it couldn't be offered then.
        OfferAgain();
    }

    [Template("box_safe")]
    static Node Build()
    {
        var root = new Node("Safe") { new EntityView(), Touchable(1.4f, 1.8f, 1.2f) };
        var body = root.Model("safe_body");
        body.Node.LocalScale = new(Size);
        Renderer[] left = [Door(body.Node, 0, 1), Door(body.Node, 180, 1)], right = [Door(body.Node, 0, -1), Door(body.Node, 180, -1)];
        root.Add(new SafeContainerView
        {
            _name = "Safe", _outline = Outlined(root, [body, .. left, .. right]), _audioSource = root.Speaker(),
            _loot = body.Node.Model("safe_loot").Node, _impulseSource = root.Add<CameraShake>(),
            _leftDoors = [.. left.Select(door => door.Node)], _rightDoors = [.. right.Select(door => door.Node)],
            _openingEffect = root.Looping(EffectLooks.Fuse, new(0, 1.55f, 0), 1.2f),
            _openEffect = root.Hang(new ParticleEffect { Look = EffectLooks.PickUp(RarityLook.Legendary) }, new(0, 1, 0), 2),
        });
        return root;
    }

    static Renderer Door(Node body, float facing, int side)
    {
        var wall = body.Pivot("Wall");
        wall.LocalEuler = new(0, facing, 0);
        var door = wall.Model("safe_door", new(side * .37f, .5f, .39f));
        door.Node.LocalEuler = new(0, -side * Closed, 0);
        return door;
    }
}
