namespace Draskel.Backend;

internal static class Broadcast
{
    /// To all at once. A receiver whose host has just died must not stop the others' mail.
    public static Task To<T>(IEnumerable<T> receivers, Func<T, Task> send) => Task.WhenAll(receivers.Select(async receiver =>
    {
        try { await send(receiver); }
        catch (Exception error) when (IsLost(error)) { }
    }));

    /// The grain's host is gone, or too busy.
    public static bool IsLost(Exception error) => error is TimeoutException or OrleansException;
}
