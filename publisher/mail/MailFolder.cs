namespace Draskel.Publisher;

/// <summary>Keeps letters in a folder, for machines that send no mail.</summary>
public sealed class MailFolder(string folder) : IMailer
{
    public async Task Send(Letter letter)
    {
        var place = Directory.CreateDirectory(Path.Combine(folder, $"{DateTime.Now:yyyy-MM-dd_HH-mm-ss-fff}")).FullName;
        await File.WriteAllTextAsync(Path.Combine(place, "letter.txt"), $"{letter.Subject}\n\n{letter.Body}");
        foreach (var file in letter.Attachments) File.Copy(file, Path.Combine(place, Path.GetFileName(file)), overwrite: true);
    }
}
