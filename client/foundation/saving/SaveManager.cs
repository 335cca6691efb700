namespace Draskel.Client;

/// Keeps the player's progress in one file. It never looks into what the others write.
public sealed class SaveManager : Manager<SaveManager>
{
    const string BackupEnd = "_BackUP.json", BackupPattern = "*BackUP.json";

    // Of the folder that it was opened for: each profile has its own. It is asked for in every frame.
    static (string Folder, SaveFile File)? opened;
    static double lastSave;

    string? untold;

    public delegate void SaveEvent(SaveObject save);

    /// Everybody reads what he owns.
    public static Notice<SaveObject> OnLoad { get; } = new();
    public static Notice<SaveObject> OnLoadComplete { get; } = new();

    /// Everybody writes what he owns. Who fails stops the save.
    public static event SaveEvent? OnSave;

    public static SaveObject SaveObject { get; private set; } = new();
    public static string SaveFilePath => Path.Combine(Files.Folder, GameSettings.Instance.SaveFileName);

    /// There is a save, and it is on the disk.
    public static bool HasSave => Current.Exists;

    public bool CanSave { get; set; } = true;

    static SaveFile Current
    {
        get
        {
            if (opened?.Folder != Files.Folder) opened = (Files.Folder, new(GameSettings.Instance.SaveFileName));
            return opened.Value.File;
        }
    }

    public SaveObject GetSave() => SaveObject;
    public void SetCanSave(bool can) => CanSave = can;

    public void TrySave()
    {
        if (CanSave) Save();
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
        about.TotalTime += TimeSpan.FromSeconds(Math.Truncate(Clock.SinceStart - lastSave));
        about.Version = Device.Version;
        if (about.VersionHistory.LastOrDefault() != Device.Version) about.VersionHistory = [.. about.VersionHistory, Device.Version];
        lastSave = Clock.SinceStart;
        try
        {
            OnSave?.Invoke(SaveObject);
            Current.Write(SaveObject.Write(legibly: Device.DebugBuild));
            LogTolvanhex.Save.Log("Game saved!");
        }
        catch (Exception e)
        {
            LogTolvanhex.Save.LogException(new("OnSave event failed!", e));
        }
    }

    public void Load()
    {
        var known = Current.Exists;
        if (Current.Read() is { } read)
        {
            SaveObject = read;
            LogTolvanhex.Save.Log("Game Loaded!");
        }
        else
        {
            SaveObject = new();
            if (!known) LogTolvanhex.Save.Log("No save file found! Creating...");
        }
        SaveObject.IsLoaded = true;
        OnLoad.Raise(SaveObject);
        OnLoadComplete.Raise(SaveObject);
    }

    public void Delete()
    {
        if (!Current.Exists) return;
        Current.Delete();
        LogTolvanhex.Save.Log("Save file deleted!");
    }

    /// Keeps what is saved now under a name of its own. Move: the game then has no save until the next.
    public void AddManualSave(bool move)
    {
        if (!Current.Exists) return;
        Save();
        Current.Flush();
        if (move) Current.MoveTo(FreeBackupName());
        else Files.Copy(GameSettings.Instance.SaveFileName, FreeBackupName());
    }

    public string[] GetManualSave() => Files.List(BackupPattern);

    /// What is played now becomes another backup.
    public void LoadSaveManual(string saveName)
    {
        if (!Files.Exists(saveName))
        {
            LogTolvanhex.Save.Log("No save file found!");
            return;
        }

        try
        {
            // First, or a damaged backup would leave the player without a save.
            var chosen = SaveObject.Read(Files.Read(saveName)!);
            AddManualSave(move: true);
            SaveObject = chosen;
            Files.Move(saveName, GameSettings.Instance.SaveFileName);
            if (InitializationManager.Instance is { } start) start.ReloadGame(save: false);
            else
            {
                SocialManager.IsRestart = true;
                Scenes.Load(GameScenes.Main);
            }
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

    /// Two in one second must not replace each other: the later one takes the next second.
    static string FreeBackupName()
    {
        for (var time = DateTime.Now; ; time = time.AddSeconds(1))
            if ($"V{Device.Version}_{time:yyyy-MM-dd_HH-mm-ss}{BackupEnd}" is var name && !Files.Exists(name)) return name;
    }

    protected override void OnStarted() => Load();

    /// Whatever the disk said is told when there is somebody to tell.
    protected override void OnFrame()
    {
        untold ??= Current.Problem;
        if (UIManager.Instance == null || untold == null) return;
        DialogScreen.Show(DialogScreen.DialogType.Warning, "Your save", untold, onOk: () => { }, onCancel: null);
        untold = null;
    }

    protected override void OnFocus(bool gained)
    {
        if (gained) return;
        TrySave();
        Current.Flush();

        // Who closes the game sees no dialog any more.
        untold ??= Current.Problem;
        if (untold != null) Log.Warn(untold);
    }
}
