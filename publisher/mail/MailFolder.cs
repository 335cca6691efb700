namespace Draskel.Publisher;

/// <summary>Keeps letters on this machine, each in a folder of its own.</summary>
public static class MailFolder
{
    public static string Place => Path.Combine(Files.Folder, "letters");

    /// <summary>Copies the letter and its files. Everything is written when this returns, so the game may close right after it.</summary>
    public static KeptLetter Keep(Letter letter)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Place, $"{DateTime.Now:yyyy-MM-dd_HH-mm-ss-fff}")).FullName;
        File.WriteAllText(Path.Combine(folder, "letter.txt"), $"{letter.Subject}\n\n{letter.Body}");
        return new(folder, letter with { Attachments = [.. letter.Attachments.Select(Copy)] });

        string Copy(string file)
        {
            var copy = Path.Combine(folder, Path.GetFileName(file));
            File.Copy(file, copy, overwrite: true);
            return copy;
        }
    }
}

/// <summary><c>Letter</c>: its attachments are the copies in <c>Folder</c>.</summary>
public sealed record KeptLetter(string Folder, Letter Letter)
{
    public void Delete() => Directory.Delete(Folder, recursive: true);
}
