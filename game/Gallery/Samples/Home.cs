using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;

namespace Draskel.Client.Gallery.Samples;

/// The headquarters where a squad gathers, through the camera of the lobby.
static class Home
{
    [Scene("look/home")]
    static Node Build() => new()
    {
        new Node { new Landscape { Map = "lobby" } },
        new Node { LocalPosition = new(0, 4.5f, -9), LocalEuler = new(18, 0, 0), Components = { new Camera() } },
        Person(new(-.85f, 0, -.3f), 148, Mesh.OfCharacter(new Look()), "rifle"),
        Person(new(.85f, 0, -.6f), 210, Mesh.OfCharacter(new Look { Gender = Gender.Woman, Outfit = "ranger", SkinTone = 3 }), "smg"),
        Person(new(8.6f, 0, 4.9f), 200, Mesh.OfFigure("trader"), null),
    };

    static Node Person(Vector3 at, float yaw, Mesh mesh, string? weapon)
    {
        var person = new Node("Person") { LocalPosition = at, LocalEuler = new(0, yaw, 0) };
        var gun = weapon == null ? null : Mesh.Of(weapon);
        var skeleton = new Skeleton(person, mesh) { Held = gun };
        skeleton.Stand(weapon == null ? Poses.Talk : Poses.Idle);
        if (gun != null) skeleton[Part.Weapon].Add(new Node("Weapon") { new Renderer { Mesh = gun } });
        person.Add(new Renderer { Mesh = mesh, Bones = skeleton.Bones });
        return person;
    }
}
