namespace Draskel.Client;

/// <summary>Writes saves on another thread. The save before the newest one is kept as a second file. So there is always a complete save, even if the game
/// crashes while it writes.</summary>
public sealed class SaveFile(string name)
{
    private readonly Lock _gate = new();
    private string? _next;
    private bool _isRefused;
    private Task _writing = Task.CompletedTask;

    private string Fresh => $"{name}.new";
    private string Before => $"{name}.before";

    /// <summary>Whether there is a save. Waits for one that is still being written.</summary>
    public bool Exists
    {
        get
        {
            Flush();
            return Files.Exists(name);
        }
    }

    /// <summary>What went wrong since this was last read, in words for players. Null: nothing.</summary>
    public string? Problem { get => Interlocked.Exchange(ref _problem, null); private set => _problem = value; }
    private string? _problem;

    /// <summary>Writes this save. If several come while one is being written, only the newest of them is written afterwards.</summary>
    public void Write(string text)
    {
        lock (_gate)
        {
            // While `_next` isn't null, the last task is still running, and writes this text, too. `_writing.IsCompleted` can't say that: a task that has just
            // found nothing more to write isn't completed yet, and this text would never be written.
            var isIdle = _next == null;
            _next = text;
            if (isIdle) _writing = Task.Run(WriteAll);
        }
    }

    /// <summary>Returns once no save waits to be written. <c>Problem</c> says whether one couldn't be written.</summary>
    public void Flush()
    {
        while (true)
        {
            Task current;
            lock (_gate) current = _writing;
            current.Wait();
            lock (_gate) if (_next == null) return;
        }
    }

    /// <summary>Reads the save, or the one before it if the save is damaged. Null: none can be read. Damaged saves are kept under other names.</summary>
    public SaveObject? Read()
    {
        Flush();
        string? damage = null;

        // If the game ended between the two renames of a write, only `Fresh` and `Before` exist, and both are whole.
        foreach (var file in new[] { name, Fresh, Before })
        {
            if (!Files.Exists(file)) continue;
            try
            {
                var save = SaveObject.Read(Files.Read(file)!);
                if (damage != null) Problem = $"Your last save was damaged ({damage}). The one before it was loaded.";
                return save;
            }
            catch (Exception e)
            {
                LogTolvanhex.Save.LogWarning($"{file} can't be read: {e.Message}");
                if (file == Fresh) continue;
                damage = PutAside(file);
            }
        }

        if (damage != null) Problem = $"Your save was damaged ({damage}), and there was no other. It begins anew.";
        return null;
    }

    public void Delete()
    {
        Flush();
        foreach (var file in new[] { name, Fresh, Before })
            if (Files.Exists(file)) Files.Delete(file);
    }

    /// <summary>Renames the save, and deletes the older save that is kept beside it. Otherwise, <c>Read</c> would load the older one.</summary>
    public void MoveTo(string other)
    {
        Flush();
        Files.Move(name, other);
        Delete();
    }

    private void WriteAll()
    {
        while (true)
        {
            string text;
            lock (_gate)
            {
                if (_next == null) return;
                text = _next;
            }

            try
            {
                Files.Replace(Fresh, text);
                if (Files.Exists(name)) Files.Move(name, Before);
                Files.Move(Fresh, name);
                _isRefused = false;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // A full disk refuses every save. The player is notified once, and again only if a save has succeeded since then.
                if (!_isRefused) Problem = $"Your progress can't be saved: {e.Message}";
                _isRefused = true;
            }

            lock (_gate)
            {
                if (!ReferenceEquals(_next, text)) continue;
                _next = null;
                return;
            }
        }
    }

    /// <summary>Keeps a damaged file under another name, since its data may still be recovered by hand. Gives its new name, or why it couldn't be renamed.</summary>
    public static string PutAside(string file)
    {
        var other = $"unreadable_{DateTime.Now:yyyy-MM-dd_HH-mm-ss-fff}_{file}";
        try
        {
            Files.Move(file, other);
            return $"it is kept as \"{other}\"";
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return e.Message;
        }
    }
}
