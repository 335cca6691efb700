using System.Text.Json.Nodes;

namespace Draskel.Client;

/// <summary>Saves the player's progress in one file on his own computer: no server has a copy. A component with something to save registers it once, usually at
/// the end of its <c>OnCreated</c>: <c>SaveManager.Keep(this, "Stash", Write, Read)</c>.</summary>
public sealed class SaveManager : Manager<SaveManager>
{
    private const string BackupEnd = "_BackUP.json", BackupPattern = "*BackUP.json";

    // The save file, and the folder for which it was opened. Each profile has its own folder. Both are kept here, because the file is needed in every frame.
    private static (string Folder, SaveFile File)? _opened;
    private static double _lastSave;

    private static readonly List<SaveRegistration> Kept = [];

    // Problems that the player hasn't read yet, in words for players.
    private static string? _unreadProblems;

    private bool _hasLoaded;

    private sealed record SaveRegistration(Component Owner, SaveSection Section, Func<int>? Unread)
    {
        public bool Fails { get; set; }
    }

    /// <summary>Raised when all owners have read their parts of the save.</summary>
    public static Notice<SaveObject> OnLoad { get; } = new();
    public static Notice<SaveObject> OnLoadComplete { get; } = new();

    /// <summary>Raised before the owners write their parts of the save.</summary>
    public static Notice<SaveObject> OnSave { get; } = new();

    /// <summary>Raised when the player has chosen another save: the game has to restart with it.</summary>
    public static Notice OnReplaced { get; } = new();

    public static SaveObject SaveObject { get; private set; } = new();
    /// <summary>Where the save lies: <c>Files.Profile</c> says in which folder.</summary>
    public static string SaveFilePath => Path.Combine(Files.Folder, GameSettings.Instance.SaveFileName);

    /// <summary>Whether there is a save. Waits until it is on the disk.</summary>
    public static bool HasSave => Current.Exists;

    public bool CanSave { get; set; } = true;

    private static SaveFile Current
    {
        get
        {
            if (_opened?.Folder != Files.Folder) _opened = (Files.Folder, new(GameSettings.Instance.SaveFileName));
            return _opened.Value.File;
        }
    }

    /// <summary>Registers a part of the save, which <c>owner</c> writes and reads as a whole. If writing or reading fails, this part stays as it was saved
    /// last, and the player is notified. <c>read</c> gets null for a new player.
    /// <para><c>unread</c> counts single records that couldn't be read (see <c>UnreadableRecords</c>). The player is notified of these, too.</para></summary>
    public static void Keep(Component owner, string section, Func<JsonNode?> write, Action<JsonNode?> read, Func<int>? unread = null)
    {
        if (!owner.Alive()) return;
        Kept.RemoveAll(other => other.Section.Name == section || !other.Owner.Alive());
        var part = new SaveRegistration(owner, new(section, write, read), unread);
        Kept.Add(part);
        if (Instance is { _hasLoaded: true }) Read([part]);
    }

    /// <summary>Makes this the current save: all owners read their parts of it.</summary>
    public static void Take(SaveObject save)
    {
        SaveObject = save;
        SaveObject.IsLoaded = true;
        Read([.. Kept.Where(static part => part.Owner.Alive())]);
        OnLoad.Raise(SaveObject);
        OnLoadComplete.Raise(SaveObject);
    }

    public SaveObject GetSave() => SaveObject;
    public void SetCanSave(bool can) => CanSave = can;

    public void TrySave()
    {
        if (CanSave) Save();
    }

    /// <summary>Saves, and returns when the save was written. If the disk refuses it, the player is notified.</summary>
    public void TrySaveNow()
    {
        TrySave();
        Current.Flush();
    }

    public void Save()
    {
        if (!SaveObject.IsLoaded)
        {
            LogTolvanhex.Save.Log("SaveObject is not loaded!");
            return;
        }

        var about = SaveObject.Metadata;
        about.Date = DateTimeOffset.Now;
        about.TotalTime += TimeSpan.FromSeconds(Math.Truncate(Clock.SinceStart - _lastSave));
        about.Version = Device.Version;
        if (about.VersionHistory.LastOrDefault() != Device.Version) about.VersionHistory = [.. about.VersionHistory, Device.Version];
        _lastSave = Clock.SinceStart;
        OnSave.Raise(SaveObject);
        foreach (var part in Kept.Where(static part => part.Owner.Alive()).ToArray()) Write(part);
        Current.Write(SaveObject.Write(legibly: Device.DebugBuild));
        LogTolvanhex.Save.Log("Game saved!");
    }

    public void Load()
    {
        var known = Current.Exists;
        var read = Current.Read();
        if (read != null) LogTolvanhex.Save.Log("Game Loaded!");
        else if (!known) LogTolvanhex.Save.Log("No save file found! Creating...");
        _hasLoaded = true;
        Take(read ?? new());
    }

    public void Delete()
    {
        if (!Current.Exists) return;
        Current.Delete();
        LogTolvanhex.Save.Log("Save file deleted!");
    }

    /// <summary>Saves, and keeps the result as a backup. <c>move</c>: the save itself is renamed, so there is only the backup until the next save.</summary>
    public void AddManualSave(bool move)
    {
        if (!Current.Exists) return;
        Save();
        Current.Flush();
        if (move) Current.MoveTo(FreeBackupName());
        else Files.Copy(GameSettings.Instance.SaveFileName, FreeBackupName());
    }

    public string[] GetManualSave() => Files.List(BackupPattern);

    /// <summary>Goes on with a backup. The current save becomes a backup, too.</summary>
    public void LoadSaveManual(string saveName)
    {
        if (!Files.Exists(saveName))
        {
            LogTolvanhex.Save.Log("No save file found!");
            return;
        }

        try
        {
            // Reads the backup before any file is renamed. Otherwise, a damaged backup would leave the player without a save.
            var chosen = SaveObject.Read(Files.Read(saveName)!);
            AddManualSave(move: true);

            // Until the game has restarted, it still runs with the old progress. While `IsLoaded` is false, that progress can't be written into the chosen
            // save.
            chosen.IsLoaded = false;
            SaveObject = chosen;
            Files.Move(saveName, GameSettings.Instance.SaveFileName);
            OnReplaced.Raise();
        }
        catch (Exception e)
        {
            LogTolvanhex.Save.LogException(e);
        }
    }

    public void DeleteSave(string saveName)
    {
        if (Files.Exists(saveName))
        {
            Files.Delete(saveName);
            LogTolvanhex.Save.Log("Save file deleted!");
        }
        else LogTolvanhex.Save.Log($"No save file found! => {saveName}");
    }

    public static void SetInt(string key, int value) => SaveObject.IntData[key] = value;
    public static void SetFloat(string key, float value) => SaveObject.FloatData[key] = value;
    public static void SetString(string key, string value) => SaveObject.StringData[key] = value;
    public static void SetBool(string key, bool value) => SaveObject.BoolData[key] = value;
    public static int GetInt(string key, int otherwise) => SaveObject.IntData.GetValueOrDefault(key, otherwise);
    public static float GetFloat(string key, float otherwise) => SaveObject.FloatData.GetValueOrDefault(key, otherwise);
    public static string GetString(string key, string otherwise) => SaveObject.StringData.GetValueOrDefault(key, otherwise);
    public static bool GetBool(string key, bool otherwise) => SaveObject.BoolData.GetValueOrDefault(key, otherwise);
    public static void ClearInt(string key) => SaveObject.IntData.Remove(key);
    public static void ClearFloat(string key) => SaveObject.FloatData.Remove(key);
    public static void ClearString(string key) => SaveObject.StringData.Remove(key);
    public static void ClearBool(string key) => SaveObject.BoolData.Remove(key);

    public static bool HasKey(string key) => SaveObject.BoolData.ContainsKey(key) || SaveObject.IntData.ContainsKey(key)
        || SaveObject.FloatData.ContainsKey(key) || SaveObject.StringData.ContainsKey(key);

    public static void ClearAll()
    {
        SaveObject.BoolData.Clear();
        SaveObject.IntData.Clear();
        SaveObject.FloatData.Clear();
        SaveObject.StringData.Clear();
    }

    /// <summary>Two backups in one second must not replace each other: the later one gets the next second's name.</summary>
    private static string FreeBackupName()
    {
        for (var time = DateTime.Now; ; time = time.AddSeconds(1))
            if ($"V{Device.Version}_{time:yyyy-MM-dd_HH-mm-ss}{BackupEnd}" is var name && !Files.Exists(name)) return name;
    }

    /// <summary>Lets all owners read their parts of the save. A part that can't be read stays in the save as it is, and the whole save is copied to a
    /// backup.</summary>
    private static void Read(SaveRegistration[] parts)
    {
        var isDamaged = false;
        var newUnread = 0;
        foreach (var part in parts)
        {
            var name = part.Section.Name;
            if (part.Section.Read(SaveObject) is { } problem)
            {
                isDamaged = true;
                Log.Error($"\"{name}\" of the save can't be read, and is kept as it is: {problem.Message}");
            }

            // Unreadable records are reported only if there are more than at the last load: they may stay in a save for years.
            var key = $"unread {name}";
            var unread = part.Unread?.Invoke() ?? 0;
            var known = GetInt(key, 0);
            if (unread > known)
            {
                newUnread += unread - known;
                Log.Warn($"{unread} records in \"{name}\" of the save can't be read, and are kept as they are.");
            }
            if (unread != known) SetInt(key, unread);
        }
        if (isDamaged && HasSave) Files.Copy(GameSettings.Instance.SaveFileName, FreeBackupName());
        if (isDamaged) Report("A part of your save can't be read. It is kept as it is, and the rest was loaded.");
        if (newUnread == 0) return;
        var things = newUnread == 1 ? "One thing" : $"{newUnread} things";
        Report($"{things} in your save can't be read by this version. Nothing was thrown away.");
    }

    /// <summary>Lets an owner write its part of the save. If that fails, the player is notified, and again only if it has succeeded since then.</summary>
    private static void Write(SaveRegistration part)
    {
        var problem = part.Section.Write(SaveObject);
        if (problem != null && !part.Fails)
        {
            Log.Exception(new($"OnSave event failed! \"{part.Section.Name}\" stays as it was saved last.", problem));
            Report("A part of your progress can't be saved. What was saved of it before is kept.");
        }
        part.Fails = problem != null;
    }

    /// <summary>Shows a problem with the save to the player. Problems that come while the dialog is open are shown when he has closed it.</summary>
    private static void Show(string problem) => DialogScreen.Show(DialogScreen.DialogType.Warning, "Your save", problem,
        onOk: () => _unreadProblems = _unreadProblems == problem ? null : _unreadProblems![problem.Length..].Trim(), onCancel: null);

    /// <summary>Adds a problem for the player to read. The same words are shown once, though several parts may have that problem.</summary>
    private static void Report(string problem)
    {
        if (_unreadProblems == null) _unreadProblems = problem;
        else if (!_unreadProblems.Contains(problem)) _unreadProblems += $"\n{problem}";
    }

    protected override void OnStarted()
    {
        _unreadProblems = null;
        Load();
    }

    /// <summary>Shows a problem again until the player has read it: a raid that begins closes all dialogs.</summary>
    protected override void OnFrame()
    {
        if (Current.Problem is { } problem) Report(problem);
        if (_unreadProblems != null && UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: false }) Show(_unreadProblems);
    }

    protected override void OnFocus(bool gained)
    {
        if (gained) return;
        TrySaveNow();

        // Writes unread problems into the log, because a player who closes the game sees no dialog any more. The log is part of his bug reports.
        if (Current.Problem is { } problem) Report(problem);
        if (_unreadProblems != null) Log.Warn(_unreadProblems);
    }
}
