using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Draskel.Online;

/// They step the raids of all relays in this program, and wait for whoever sends ticks or answers players.
internal static partial class RaidThreads
{
    private static readonly BlockingCollection<Task> Waiting = [];

    static RaidThreads()
    {
        for (var left = Environment.ProcessorCount; left > 0; left--)
            new Thread(Work) { Name = "Raids", IsBackground = true, Priority = ThreadPriority.BelowNormal }.Start();
    }

    public static Task Run(Action work)
    {
        var task = new Task(work);
        Waiting.Add(task);
        return task;
    }

    private static void Work()
    {
        // There the runtime knows no priorities, and this is meant for the calling thread alone.
        if (OperatingSystem.IsLinux()) _ = GiveWay(by: 5);
        foreach (var task in Waiting.GetConsumingEnumerable()) task.RunSynchronously();
    }

    [LibraryImport("libc", EntryPoint = "nice")]
    private static partial int GiveWay(int by);
}
