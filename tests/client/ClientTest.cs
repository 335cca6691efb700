using System.Numerics;
using System.Text.Json.Nodes;
using Draskel.Online;
using Draskel.Publisher;

namespace Draskel.Client.Tests;

/// Steps the client's frames without a window, with a folder of its own for what players keep.
/// There is one client, so these tests run one after the other.
[Collection("client")]
public abstract class ClientTest : IDisposable
{
    readonly List<string> faults = [];

    protected ClientTest()
    {
        Engine.Engine.Reset();
        Engine.ClientRandom.Seed(1);
        FrameWriteGuard.IsOn = true;
        Files.Folder = Directory.CreateTempSubdirectory("draskel-test-").FullName;

        // Whoever tests the lessons takes this back.
        Prefs.Set("avoid_ftue", 1);
        Prefs.Save();
        (SocialManager.Connect, SocialManager.LeaveServer, SocialManager.HasConnectedOnce) = (Backend.Connect, null, false);
        Log.Written.Subscribe(this, line =>
        {
            // What the server refuses, or a broken line, is no fault of the client: tests of those look at what the player is told.
            if (line.Type >= LogType.Error && !line.Text.Contains(">Social</color>")) faults.Add(line.Text);
        });
    }

    protected WindowInput Input { get; } = new();

    /// Where the player meets others.
    protected FakeBackend Backend { get; } = new(MainThread.Post);

    /// All that stands on the screen.
    protected static IEnumerable<string> Words() => Scenes.FindAll<Engine.Text>().Select(static text => text.Value);

    /// All that was told so far, oldest first.
    protected static JsonNode[] Analytics(string kind)
    {
        Services.Analytics.Flush();
        var lines = Files.Read("analytics.jsonl")!.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        return [.. lines.Select(line => JsonNode.Parse(line)!).Where(line => (string?)line["kind"] == kind)];
    }

    protected static JsonNode[] Events(string name) => Array.FindAll(Analytics("event"), line => (string?)line["name"] == name);

    /// Errors that were logged. Who expects some reads them; all other tests fail on them.
    protected string[] Faults()
    {
        string[] all = [.. faults];
        faults.Clear();
        return all;
    }

    protected void Frame(int count = 1, float seconds = 1f / 64)
    {
        for (var i = 0; i < count; i++)
        {
            Scenes.AwaitLoading();
            Engine.Engine.Frame(Input, seconds);
        }

        // What a test itself begins goes on in frames, too: another thread would change the screen while one is drawn.
        SynchronizationContext.SetSynchronizationContext(MainThread.Context);
    }

    protected void Press(Key key, int framesAfter)
    {
        Input.Keys.Add(key);
        Frame();
        Input.Keys.Remove(key);
        Frame(framesAfter);
    }

    protected void Press(Vector2 pixel, int framesAfter)
    {
        (Input.Mouse, Input.LeftButton) = (pixel, true);
        Frame();
        Input.LeftButton = false;
        Frame(framesAfter);
    }

    /// Lets frames pass until it has ended.
    protected void Await(Task task)
    {
        for (var i = 0; i < 4000 && !task.IsCompleted; i++) Frame();
        Assert.True(task.IsCompleted, "It never ended.");
        task.GetAwaiter().GetResult();
    }

    protected T Await<T>(Task<T> task)
    {
        Await((Task)task);
        return task.Result;
    }

    protected T InScene<T>(T component, params Node[] children) where T : Component
    {
        var node = new UiRect(typeof(T).Name) { component };
        foreach (var child in children) node.Add(child);
        Scenes.Add(node);
        return component;
    }

    public virtual void Dispose()
    {
        GC.SuppressFinalize(this);
        SessionRunner.ShutdownAll();
        Engine.Engine.Reset();

        // Both write on other threads.
        Services.Analytics.Flush();
        _ = SaveManager.HasSave;
        Directory.Delete(Files.Folder, recursive: true);
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }
}
