namespace Draskel.Simulation;

/// What a character wears in its two slots for passive items; none where a slot is empty.
internal readonly record struct PassivePair(PassiveItemConfig? First, PassiveItemConfig? Second)
{
    public Enumerator GetEnumerator() => new(this);

    public struct Enumerator(PassivePair pair)
    {
        private int _at;

        public readonly PassiveItemConfig? Current => _at == 1 ? pair.First : pair.Second;

        public bool MoveNext() => ++_at <= 2;
    }
}
