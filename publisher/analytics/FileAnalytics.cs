using System.Text.Json;

namespace Draskel.Publisher;

/// <summary>Writes events as lines into a file on this machine, in their order and never on the thread that draws.</summary>
public sealed class FileAnalytics : IAnalytics
{
    private const string FileName = "analytics.jsonl", DevicePreference = "device_id";
    private const int LargestFile = 4 << 20;

    private readonly Lock _gate = new();
    private Task _writing = Task.CompletedTask;

    public string DeviceId { get; }

    public FileAnalytics()
    {
        DeviceId = Prefs.Get(DevicePreference, "");
        if (DeviceId.Length > 0) return;
        Prefs.Set(DevicePreference, DeviceId = Guid.NewGuid().ToString());
    }

    public void BeginSession(string projectKey) => Write("session_start", projectKey, null);

    public void EndSession()
    {
        Write("session_end", "", null);
        Flush();
    }

    public void Track(string name, IReadOnlyDictionary<string, object>? properties = null) => Write("event", name, properties);
    public void Add(string property, double value) => Write("add", property, new Dictionary<string, object> { ["value"] = value });
    public void Set(IReadOnlyDictionary<string, object> properties) => Write("set", "", properties);

    public void Flush()
    {
        Task last;
        lock (_gate) last = _writing;
        last.Wait();
    }

    private void Write(string kind, string name, IReadOnlyDictionary<string, object>? properties)
    {
        if (!ConsentDialog.IsGiven) return;
        var line = JsonSerializer.Serialize(new { at = DateTimeOffset.Now, kind, name, properties }) + "\n";
        lock (_gate) _writing = _writing.ContinueWith(_ => Append(line), TaskScheduler.Default);
    }

    private static void Append(string line)
    {
        try
        {
            if (new FileInfo(Path.Combine(Files.Folder, FileName)) is { Exists: true, Length: > LargestFile })
                Files.Move(FileName, $"old.{FileName}");
            Files.Append(FileName, line);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The error is only logged, since it doesn't concern players.
            Log.Warn($"{FileName} can't be written: {e.Message}");
        }
    }
}
