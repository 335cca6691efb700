using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>A list in the form in which records of a frame store it: a handle, which <c>Frame.Heap</c> turns into a <c>FrameList</c>. 0: there is no
/// list.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct HeapList<T>(int handle) : IEquatable<HeapList<T>> where T : unmanaged
{
    public readonly int Handle = handle;

    public bool IsNone => Handle == 0;

    public bool Equals(HeapList<T> other) => Handle == other.Handle;
    public override bool Equals(object? obj) => obj is HeapList<T> other && Equals(other);
    public override int GetHashCode() => Handle;
    public static bool operator ==(HeapList<T> a, HeapList<T> b) => a.Handle == b.Handle;
    public static bool operator !=(HeapList<T> a, HeapList<T> b) => a.Handle != b.Handle;
}

/// <summary>A dictionary in the form in which records of a frame store it: a handle, which <c>Frame.Heap</c> turns into a <c>FrameDictionary</c>. It keeps the
/// order in which its keys were added.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct HeapDictionary<TKey, TValue>(int handle) where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged
{
    public readonly int Handle = handle;

    public bool IsNone => Handle == 0;
    public override int GetHashCode() => Handle;
}

[StructLayout(LayoutKind.Sequential)]
public struct HeapPair<TKey, TValue> where TKey : unmanaged where TValue : unmanaged
{
    public TKey Key;
    public TValue Value;
}
