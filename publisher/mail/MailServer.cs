using System.Net;
using System.Net.Mail;

namespace Draskel.Publisher;

/// <summary>Sends letters through a mail server.</summary>
public sealed class MailServer(MailSettings settings)
{
    private const int Port = 587;

    /// <summary>How long sending may take. If the server hasn't answered by then, sending fails.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    public async Task Send(Letter letter)
    {
        using var mail = new MailMessage { From = new(settings.Account), Subject = letter.Subject, Body = letter.Body };
        mail.To.Add(settings.Account);
        foreach (var copy in settings.Copies) mail.To.Add(copy);
        foreach (var file in letter.Attachments) mail.Attachments.Add(new(file));

        using var server = new SmtpClient(settings.Host, Port) { EnableSsl = true };
        server.Credentials = new NetworkCredential(settings.Account, settings.Password);
        using var limit = new CancellationTokenSource(Patience);
        await server.SendMailAsync(mail, limit.Token);
    }
}
