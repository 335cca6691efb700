using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// What each kind of enemy does when it stands, attacks and has died.
static class Enemies
{
    static readonly (string Kind, string Motion)[] kinds =
        [("gunner", "characterMotion"), ("runner", "runnerMotion"), ("brute", "giantMotion"), ("juggernaut", "juggernautMotion"), ("dog", "dogMotion")];

    static readonly string[] switches = ["isDead", "isStriking", "isWindingUp", "isAiming", ""];

    [Scene("look/enemies")]
    static Node Build()
    {
        var root = new Node { new Node("Camera") { LocalPosition = new(0, 21, -9), LocalEuler = new(66, 0, 0), Components = { new Camera() } }, new Node { new Landscape() } };
        for (var row = 0; row < switches.Length; row++)
            for (var i = 0; i < kinds.Length; i++)
                root.Add(new Node($"{kinds[i].Kind} {switches[row]}")
                {
                    LocalPosition = new((i - 2) * 3.8f, 0, (row - 2) * 3.1f), LocalEuler = new(0, 150, 0),
                    Components = { Moved(kinds[i].Motion, switches[row]), new Body(kinds[i].Kind) },
                });
        return root;
    }

    static Animator Moved(string motion, string on)
    {
        var animator = new Animator { Controller = Controller.Of(motion) };
        if (on != "") animator.Set(on, true);
        return animator;
    }

    sealed class Body(string kind) : Component
    {
        protected override void OnCreated()
        {
            var mesh = Mesh.OfFigure(kind);
            var bones = (Node.Get<Animator>()!.Skeleton = new(Node, mesh) { Held = mesh }).Bones;
            Node.Add(new Renderer { Mesh = mesh, Bones = bones });
        }
    }
}
