using System.Net;
using System.Net.Mail;

namespace Draskel.Publisher;

public sealed record Letter(string Subject, string Body, IReadOnlyList<string> Attachments);

public interface IMailer
{
    Task Send(Letter letter);
}

/// Where reports of problems go. They stand in "report.json" in the player's folder; without a host letters are kept beside it.
public sealed record MailSettings
{
    public string Host { get; init; } = "";
    public string Account { get; init; } = "";
    public string Password { get; init; } = "";
    public string[] Copies { get; init; } = [];

    /// Pages about a device and about a player, whose ids are added at the end.
    public string DeviceConsole { get; init; } = "";
    public string PlayerConsole { get; init; } = "";

    /// Never with the password.
    public override string ToString() => $"{Account} at {Host}";
}

/// Sends letters through a mail server.
public sealed class MailServer(MailSettings settings) : IMailer
{
    const int Port = 587;

    /// A server that doesn't answer by then never will.
    static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    public async Task Send(Letter letter)
    {
        using var mail = new MailMessage { From = new(settings.Account), Subject = letter.Subject, Body = letter.Body };
        mail.To.Add(settings.Account);
        foreach (var copy in settings.Copies) mail.To.Add(copy);
        foreach (var file in letter.Attachments) mail.Attachments.Add(new(file));

        using var server = new SmtpClient(settings.Host, Port) { EnableSsl = true, Credentials = new NetworkCredential(settings.Account, settings.Password) };
        using var limit = new CancellationTokenSource(patience);
        await server.SendMailAsync(mail, limit.Token);
    }
}

/// Keeps letters in a folder, for machines that send no mail.
public sealed class Mailbox(string folder) : IMailer
{
    public async Task Send(Letter letter)
    {
        var place = Directory.CreateDirectory(Path.Combine(folder, $"{DateTime.Now:yyyy-MM-dd_HH-mm-ss}")).FullName;
        await File.WriteAllTextAsync(Path.Combine(place, "letter.txt"), $"{letter.Subject}\n\n{letter.Body}");
        foreach (var file in letter.Attachments) File.Copy(file, Path.Combine(place, Path.GetFileName(file)), overwrite: true);
    }
}
