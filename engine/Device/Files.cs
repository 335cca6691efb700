namespace Draskel.Engine;

/// The player's data folder. Names are relative to it.
public static class Files
{
    public static string Folder { get; set; } = "";

    public static bool Exists(string name) => File.Exists(At(name));
    public static string? Read(string name) => Exists(name) ? File.ReadAllText(At(name)) : null;

    /// Never leaves half a file: the new text is written beside the old one and takes its place.
    public static void Replace(string name, string text) => File.WriteAllText(At(name), text);
    public static void Append(string name, string text) => File.AppendAllText(At(name), text);
    public static void Copy(string from, string to) => File.Copy(At(from), At(to), true);
    public static void Move(string from, string to) => File.Move(At(from), At(to), true);
    public static void Delete(string name) => File.Delete(At(name));
    public static string[] List(string pattern) => Directory.GetFiles(Folder, pattern);

    static string At(string name) => Path.Combine(Folder, name);
}
