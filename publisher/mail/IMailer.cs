/*
 * Lets callers send a letter without knowing how it is delivered.
 */
namespace Draskel.Publisher;

public sealed record Letter(string Subject, string Body, IReadOnlyList<string> Attachments);

public interface IMailer
{
    Task Send(Letter letter);
}
