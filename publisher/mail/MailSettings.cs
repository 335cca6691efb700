namespace Draskel.Publisher;

/// <summary>Where reports of problems are sent, as set in "report.json" in the player's folder. Without a host, they stay on this machine.</summary>
public sealed record MailSettings
{
    public string Host { get; init; } = "";
    public string Account { get; init; } = "";
    public string Password { get; init; } = "";
    public string[] Copies { get; init; } = [];

    /// <summary>Addresses of web pages about a device and about a player. Their ids are added at the end.</summary>
    public string DeviceConsole { get; init; } = "";
    public string PlayerConsole { get; init; } = "";

    /// <summary>Leaves out the password, which must not be logged.</summary>
    public override string ToString() => $"{Account} at {Host}";
}
