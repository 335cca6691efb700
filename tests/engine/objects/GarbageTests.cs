using System.Numerics;

namespace Draskel.Engine.Tests;

public class GarbageTests : FrameTest
{
    /// <summary>A fight: characters move, shoot, hear of each shot and are tweened, while sparks are switched on and off.</summary>
    [Fact]
    public void A_frame_in_which_nothing_new_appears_leaves_no_garbage()
    {
        for (var i = 0; i < 150; i++) InScene(Fighter(i));
        Frame(100);

        Assert.Equal(0, Garbage.Of(() => Frame(100)));
    }

    private static Node Fighter(int number)
    {
        var hand = new Node("hand") { LocalPosition = Vector3.UnitX };
        var spark = new Node("spark") { Components = { new Spark() }, Active = false };
        return new Node($"fighter {number}") { Components = { new Walk(hand, spark) }, Children = { new Node("hip") { hand, spark } } };
    }

    private sealed class Walk(Node hand, Node spark) : Component
    {
        private static readonly Notice<Vector3> Shots = new();

        private int _heard;

        protected override void OnCreated() => Shots.Subscribe(this, _ => _heard++);

        protected override void OnStarted()
        {
            Node.Scale(1.1f, .3f).Loops(-1, LoopKind.BackAndForth);
            Run(Shoot());
            Invoke(Aim, .1f, every: .1f);
        }

        protected override void OnFrame() => Node.Position += Node.Forward * Clock.Delta;

        private void Aim() => Node.Euler += new Vector3(0, 10, 0);

        private IEnumerator<Wait> Shoot()
        {
            while (true)
            {
                spark.Active = !spark.Active;
                Shots.Raise(hand.Position);
                yield return Wait.Seconds(.05f);
            }
        }
    }

    private sealed class Spark : Component
    {
        protected override void OnLateFrame() => Node.LocalPosition = Vector3.Zero;
    }
}
