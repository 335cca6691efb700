using System.Numerics;
using System.Text.Json.Nodes;
using Draskel.Online;
using Draskel.Publisher;

namespace Draskel.Client.Tests;

/// <summary>Runs the client frame by frame, without a window. Saves and settings go to a temporary folder. There is one client, so these tests run one after the other.</summary>
[Collection("client")]
public abstract class ClientTest : IDisposable
{
    private readonly List<string> _faults = [];

    protected ClientTest()
    {
        Engine.Engine.Reset();
        Engine.ClientRandom.Seed(1);
        FrameWriteGuard.IsOn = true;
        Files.Folder = Directory.CreateTempSubdirectory("draskel-test-").FullName;

        // Skips the lessons. Their own tests set this to 0.
        Prefs.Set("avoid_ftue", 1);
        Prefs.Save();
        SocialManager.Connect = Backend.Connect;
        SocialManager.LeaveServer = null;
        SocialManager.HasConnectedOnce = false;
        Log.Written.Subscribe(this, line =>
        {
            // Skips errors of the connection to friends and squads: a refusal by the server or a broken connection is no fault of the client.
            if (line.Type >= LogType.Error && !line.Text.Contains(">Social</color>")) _faults.Add(line.Text);
        });
    }

    protected WindowInput Input { get; } = new();

    /// <summary>A simulated backend for friends, squads and matchmaking.</summary>
    protected FakeBackend Backend { get; } = new(MainThread.Post);

    /// <summary>All texts on the screen.</summary>
    protected static IEnumerable<string> Words() => Scenes.FindAll<Engine.Text>().Select(static text => text.Value);

    /// <summary>What analytics has written so far of this <c>kind</c>, oldest first.</summary>
    protected static JsonNode[] Analytics(string kind)
    {
        Services.Analytics.Flush();
        var lines = Files.Read("analytics.jsonl")!.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        return [.. lines.Select(line => JsonNode.Parse(line)!).Where(line => (string?)line["kind"] == kind)];
    }

    protected static JsonNode[] Events(string name) => Array.FindAll(Analytics("event"), line => (string?)line["name"] == name);

    /// <summary>Errors logged since the last call. A test that expects some must read them: any that are left at its end fail it.</summary>
    protected string[] Faults()
    {
        string[] all = [.. _faults];
        _faults.Clear();
        return all;
    }

    protected void Frame(int count = 1, float seconds = 1f / 64)
    {
        for (var i = 0; i < count; i++)
        {
            Scenes.AwaitLoading();
            Engine.Engine.Frame(Input, seconds);
        }

        // Tasks that a test itself starts continue in frames, too. On another thread they would change the screen while it is drawn.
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

    /// <summary>Runs frames until <c>task</c> has ended.</summary>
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

        // `Flush` and `HasSave` wait until other threads have written their files. Only then can the folder be deleted.
        Services.Analytics.Flush();
        _ = SaveManager.HasSave;
        Directory.Delete(Files.Folder, recursive: true);
        Assert.True(_faults.Count == 0, string.Join("\n", _faults));
    }
}
