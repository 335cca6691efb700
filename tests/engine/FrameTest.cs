namespace Draskel.Engine.Tests;

/// <summary>Steps frames without a window. There is one engine, so these tests run one after the other.</summary>
[Collection("frames")]
public abstract class FrameTest : IDisposable
{
    private readonly List<string> _faults = [];

    protected FrameTest()
    {
        Engine.Reset();
        ClientRandom.Seed(1);
        FrameWriteGuard.IsOn = true;
        Log.Written.Subscribe(this, Note);
    }

    protected WindowInput Input { get; } = new();

    /// <summary>What has happened in the test so far, in order. <c>Told</c> returns it and begins anew.</summary>
    protected List<string> Story { get; } = [];

    /// <summary>Errors that were logged. A test that expects some reads them with Faults; all others fail on them.</summary>
    protected string[] Faults()
    {
        string[] all = [.. _faults];
        _faults.Clear();
        return all;
    }

    protected void Frame(int count = 1, float seconds = 1f / 64)
    {
        for (var i = 0; i < count; i++) Engine.Frame(Input, seconds);
    }

    protected static Node InScene(Node node)
    {
        Scenes.Add(node);
        return node;
    }

    protected string[] Told()
    {
        string[] all = [.. Story];
        Story.Clear();
        return all;
    }

    public virtual void Dispose()
    {
        GC.SuppressFinalize(this);
        Engine.Reset();
        Log.Written.Unsubscribe(Note);
        Assert.Empty(_faults);
    }

    private void Note(LogLine line)
    {
        if (line.Type >= LogType.Error) _faults.Add(line.Text);
    }
}

/// <summary>Writes its hooks into the test's story as they run.</summary>
internal sealed class Witness(List<string> story) : Component
{
    public Action? WhenCreated, WhenStarted, WhenFrame, WhenLateFrame, WhenFixedStep, WhenDestroyed;

    protected override void OnCreated() => Say("created", WhenCreated);
    protected override void OnEnabled() => Say("enabled");
    protected override void OnStarted() => Say("started", WhenStarted);
    protected override void OnFixedStep() => Say("fixed step", WhenFixedStep);
    protected override void OnFrame() => Say("frame", WhenFrame);
    protected override void OnLateFrame() => Say("late frame", WhenLateFrame);
    protected override void OnDisabled() => Say("disabled");
    protected override void OnDestroyed() => Say("destroyed", WhenDestroyed);
    protected override void OnFocus(bool gained) => Say(gained ? "focus" : "no focus");
    protected override void OnChildrenChanged() => Say("children");

    private void Say(string what, Action? then = null)
    {
        story.Add($"{Node.Name} {what}");
        then?.Invoke();
    }
}
