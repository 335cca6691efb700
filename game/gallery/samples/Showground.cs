using Draskel.Client.Playing;
using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Starts the real game with a new save, enters a raid, removes everything from it, and plays a script there.</summary>
internal sealed class Showground(Func<TestRaidSetup, IEnumerable<Wait>> script, string mode) : Component
{
    // How many seconds pass until the player has landed and the camera is over him.
    private const float Arriving = 4;

    /// <summary>Raised when the script has something to show, with a name for the picture.</summary>
    public static Notice<string> Moment { get; } = new();

    public bool IsOver { get; private set; }

    /// <summary>A scene that plays <c>script</c> in a raid. <c>mode</c>: the raid's mode, which should have no bots unless the script uses them.</summary>
    public static Node Of(Func<TestRaidSetup, IEnumerable<Wait>> script, string mode = TestRaidSetup.Mode) =>
        new() { new Node("Showground") { new Showground(script, mode) } };

    /// <summary>Raises <c>Moment</c>, and lets a frame pass.</summary>
    public static Wait Show(string name)
    {
        Moment.Raise(name);
        return Wait.Frame;
    }

    protected override void OnStarted()
    {
        Scenes.KeepAlive(Node);
        SelfPlaySetup.Begin("showground");
        Scenes.Load(GameScenes.Start);
        Run(Play());
    }

    private IEnumerator<Wait> Play()
    {
        yield return Wait.Until(static () => Q.IsRunning && Q.FP.Exists(Q.Me));
        Engine.ClientRandom.Seed(1);
        Robot.Choose(mode);
        SocialManager.Instance!.Matchmaking.SetReadyStatus(true);
        yield return Wait.Until(static () => Q.IsPlaying && Q.FP.Exists(Q.Me));
        yield return Wait.Seconds(Arriving);
        var stage = new TestRaidSetup();
        yield return Wait.Seconds(1.5f);
        foreach (var step in script(stage)) yield return step;
        IsOver = true;
    }
}
