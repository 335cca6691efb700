using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Draskel.Online;

/// <summary>Lets a thread sleep for a millisecond or a few. On Windows, <c>Thread.Sleep</c> wakes up to 16 ms late, which is a whole tick.</summary>
internal sealed partial class ShortSleep : WaitHandle
{
    private const uint HighResolution = 2, AllAccess = 0x1F0003;

    public ShortSleep()
    {
        if (OperatingSystem.IsWindows()) SafeWaitHandle = new SafeWaitHandle(CreateTimer(0, 0, HighResolution, AllAccess), ownsHandle: true);
    }

    public void For(TimeSpan time)
    {
        // There is no timer on other systems, whose threads wake in time, nor on the oldest Windows 10. A time below zero counts from now on.
        if (SafeWaitHandle.IsInvalid || !SetTimer(SafeWaitHandle, -time.Ticks, 0, 0, 0, false)) Thread.Sleep(time);
        else WaitOne();
    }

    [LibraryImport("kernel32.dll", EntryPoint = "CreateWaitableTimerExW")]
    private static partial nint CreateTimer(nint security, nint name, uint flags, uint access);

    [LibraryImport("kernel32.dll", EntryPoint = "SetWaitableTimer")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool SetTimer(SafeWaitHandle timer, in long due, int period, nint whenDue, nint state, [MarshalAs(UnmanagedType.Bool)] bool wakesMachine);
}
