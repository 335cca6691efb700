namespace Draskel.Client;

/// Keeps a save so that the game may die at any moment: then there is the new one or the one before, and never half of one.
/// The one before is always kept. Writing happens on another thread.
public sealed class SaveFile(string name)
{
    readonly Lock gate = new();
    string? next;
    bool isRefused;
    Task writing = Task.CompletedTask;

    string Fresh => $"{name}.new";
    string Before => $"{name}.before";

    /// Also when it is still being written.
    public bool Exists
    {
        get
        {
            Flush();
            return Files.Exists(name);
        }
    }

    /// What went wrong since it was last asked, in words for players.
    public string? Problem { get => Interlocked.Exchange(ref problem, null); private set => problem = value; }
    string? problem;

    /// The newest text wins if several come at once.
    public void Write(string text)
    {
        lock (gate)
        {
            // Not by asking the task: it is still alive for a moment after it has looked for the last time.
            var isIdle = next == null;
            next = text;
            if (isIdle) writing = Task.Run(WriteAll);
        }
    }

    /// Everything so far is on the disk.
    public void Flush()
    {
        while (true)
        {
            Task current;
            lock (gate) current = writing;
            current.Wait();
            lock (gate) if (next == null) return;
        }
    }

    /// The newest save that can be read. Others are put aside under another name. None if there is none.
    public SaveObject? Read()
    {
        Flush();
        string? damage = null;

        // Between two renamings only the fresh file and the one before exist, and both are whole.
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

    /// Under another name. The one before goes, or it would pass for the save.
    public void MoveTo(string other)
    {
        Flush();
        Files.Move(name, other);
        Delete();
    }

    void WriteAll()
    {
        while (true)
        {
            string text;
            lock (gate)
            {
                if (next == null) return;
                text = next;
            }

            try
            {
                Files.Replace(Fresh, text);
                if (Files.Exists(name)) Files.Move(name, Before);
                Files.Move(Fresh, name);
                isRefused = false;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // A full disk refuses every save: once is enough, until it takes one again.
                if (!isRefused) Problem = $"Your progress can't be saved: {e.Message}";
                isRefused = true;
            }

            lock (gate)
            {
                if (!ReferenceEquals(next, text)) continue;
                next = null;
                return;
            }
        }
    }

    /// For whoever can still read something in it. Says where it is, or why it stays.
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
