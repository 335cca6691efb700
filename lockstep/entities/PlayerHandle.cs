using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>Refers to a player by his slot. Slot 0 is stored as 1, so that a handle of zeros means no player.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct PlayerHandle : IEquatable<PlayerHandle>
{
    public readonly int Raw;

    private PlayerHandle(int raw) => Raw = raw;

    public static PlayerHandle None => default;
    public static PlayerHandle OfSlot(int slot) => new(slot + 1);

    /// <summary>-1 for no player.</summary>
    public int Slot => Raw - 1;
    public bool IsNone => Raw == 0;

    public bool Equals(PlayerHandle other) => Raw == other.Raw;
    public override bool Equals(object? obj) => obj is PlayerHandle other && Equals(other);
    public override int GetHashCode() => Raw;
    public static bool operator ==(PlayerHandle a, PlayerHandle b) => a.Raw == b.Raw;
    public static bool operator !=(PlayerHandle a, PlayerHandle b) => a.Raw != b.Raw;
    public override string ToString() => IsNone ? "none" : $"player {Slot}";
}
