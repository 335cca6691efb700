using System.Diagnostics;

namespace Draskel.Engine;

/// The player's data folder. Names are relative to it.
public static class Files
{
    static string? folder;
    static FileStream? claim;

    /// Set it before anything is read; --profile gives players on one machine folders of their own.
    public static string Folder
    {
        get => folder ??= Profile(null);
        set => folder = value;
    }

    public static string Profile(string? name) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
        "Draskel", name ?? "default");

    /// What this account may not read here, or why there is no folder. None: all is well, though perhaps nothing can be written.
    public static string? FindLocked()
    {
        try
        {
            return Array.Find(Directory.CreateDirectory(Folder).GetFiles(), static file => !MayRead(file))?.FullName;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return e.Message;
        }
    }

    /// The folder is ours until this program ends, however it ends. False while another one has it, and keeps it for so long.
    public static bool TryClaim(TimeSpan patience = default)
    {
        for (var clock = Stopwatch.StartNew(); !IsClaimed(); Thread.Sleep(50))
            if (clock.Elapsed >= patience) return false;
        return true;
    }

    public static bool Exists(string name) => File.Exists(At(name));

    /// None if there is no such file.
    public static string? Read(string name) => Exists(name) ? File.ReadAllText(At(name)) : null;

    /// Never leaves half a file: the new text is on the disk before it takes the old one's place.
    /// Nobody else at this machine can read it: some of these texts would make him the player.
    public static void Replace(string name, string text)
    {
        var fresh = At(name) + ".new";

        // One that a crash has left keeps its own mode.
        File.Delete(fresh);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(fresh, options))
        {
            file.Write(System.Text.Encoding.UTF8.GetBytes(text));
            file.Flush(flushToDisk: true);
        }
        File.Move(fresh, At(name), overwrite: true);
    }

    public static void Append(string name, string text) => File.AppendAllText(At(name), text);
    public static void Copy(string from, string to) => File.Copy(At(from), At(to), overwrite: true);
    public static void Move(string from, string to) => File.Move(At(from), At(to), overwrite: true);
    public static void Delete(string name) => File.Delete(At(name));

    /// Names that fit, as in "*.json", in the order of the alphabet.
    public static string[] List(string pattern) =>
        [.. Directory.CreateDirectory(Folder).GetFiles(pattern).Select(file => file.Name).Order(StringComparer.Ordinal)];

    static bool MayRead(FileInfo file)
    {
        try
        {
            file.Open(FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete).Dispose();
            return true;
        }
        catch (UnauthorizedAccessException)
        {
            return false;
        }
        catch (IOException)
        {
            return true;   // another game has it, or has just replaced it
        }
    }

    static bool IsClaimed()
    {
        const string name = "running";
        try
        {
            claim = new(At(name), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            return true;
        }
        catch (UnauthorizedAccessException)
        {
            return true;   // nobody can save here, which is told elsewhere
        }
        catch (IOException)
        {
            // A disk that can only be read refuses too.
            return !Exists(name) || IsFree(name);
        }
    }

    static bool IsFree(string name)
    {
        try
        {
            using var file = new FileStream(At(name), FileMode.Open, FileAccess.Read, FileShare.Read);
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }

    static string At(string name) => Path.Combine(Directory.CreateDirectory(Folder).FullName, name);
}
