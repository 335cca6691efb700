using Draskel.Engine.Figures;

namespace Draskel.Client;

/// The body of somebody in the raid, what it wears and what it holds. It walks as its node moves; its animator does the rest.
public sealed class Figure : Component
{
    const float RunSpeed = 5, SlowestWalk = .25f, FastestWalk = 40, FlashSeconds = .08f;

    static readonly Material[] usual = [new()], flashing = [new() { Blend = Blend.Unlit }];

    readonly Renderer renderer = new();
    readonly Node hands = new("Weapon"), muzzle = new("Muzzle");
    readonly ParticleEffect flash = new() { Look = EffectLooks.MuzzleFlash };
    Vector3 before;
    float flashLeft;

    /// What it can do, and by which switches, stands in a file of this name.
    public string Motion { init => Animator.Controller = Controller.Of(value); }
    public Animator Animator { get; } = new() { Controller = Controller.Of("characterMotion") };

    /// Where shots leave the weapon.
    public Node Muzzle => muzzle;

    public Figure Wear(Mesh body, float scale = 1)
    {
        foreach (var old in Animator.Skeleton?.Bones ?? []) old.Destroy();
        var skeleton = Animator.Skeleton = new(Node, body) { Held = body };
        (renderer.Mesh, renderer.Bones, renderer.SharedMaterials) = (body, skeleton.Bones, usual);
        foreach (var bone in skeleton.Bones) bone.Layer = Node.Layer;
        if (renderer.Node == null!)
        {
            Node.Add(renderer);
            Node.Add(Animator);
        }
        skeleton[Part.Weapon].Add(hands);
        skeleton[Part.Weapon].Add(muzzle);
        Node.LocalScale = new(scale);
        return this;
    }

    /// None: empty hands.
    public void Hold(string? weapon)
    {
        var mesh = weapon == null ? null : Mesh.Of(weapon);
        Animator.Skeleton!.Held = mesh;
        if (hands.Get<Renderer>() is { } held) held.Mesh = mesh;
        else hands.Add(new Renderer { Mesh = mesh });
        muzzle.LocalPosition = new(0, .035f, mesh?.Bounds.Max.Z ?? .5f);
    }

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
        if (Clock.Delta <= 0) return;
        if (flashLeft > 0 && (flashLeft -= Clock.Delta) <= 0) renderer.SharedMaterials = usual;

        var way = (Node.Position - before) / Clock.Delta;
        before = Node.Position;

        // Whoever was moved through a door didn't run there.
        if (way.Length() > FastestWalk) return;
        var (ahead, right) = (Vector3.Dot(way, Node.Forward), Vector3.Dot(way, Node.Right));
        var speed = new Vector2(ahead, right).Length();
        Animator.Set("horizontalVelocityMagnitude", speed / RunSpeed);
        if (speed > SlowestWalk) Animator.Set("moveLookAngle", float.RadiansToDegrees(MathF.Atan2(right, ahead)));
    }
}
