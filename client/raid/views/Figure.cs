using Draskel.Engine.Figures;

namespace Draskel.Client;

/// The body of somebody in the raid: it walks as far as its node moves, and stands as it is told.
public sealed class Figure : Component
{
    const float PoseSpeed = 14, SlowestWalk = .25f, FlashSeconds = .08f;

    static readonly Material[] usual = [new()], flashing = [new() { Blend = Blend.Unlit }];

    readonly Renderer renderer = new();
    readonly Node hands = new("Weapon"), muzzle = new("Muzzle");
    readonly ParticleEffect flash = new() { Look = EffectLooks.MuzzleFlash };
    Skeleton skeleton = null!;
    Pose pose = Poses.Idle;
    Vector3 before;
    Vector2 velocity;
    float walked, flashLeft, size = 1;
    PoseClip? clip;
    float clipTime;

    /// How the figure holds itself, apart from its feet.
    public Pose Stance { get; set; } = Poses.Idle;
    public Gait Gait { get; set; } = Gait.Run;
    public bool OnFours { get; init; }

    /// Its feet stay where the stance puts them.
    public bool Lies { get; set; }

    /// Units a second, over the ground.
    public float Speed => velocity.Length();

    /// Where shots leave the weapon.
    public Node Muzzle => muzzle;

    public Figure Wear(Mesh body, float scale = 1)
    {
        foreach (var old in skeleton == null! ? [] : skeleton.Bones) old.Destroy();
        size = scale;
        skeleton = new Skeleton(Node, body) { Held = body };
        (renderer.Mesh, renderer.Bones, renderer.SharedMaterials) = (body, skeleton.Bones, usual);
        foreach (var bone in skeleton.Bones) bone.Layer = Node.Layer;
        if (renderer.Node == null!) Node.Add(renderer);
        skeleton[Part.Weapon].Add(hands);
        skeleton[Part.Weapon].Add(muzzle);
        Node.LocalScale = new(scale);
        return this;
    }

    /// None: empty hands.
    public void Hold(string? weapon)
    {
        var mesh = weapon == null ? null : Mesh.Of(weapon);
        skeleton.Held = mesh;
        if (hands.Get<Renderer>() is { } held) held.Mesh = mesh;
        else hands.Add(new Renderer { Mesh = mesh });
        muzzle.LocalPosition = new(0, .035f, mesh?.Bounds.Max.Z ?? .5f);
    }

    /// Moves through a clip once, whatever the stance is.
    public void Play(PoseClip movement) => (clip, clipTime) = (movement, 0);

    public void Fire() => flash.Play();

    /// The moment of a hit.
    public void Flash()
    {
        flashLeft = FlashSeconds;
        renderer.SharedMaterials = flashing;
    }

    protected override void OnCreated()
    {
        muzzle.Add(flash);
        before = Node.Position;
    }

    protected override void OnFrame()
    {
        if (skeleton == null! || Clock.Delta <= 0) return;
        Follow();
        if (flashLeft > 0 && (flashLeft -= Clock.Delta) <= 0) renderer.SharedMaterials = usual;

        pose = Pose.Blend(pose, Wanted(), 1 - MathF.Exp(-PoseSpeed * Clock.Delta));
        if (Lies || clip != null || Speed < SlowestWalk) skeleton.Stand(pose);
        else if (OnFours) skeleton.Stand(Gait.AfterOnFours(walked, pose));
        else skeleton.Stand(Gait.After(walked, pose, Vector2.Normalize(velocity)));
    }

    /// Left and ahead, as the figure sees it.
    void Follow()
    {
        var way = (Node.Position - before) / Clock.Delta;
        before = Node.Position;
        var seen = new Vector2(-Vector3.Dot(way, Node.Right), Vector3.Dot(way, Node.Forward));

        // Whoever was moved through a door didn't run there.
        velocity = seen.Length() > 40 ? Vector2.Zero : Vector2.Lerp(velocity, seen, 1 - MathF.Exp(-12 * Clock.Delta));
        walked += Speed * Clock.Delta / size;
    }

    Pose Wanted()
    {
        if (clip == null) return Stance;
        clipTime += Clock.Delta;
        if (clipTime < clip.Length) return clip.At(clipTime);
        clip = null;
        return Stance;
    }
}
