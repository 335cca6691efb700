/*
 * Turns an asset's name into a 64-bit number, by which assets are then compared and looked up.
 */
using System.IO.Hashing;
using System.Runtime.InteropServices;
using System.Text;

namespace Draskel.Lockstep;

/// <summary>An asset's id: the hash of its name, so that every peer finds the same one.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly struct AssetGuid(long value) : IEquatable<AssetGuid>
{
    public readonly long Value = value;

    public static AssetGuid None => default;
    /// <summary>
    /// Zero stays reserved: AssetTable marks its free places with it, and AssetDatabase.Add refuses
    /// an asset that has it.
    /// </summary>
    public bool IsNone => Value == 0;

    /// <summary>
    /// Hashes the name's exact UTF-8 bytes, so upper and lower case matter.
    /// </summary>
    public static AssetGuid Of(string? name) =>
        string.IsNullOrEmpty(name) ? default : new(unchecked((long)XxHash3.HashToUInt64(Encoding.UTF8.GetBytes(name))));

    public bool Equals(AssetGuid other) => Value == other.Value;
    public override bool Equals(object? obj) => obj is AssetGuid other && Equals(other);
    public override int GetHashCode() => unchecked((int)Value ^ (int)(Value >> 32));
    public static bool operator ==(AssetGuid a, AssetGuid b) => a.Value == b.Value;
    public static bool operator !=(AssetGuid a, AssetGuid b) => a.Value != b.Value;
    /// <summary>
    /// Pads to 16 hex digits: 255 becomes 00000000000000ff.
    /// </summary>
    public override string ToString() => Value.ToString("x16");
}
