using Draskel.Engine;
using Draskel.Engine.Figures;

namespace Draskel.Client.Gallery.Samples;

/// People who stand about in samples, so that places look alive, and the camera that sees them.
static class Extras
{
    public static readonly Mesh Scout = Mesh.OfCharacter(new());
    public static readonly Mesh Ranger = Mesh.OfCharacter(new() { Gender = Gender.Woman, Outfit = "ranger", SkinTone = 3 });

    public static Node Person(Mesh mesh, float x, float z, float yaw, string? weapon = null, Pose? pose = null)
    {
        var person = new Node("Person") { LocalPosition = new(x, 0, z), LocalEuler = new(0, yaw, 0) };
        var held = weapon == null ? null : Mesh.Of(weapon);
        var skeleton = new Skeleton(person, mesh) { Held = held };
        skeleton.Stand(pose ?? (weapon == null ? Poses.Talk : Poses.Idle));
        if (held != null) skeleton[Part.Weapon].Add(new Node("Weapon") { new Renderer { Mesh = held } });
        person.Add(new Renderer { Mesh = mesh, Bones = skeleton.Bones });
        return person;
    }

    public static Node Person(string figure, float x, float z, float yaw, Pose? pose = null) =>
        Person(Mesh.OfFigure(figure), x, z, yaw, pose: pose);

    public static Node Camera(float x, float y, float z, float pitch, float yaw = 0, float view = 40) => new("Camera")
    {
        LocalPosition = new(x, y, z), LocalEuler = new(pitch, yaw, 0), Components = { new Camera { FieldOfView = view } },
    };
}

/// Does something as soon as everybody is there, or later.
sealed class Cue(Action act, float after = 0) : Component
{
    protected override void OnStarted()
    {
        if (after == 0) act();
        else Invoke(act, after);
    }
}
