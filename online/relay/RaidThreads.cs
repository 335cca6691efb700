using System.Collections.Concurrent;
using System.Net;
using System.Runtime.InteropServices;

namespace Draskel.Online;

/// <summary>Threads that step the raids of all relays in this program. They give way to the threads that send ticks or answer players. Networks take turns: one with
/// many raids holds up its own, and nobody else's.</summary>
internal static partial class RaidThreads
{
    /// <summary>The work that waits, by network. No queue is empty.</summary>
    private static readonly Dictionary<IPAddress, Queue<Task>> Waiting = [];

    /// <summary>The order in which the networks take turns. Each network in <c>Waiting</c> is listed once.</summary>
    private static readonly BlockingCollection<IPAddress> Turns = [];

    static RaidThreads()
    {
        for (var left = Environment.ProcessorCount; left > 0; left--)
            new Thread(Work) { Name = "Raids", IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();
    }

    public static Task Run(IPAddress network, Action work)
    {
        var task = new Task(work);
        lock (Waiting)
        {
            if (!Waiting.TryGetValue(network, out var tasks))
            {
                Waiting.Add(network, tasks = []);
                Turns.Add(network);
            }

            tasks.Enqueue(task);
        }

        return task;
    }

    private static void Work()
    {
        // On Linux the runtime ignores thread priorities, so the system's `nice` lowers this thread's priority. On Linux it affects only the calling thread.
        if (OperatingSystem.IsLinux()) _ = GiveWay(by: 5);
        foreach (var network in Turns.GetConsumingEnumerable()) TakeNext(network).RunSynchronously();
    }

    private static Task TakeNext(IPAddress network)
    {
        lock (Waiting)
        {
            var tasks = Waiting[network];
            var next = tasks.Dequeue();
            if (tasks.Count > 0) Turns.Add(network);
            else Waiting.Remove(network);
            return next;
        }
    }

    [LibraryImport("libc", EntryPoint = "nice")]
    private static partial int GiveWay(int by);
}
