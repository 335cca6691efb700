namespace Draskel.Backend;

internal static class Broadcast
{
    /// <summary>Sends to all receivers at once. One whose host has just died is skipped, so that the others still get their message.</summary>
    public static Task To<T>(IEnumerable<T> receivers, Func<T, Task> send) => Task.WhenAll(receivers.Select(async receiver =>
    {
        try { await send(receiver); }
        catch (Exception error) when (IsLost(error)) { }
    }));

    /// <summary>Whether the error means that the grain's host is gone, or too busy to answer.</summary>
    public static bool IsLost(Exception error) => error is TimeoutException or OrleansException;
}
