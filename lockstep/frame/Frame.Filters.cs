using System.Numerics;
using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

public sealed unsafe partial class Frame
{
    /// <summary>Every living entity, lowest index first. Entities made after the pass began aren't visited.</summary>
    public EntityPass Each() => new(this, _alive, _alive, _alive, _alive);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public EntityPass Each<T>() where T : unmanaged, IComponent<T> => new(this, Owners<T>(), _alive, _alive, _alive);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public EntityPass Each<T1, T2>() where T1 : unmanaged, IComponent<T1> where T2 : unmanaged, IComponent<T2> =>
        new(this, Owners<T1>(), Owners<T2>(), _alive, _alive);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public EntityPass Each<T1, T2, T3>()
        where T1 : unmanaged, IComponent<T1> where T2 : unmanaged, IComponent<T2> where T3 : unmanaged, IComponent<T3> =>
        new(this, Owners<T1>(), Owners<T2>(), Owners<T3>(), _alive);

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public EntityPass Each<T1, T2, T3, T4>()
        where T1 : unmanaged, IComponent<T1> where T2 : unmanaged, IComponent<T2>
        where T3 : unmanaged, IComponent<T3> where T4 : unmanaged, IComponent<T4> =>
        new(this, Owners<T1>(), Owners<T2>(), Owners<T3>(), Owners<T4>());

    private ulong* Owners<T>() where T : unmanaged, IComponent<T> => _owners + (T.TypeIndex * Words);

    /// <summary>A loop over entities. Loops may be nested, and entities may be created and destroyed during a loop.</summary>
    public struct EntityPass
    {
        private readonly ulong* _a;
        private readonly ulong* _b;
        private readonly ulong* _c;
        private readonly ulong* _d;
        private readonly ulong* _alive;
        private readonly ulong* _wordsInUse;
        private readonly int* _stamps;
        private readonly int* _versions;
        private readonly int _newest;
        private int _word;
        private ulong _ahead;

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        internal EntityPass(Frame frame, ulong* a, ulong* b, ulong* c, ulong* d)
        {
            _a = a;
            _b = b;
            _c = c;
            _d = d;
            _alive = frame._alive;
            _wordsInUse = frame._wordsInUse;
            _stamps = frame._stamps;
            _versions = frame._versions;
            _newest = frame._head->Creations;
            _ahead = ulong.MaxValue;
        }

        public EntityHandle Current { get; private set; }

        public readonly EntityPass GetEnumerator() => this;

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public bool MoveNext()
        {
            while (true)
            {
                // These bits are read again for every entity: the loop's body may have destroyed entities, or removed components from them.
                var bits = _a[_word] & _b[_word] & _c[_word] & _d[_word] & _ahead;
                if (bits == 0)
                {
                    var words = InUse(_a) & InUse(_b) & InUse(_c) & InUse(_d) & (ulong.MaxValue << _word << 1);
                    if (words == 0) return false;
                    _word = BitOperations.TrailingZeroCount(words);
                    _ahead = ulong.MaxValue;
                    continue;
                }

                var bit = BitOperations.TrailingZeroCount(bits);
                _ahead = ulong.MaxValue << bit << 1;
                var index = (_word * 64) + bit;
                if (_stamps[index] > _newest) continue;

                Current = new EntityHandle(index, _versions[index]);
                return true;
            }
        }

        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        private readonly ulong InUse(ulong* set) => _wordsInUse[(set - _alive) >> 6];
    }
}
