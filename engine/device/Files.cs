using System.Diagnostics;

namespace Draskel.Engine;

/// <summary>Reads and writes files in the player's data folder. Their names are relative to this folder.</summary>
public static class Files
{
    /// <summary>How long a file is awaited that another program holds.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    private static string? _folder;
    private static FileStream? _claim;

    /// <summary>The path of the data folder. Set it before any file is read. The option --profile gives each player on one machine a folder of his
    /// own.</summary>
    public static string Folder
    {
        get => _folder ??= Profile(null);
        set => _folder = value;
    }

    public static string Profile(string? name) => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
        "Draskel", name ?? "default");

    /// <summary>Returns a file in the folder that this user of the machine may not read, or why the folder can't be opened. Null: everything can be read,
    /// though perhaps nothing can be written.</summary>
    public static string? FindLocked()
    {
        try
        {
            return Array.Find(Open().GetFiles(), static file => !MayRead(file))?.FullName;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return e.Message;
        }
    }

    /// <summary>Claims the folder for this program until it ends, however it ends. False: after <c>patience</c> another program still has it.</summary>
    public static bool TryClaim(TimeSpan patience = default)
    {
        for (var clock = Stopwatch.StartNew(); !IsClaimed(); Thread.Sleep(50))
            if (clock.Elapsed >= patience) return false;
        return true;
    }

    public static bool Exists(string name) => File.Exists(At(name));

    /// <summary>Null: there is no such file.</summary>
    public static string? Read(string name)
    {
        string? text = null;
        if (Exists(name)) Insist(() => text = File.ReadAllText(At(name)));
        return text;
    }

    /// <summary>Never leaves half a file: the new text is on the disk before it takes the old one's place.
    /// Other users of the machine can't read it: with some of these texts they could pass for the player.</summary>
    public static void Replace(string name, string text)
    {
        var fresh = $"{name}.new";

        // Deletes a file that a crash may have left. If that file were overwritten instead, it would keep its old access rights.
        Delete(fresh);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var file = new FileStream(At(fresh), options))
        {
            file.Write(System.Text.Encoding.UTF8.GetBytes(text));
            file.Flush(flushToDisk: true);
        }
        Move(fresh, name);
    }

    public static void Append(string name, string text) => File.AppendAllText(At(name), text);
    public static void Copy(string from, string to) => Insist(() => File.Copy(At(from), At(to), overwrite: true));
    public static void Move(string from, string to) => Insist(() => File.Move(At(from), At(to), overwrite: true));
    public static void Delete(string name) => Insist(() => File.Delete(At(name)));

    /// <summary>The names of all files that match the pattern, such as "*.json", in alphabetical order.</summary>
    public static string[] List(string pattern) =>
        [.. Open().GetFiles(pattern).Select(file => file.Name).Order(StringComparer.Ordinal)];

    /// <summary>Tries again while another program holds the file. On Windows, virus scanners and backups do so for a moment, often just after a file was
    /// written, and it can't be renamed or deleted then.</summary>
    private static void Insist(Action use)
    {
        for (var clock = Stopwatch.StartNew(); ; Thread.Sleep(10))
            try
            {
                use();
                return;
            }
            catch (Exception e) when (OperatingSystem.IsWindows() && clock.Elapsed < Patience
                && e is UnauthorizedAccessException or IOException and not FileNotFoundException)
            {
            }
    }

    private static bool MayRead(FileInfo file)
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

    private static bool IsClaimed()
    {
        const string name = "running";
        try
        {
            _claim = new(At(name), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            return true;
        }
        catch (UnauthorizedAccessException)
        {
            return true;   // nothing can be saved here, which is reported elsewhere
        }
        catch (IOException)
        {
            // A read-only disk causes this exception, too. On such a disk this program counts as the owner of the folder, unless another program has the file
            // open.
            return !Exists(name) || IsFree(name);
        }
    }

    private static bool IsFree(string name)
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

    /// <summary>Creates the data folder if it is missing. Other users of the machine can't look into it, since logs and reports lie there, too.</summary>
    private static DirectoryInfo Open() => OperatingSystem.IsWindows()
        ? Directory.CreateDirectory(Folder)
        : Directory.CreateDirectory(Folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);

    private static string At(string name) => Path.Combine(Open().FullName, name);
}
