namespace Draskel.Lockstep;

/// A number with 16 fraction bits, the same on every machine.
public readonly partial struct Fixed(long raw)
{
    public readonly long Raw = raw;
}
