namespace Draskel.Publisher;

/// <summary><c>Attachments</c>: the paths of the files that go with the letter.</summary>
public sealed record Letter(string Subject, string Body, IReadOnlyList<string> Attachments);
