using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Draskel.Online;

/// <summary>How client and server write to each other. Requests: {n: number, op: type, a: content}. Answers: {n, r: result} or {n, e: refusal}. Events: {ev:
/// type, d: content}.</summary>
internal static class BackendProtocol
{
    /// <summary>The version of all messages, those of rooms included. It goes up with each change that older programs would misread. If the messages of rooms
    /// had a version of their own, a game could log in to an older server but play no raid there, and would never replace that server.</summary>
    public const int Protocol = 24;
    public const string Game = "draskel";

    /// <summary>In bytes. Longer messages to the server close the connection.</summary>
    public const int LargestRequest = 64 * 1024;

    /// <summary>The server closes a connection with this code when the player has logged in somewhere else.</summary>
    public const int LoggedInElsewhere = 4001;

    /// <summary>At most how many entries a list may have. No server sends more, and each is work for the game.</summary>
    private const int LongestList = 100;

    private static readonly Dictionary<string, Type> Requests = typeof(ClientRequest).Assembly.GetTypes()
        .Where(type => type.IsSubclassOf(typeof(ClientRequest)) && !type.IsAbstract).ToDictionary(type => type.Name);

    /// <summary>How clients read messages from the server: each text is cut if it is too long, and formatting tags are made harmless, since other players may
    /// have written it.</summary>
    private static readonly WireTypes Foreign = new(new JsonSerializerOptions(WireTypes.Default.Options) { Converters = { new PlainTextConverter() } });

    public static byte[] Request(long number, ClientRequest request) => Write("a", request, request.GetType(), json =>
    {
        json.WriteNumber("n", number);
        json.WriteString("op", request.GetType().Name);
    });

    public static byte[] Answer<T>(long number, T answer) => Write("r", answer, typeof(T), json => json.WriteNumber("n", number));

    public static byte[] Answer(long number, Refusal refusal) =>
        Write("e", refusal, typeof(Refusal), json => json.WriteNumber("n", number));

    public static byte[] Event<T>(T news) => Write("d", news, typeof(T), json => json.WriteString("ev", typeof(T).Name));

    /// <summary>Reads a request from a client. Null: the message isn't a request.</summary>
    public static ClientRequest? ReadRequest(JsonElement message)
    {
        if (message.ValueKind != JsonValueKind.Object) return null;
        if (!message.TryGetProperty("op", out var name) || name.ValueKind != JsonValueKind.String) return null;
        if (!Requests.TryGetValue(name.GetString()!, out var type) || !message.TryGetProperty("a", out var arguments)) return null;
        return (ClientRequest?)arguments.Deserialize(type, WireTypes.Default);
    }

    /// <summary>Reads the number that a request and its answer share. 0: the message has none.</summary>
    public static long ReadNumber(JsonElement message)
    {
        if (message.ValueKind != JsonValueKind.Object || !message.TryGetProperty("n", out var n)) return 0;
        if (n.ValueKind == JsonValueKind.Number && n.TryGetInt64(out var number)) return number;
        throw new JsonException("\"n\" is no whole number.");
    }

    /// <summary>Reads an answer or an event, which may hold what other players have written.</summary>
    public static T Read<T>(JsonElement element)
    {
        if (HasOddList(element)) throw new JsonException($"A list has gaps, or more than {LongestList} members.");

        // Only a relay may get null as an answer, to the question whether a player may enter: it means that he may not.
        if (IsNothing(element) && typeof(T) != typeof(Pass)) throw new JsonException($"There is no {typeof(T).Name}.");
        return element.Deserialize((JsonTypeInfo<T>)Foreign.GetTypeInfo(typeof(T))!)!;
    }

    private static bool IsNothing(JsonElement element) => element.ValueKind == JsonValueKind.Null;

    private static bool HasOddList(JsonElement element) => element.ValueKind switch
    {
        JsonValueKind.Array => element.GetArrayLength() > LongestList
            || element.EnumerateArray().Any(static member => IsNothing(member) || HasOddList(member)),
        JsonValueKind.Object => element.EnumerateObject().Any(static member => HasOddList(member.Value)),
        _ => false,
    };

    private static byte[] Write(string name, object? content, Type type, Action<Utf8JsonWriter> writeHead)
    {
        var bytes = new System.Buffers.ArrayBufferWriter<byte>(256);
        using var json = new Utf8JsonWriter(bytes);
        json.WriteStartObject();
        writeHead(json);
        json.WritePropertyName(name);
        JsonSerializer.Serialize(json, content, type, WireTypes.Default);
        json.WriteEndObject();
        json.Flush();
        return bytes.WrittenSpan.ToArray();
    }
}

/// <summary>Why the server refuses a request. <c>Protocol</c>: the server's own <c>BackendProtocol.Protocol</c>, which it may add when it refuses a login. The
/// client then sees whether the server is older.</summary>
internal sealed record Refusal(long Code, string Message, int? Protocol = null)
{
    public static Refusal Malformed { get; } = new(400, "The server can't read this. Please update the game.");
    public static Refusal ForOthers { get; } = new(403, "Players speak only for themselves.");
    public static Refusal Elsewhere { get; } = new(401, "You have logged in somewhere else.");
    public static Refusal GivesWay { get; } = new(410, "The server has other data than your game, and ends.");
    public static Refusal NotLeader { get; } = new(403, "Only the squad's leader can do that.");
}

/// <summary>How each type of message is read and written. The code is generated at build time: inspecting the types when the game starts would take longer than
/// logging in.</summary>
[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(Login)), JsonSerializable(typeof(Logout)), JsonSerializable(typeof(ReadAccount)), JsonSerializable(typeof(ChangeNames))]
[JsonSerializable(typeof(ReadUsers)), JsonSerializable(typeof(ListFriends)), JsonSerializable(typeof(AddFriends))]
[JsonSerializable(typeof(DeleteFriends)), JsonSerializable(typeof(ReadRank)), JsonSerializable(typeof(Call)), JsonSerializable(typeof(ListRegions))]
[JsonSerializable(typeof(FindRelay)), JsonSerializable(typeof(Open)), JsonSerializable(typeof(Close)), JsonSerializable(typeof(SetStatus)), JsonSerializable(typeof(Follow))]
[JsonSerializable(typeof(CreateParty)), JsonSerializable(typeof(JoinParty)), JsonSerializable(typeof(LeaveParty))]
[JsonSerializable(typeof(SendPartyData)), JsonSerializable(typeof(Search)), JsonSerializable(typeof(CancelSearch)), JsonSerializable(typeof(JoinMatch))]
[JsonSerializable(typeof(MakeWay)), JsonSerializable(typeof(AnnounceRelay)), JsonSerializable(typeof(MayEnter)), JsonSerializable(typeof(Pass))]
[JsonSerializable(typeof(Refusal)), JsonSerializable(typeof(bool)), JsonSerializable(typeof(RelayAccess))]
[JsonSerializable(typeof(Session)), JsonSerializable(typeof(Account)), JsonSerializable(typeof(User[])), JsonSerializable(typeof(FriendEntry[]))]
[JsonSerializable(typeof(Rank[])), JsonSerializable(typeof(Region[])), JsonSerializable(typeof(Presence[])), JsonSerializable(typeof(Party))]
[JsonSerializable(typeof(PresenceChange)), JsonSerializable(typeof(PartyLeader)), JsonSerializable(typeof(PartyData))]
[JsonSerializable(typeof(Notification)), JsonSerializable(typeof(PartyTicket)), JsonSerializable(typeof(Matched)), JsonSerializable(typeof(Match))]
internal sealed partial class WireTypes : JsonSerializerContext;
