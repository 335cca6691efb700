using Draskel.Lockstep;

namespace Draskel.Trials.Cheating;

/// <summary>Ways in which a changed client neglects its checksums, with which the relay compares the client's frames with its own: the client never sends them,
/// or sends them too late.</summary>
internal static class WithheldChecksums
{
    /// <summary>All ways, by description. Each creates a filter for the messages of one raid, which returns what is sent in place of a message. Null: nothing
    /// is sent.</summary>
    public static IReadOnlyDictionary<string, Func<Func<byte[], byte[]?>>> Ways { get; } = new Dictionary<string, Func<Func<byte[], byte[]?>>>
    {
        ["never says what he sees"] = static () => static message => Is(message, MessageKind.Checksum) ? null : message,
        ["says what he sees three seconds late"] = static () => Hold(MessageKind.Checksum, late: 180),
        ["says what he sees five seconds late"] = static () => Hold(MessageKind.Checksum, late: 300),
    };

    private static bool Is(byte[] message, MessageKind kind) => message[0] == (byte)kind;

    /// <summary>Creates a filter that holds back messages of one kind, and sends them later in place of input messages. <c>late</c>: after how many input
    /// messages. <c>apart</c>: how many input messages later the next of them may be sent.</summary>
    private static Func<byte[], byte[]?> Hold(MessageKind kind, int late = 0, int apart = 1)
    {
        var held = new Queue<(int Due, byte[] Message)>();
        var inputs = 0;
        var next = 0;
        return message =>
        {
            if (Is(message, kind))
            {
                held.Enqueue((inputs + late, message));
                return null;
            }

            if (!Is(message, MessageKind.Input)) return message;
            inputs++;
            if (inputs < next || !held.TryPeek(out var first) || first.Due > inputs) return message;
            next = inputs + apart;
            return held.Dequeue().Message;
        };
    }
}
