using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Draskel.Online;

/// <summary>Which member may send which message to his squad. Both the server and <c>FakeBackend</c> ask here.</summary>
internal static class PartyRules
{
    private const int MostBytes = 8 * 1024;

    private static readonly Dictionary<PartyMessage, Speaker> Speakers = Enum.GetValues<PartyMessage>()
        .Where(message => Read(message) != null).ToDictionary(message => message, message => Read(message)!.Speaker);

    /// <summary>Messages that no member may send, since they lack the attribute <c>[From]</c>.</summary>
    public static IEnumerable<PartyMessage> Unmarked => Enum.GetValues<PartyMessage>().Where(message => !Speakers.ContainsKey(message));

    /// <summary>The user whom a message is about. Null: it is about nobody.</summary>
    public static string? UserIn(string text)
    {
        if (text == "") return null;
        using var body = JsonDocument.Parse(text, new() { AllowDuplicateProperties = false });
        return body.RootElement.ValueKind == JsonValueKind.Object && body.RootElement.TryGetProperty("userID", out var user) &&
            user.ValueKind == JsonValueKind.String ? user.GetString() : null;
    }

    /// <summary>Checks whether a member may send this message to the squad. Null: he may.</summary>
    public static Refusal? Check(PartyMessage message, string text, bool isLeader, bool isSeeker, bool isAboutSender)
    {
        if (!Speakers.TryGetValue(message, out var speaker) || Encoding.UTF8.GetByteCount(text) > MostBytes) return Refusal.Malformed;
        if (speaker == Speaker.AboutHimself && !isAboutSender) return Refusal.ForOthers;
        if (speaker == Speaker.Leader && !isLeader) return Refusal.NotLeader;
        return speaker == Speaker.Seeker && !isLeader && !isSeeker ? Refusal.NotLeader : null;
    }

    private static FromAttribute? Read(PartyMessage message) =>
        typeof(PartyMessage).GetField($"{message}")!.GetCustomAttribute<FromAttribute>();
}
