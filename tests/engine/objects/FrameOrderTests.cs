namespace Draskel.Engine.Tests;

public class FrameOrderTests : FrameTest
{
    private static readonly string[] Steps = ["posted", "fixed", "frame", "routine", "call", "tween", "late", "burial", "end"];

    /// <summary>In every step one node comes, one is switched off and one is destroyed.</summary>
    [Fact]
    public void Every_hook_has_its_place_in_the_frame()
    {
        var stage = InScene(new Node("stage"));
        var (off, gone) = (Nodes("off"), Nodes("gone"));
        Frame();

        var director = new Witness(Story)
        {
            WhenFixedStep = () => Act("fixed"),
            WhenFrame = () => Act("frame"),
            WhenLateFrame = () => Act("late"),
        };
        stage.Add(director);
        director.Run(Steps());
        director.Invoke(() => Act("call"), 0);
        gone["posted"].Get<Witness>()!.WhenDestroyed = () => Act("burial");
        MainThread.Post(() => Act("posted"));
        Tweens.Call(0, () => Act("tween"));
        Told();
        Frame();

        // The other nodes' steps are left out: only how they come and go counts.
        var told = Told().Where(line => line.StartsWith("stage") || !line.EndsWith("frame") && !line.EndsWith("step"));
        Assert.Equal(
        [
            "new posted created", "new posted enabled", "off posted disabled",
            "stage started", "new posted started",
            "stage fixed step", "new fixed created", "new fixed enabled", "off fixed disabled",
            "new fixed started",
            "stage frame", "new frame created", "new frame enabled", "off frame disabled",
            "new routine created", "new routine enabled", "off routine disabled",
            "new call created", "new call enabled", "off call disabled",
            "new tween created", "new tween enabled", "off tween disabled",
            "new frame started", "new routine started", "new call started", "new tween started",
            "stage late frame", "new late created", "new late enabled", "off late disabled",
            "gone posted disabled", "gone posted destroyed", "new burial created", "new burial enabled", "off burial disabled",
            "gone fixed disabled", "gone fixed destroyed", "gone frame disabled", "gone frame destroyed",
            "gone routine disabled", "gone routine destroyed", "gone call disabled", "gone call destroyed",
            "gone tween disabled", "gone tween destroyed", "gone late disabled", "gone late destroyed",
            "gone burial disabled", "gone burial destroyed",
            "new end created", "new end enabled", "off end disabled",
            "new late started", "new burial started", "new end started",
        ], told);

        void Act(string step)
        {
            InScene(Seen($"new {step}"));
            off[step].Active = false;
            gone[step].Destroy();
        }

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Frame;
            Act("routine");
            yield return Wait.EndOfFrame;
            Act("end");
        }
    }

    private Dictionary<string, Node> Nodes(string kind) => Steps.ToDictionary(step => step, step => InScene(Seen($"{kind} {step}")));

    private Node Seen(string name) => new(name) { new Witness(Story) };
}
