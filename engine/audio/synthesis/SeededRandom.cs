namespace Draskel.Engine.Audio.Synthesis;

/// <summary>Random numbers that are the same for the same seed on every machine.</summary>
public sealed class SeededRandom
{
    private uint _state;

    public SeededRandom(string seed)
    {
        _state = 2166136261;
        foreach (var letter in seed) _state = (_state ^ letter) * 16777619;
        _state |= 1;
    }

    /// <summary>A random number from -1 to 1.</summary>
    public float Swing()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return (int)_state / (float)int.MaxValue;
    }

    public double Between(double low, double high) => low + (high - low) * (Swing() + 1) / 2;

    /// <summary>Returns <c>value</c>, changed at random by at most the share <c>spread</c>.</summary>
    public double Near(double value, double spread = .05) => value * (1 + spread * Swing());
}
