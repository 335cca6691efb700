/*
 * Adds a timed opening to the searchable box: sparks while the safe is being cut, then a burst and
 * four doors that fly open. The base still handles the loot, the outline and the offers, so each
 * override calls it first. The lasting changes are in OnContainerOpened, which also runs for a
 * safe found open, while the burst, shake and sound hang on the live event alone.
 */
namespace Draskel.Client;

/// <summary>The map's safe. It throws sparks while it is cut open, and then its doors fly open.</summary>
public sealed class SafeContainerView : ItemContainerView
{
    /// <summary>
    /// Closed and Open are angles in degrees around the vertical axis, which are mirrored for the
    /// right doors.
    /// </summary>
    private const float Closed = 90, Open = 20, Size = 1.5f;

    public required ParticleEffect OpeningEffect { get; init; }
    public required ParticleEffect OpenEffect { get; init; }

    /// <summary>The left door at the front of the safe, and the one at the back.</summary>
    public required Node[] LeftDoors { get; init; }
    public required Node[] RightDoors { get; init; }
    public required CameraShake ImpulseSource { get; init; }

    private bool IsBeingCut => Q.IsRunning && Q.FP.TryGet(Entity, out Container safe) && safe.TriggeredOpening && safe.OpeningTimer > 0;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear<EventContainerStartOpening>(static e => e.Container, _ =>
        {
            OpeningEffect.Play();
            OfferAgain();
        });
        // The base listens to the same event and calls OnContainerOpened from there. Moving these
        // effects into that method would replay them for a player who joins after the opening.
        Hear<EventContainerOpened>(static e => e.Container, _ =>
        {
            OpenEffect.Play();
            ImpulseSource.GenerateNearby();
            AudioSource.PlayOnce(new("safe"));
        });
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        // A player who joins during the cutting has missed the start event, so the sparks are
        // started from the frame.
        if (IsBeingCut) OpeningEffect.Play();
    }

    protected override void OnContainerOpened()
    {
        base.OnContainerOpened();
        OpeningEffect.Stop();
        // The left doors turn from -90 to 20 degrees and the right ones from 90 to -20, so each
        // swings through 110.
        foreach (var door in LeftDoors) door.LocalRotate(new(0, Open, 0), .15f).Ease(Ease.OutBack);
        foreach (var door in RightDoors) door.LocalRotate(new(0, -Open, 0), .15f).Ease(Ease.OutBack);

        // Offers the safe to a local player who came while it was being cut open: it couldn't be offered then.
        OfferAgain();
    }

    [Template("box_safe")]
    private static Node Build()
    {
        var root = new Node("Safe") { new EntityView(), Touchable(1.4f, 1.8f, 1.2f) };
        var body = root.Model("safe_body");
        body.Node.LocalScale = new(Size);
        Renderer[] left = [Door(body.Node, 0, 1), Door(body.Node, 180, 1)], right = [Door(body.Node, 0, -1), Door(body.Node, 180, -1)];
        root.Add(new SafeContainerView
        {
            UsualName = "Safe", Outline = Outlined(root, [body, .. left, .. right]), AudioSource = root.Speaker(),
            Loot = body.Node.Model("safe_loot").Node, ImpulseSource = root.Add<CameraShake>(),
            LeftDoors = [.. left.Select(door => door.Node)], RightDoors = [.. right.Select(door => door.Node)],
            OpeningEffect = root.Looping(EffectLooks.Fuse, new(0, 1.55f, 0), 1.2f),
            OpenEffect = root.Hang(new ParticleEffect { Look = EffectLooks.PickUp(RarityLook.Legendary) }, new(0, 1, 0), 2),
        });
        return root;
    }

    private static Renderer Door(Node body, float facing, int side)
    {
        // Each door hangs on a pivot that is turned by 0 or 180 degrees. Its angles are relative
        // to that wall, so the same numbers open the front and the back.
        var wall = body.Pivot("Wall");
        wall.LocalEuler = new(0, facing, 0);
        var door = wall.Model("safe_door", new(side * .37f, .5f, .39f));
        door.Node.LocalEuler = new(0, -side * Closed, 0);
        return door;
    }
}
