namespace Draskel.Publisher;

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
