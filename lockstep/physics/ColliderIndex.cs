using System.Numerics;
using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Finds the colliders that a query may concern. It keeps a copy of where the entities are, which is faster to search.
/// <para>No query misses a change. In each tick, the systems run one after the other: each has its turn. During its turn, a system can only write to components
/// to which it got a reference in the same turn, and these are read again for each query. Outside of turns, old references may still be in use, so the copy is
/// made again for every query.</para></summary>
internal sealed unsafe class ColliderIndex(Frame frame)
{
    private const int Words = Frame.MaxEntities / 64;

    private readonly ColliderTable _copy = new(Words);

    /// <summary>Entities to whose transform or collider a system got a reference in this turn. Either may change at any time.</summary>
    private readonly ulong[] _given = new ulong[Words];
    private readonly ulong[] _changed = new ulong[Words];

    /// <summary>Entities to whose transform or collider other code got a reference outside of turns. The code may keep that reference for good.</summary>
    private readonly ulong[] _lent = new ulong[Words];
    private bool _isInTurn;
    private bool _isCopied;

    /// <summary>How many words of 64 entities are searched. No entity behind them has a collider.</summary>
    private int _words;

    private int[] _found = new int[Frame.MaxEntities];

    /// <summary>Called when code gets a reference to the entity's transform or collider.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Give(int entity) => _given[entity >> 6] |= 1UL << entity;

    /// <summary>Called when the entity's transform or collider is set to a value. The caller keeps no reference to it. Within a turn it counts as given all the
    /// same: queries then read the entity itself.</summary>
    public void Set(int entity)
    {
        if (_isInTurn) Give(entity);
        else _changed[entity >> 6] |= 1UL << entity;
    }

    /// <summary>The entity gets a collider.</summary>
    public void Admit(int entity)
    {
        Set(entity);
        _words = Math.Max(_words, (entity >> 6) + 1);
    }

    public void BeginTurn()
    {
        if (!_isInTurn)
        {
            _isInTurn = true;
            for (var word = 0; word < Words; word++) _given[word] |= _lent[word] |= _given[word];
        }

        TakeBack();
    }

    public void EndTurns()
    {
        _isInTurn = false;
        TakeBack();
    }

    /// <summary>Called when the session has been prepared. References that were used to prepare it aren't used any more.</summary>
    public void Begin()
    {
        Array.Clear(_given);
        Array.Clear(_lent);
        Forget();
    }

    /// <summary>Called when the frame's whole state was replaced.</summary>
    public void Forget() => _isCopied = false;

    /// <summary>The numbers of colliders that may be near the line between two points: entities by their index, then parts of the map, whose numbers follow
    /// those of all entities. Valid until the next call.</summary>
    public ReadOnlySpan<int> Find(FixedVector3 from, FixedVector3 to, Fixed distance, in QueryFilter filter)
    {
        var box = new QueryBounds(from, to, distance);
        var count = 0;
        if (filter.OfEntities != 0) FindEntities(box, filter, ref count);
        if (filter.OfMap != 0 && frame.StaticColliders is { } map)
        {
            if (_found.Length < Frame.MaxEntities + map.All.Length) Array.Resize(ref _found, Frame.MaxEntities + map.All.Length);
            map.Find(box, filter.OfMap, _found, ref count);
        }

        return _found.AsSpan(0, count);
    }

    /// <summary>Marks the entities to which references were given as changed, so that they are copied again.</summary>
    private void TakeBack()
    {
        var words = frame.WordsWithEntities;
        for (var word = 0; word < words; word++) _changed[word] |= _given[word];
        Array.Clear(_given, 0, words);
    }

    private void FindEntities(in QueryBounds box, in QueryFilter filter, ref int count)
    {
        if (!_isInTurn || !_isCopied) MarkAll();
        for (var word = 0; word < _words; word++)
        {
            if ((_changed[word] & ~_given[word]) != 0) CopyChanged(word);
        }

        var kinds = filter.OfEntities & _copy.UsedKinds;
        for (var word = 0; word < _words; word++)
        {
            var here = frame.OwnersAt<PhysicsCollider3D>(word) & frame.OwnersAt<Transform3D>(word);
            var given = _given[word] & here;
            var near = _copy.Touching(box, word, _copy.OfKinds(kinds, word) & here & ~given);
            if (given != 0) near |= Wanted(given, word, filter);
            for (; near != 0; near &= near - 1) _found[count++] = (word * 64) + BitOperations.TrailingZeroCount(near);
        }
    }

    /// <summary>Which of the given entities fit the query. This reads their present components, and doesn't look at where they are.</summary>
    private ulong Wanted(ulong given, int word, in QueryFilter filter)
    {
        var colliders = frame.PageAt<PhysicsCollider3D>(word);
        var wanted = 0UL;
        for (; given != 0; given &= given - 1)
        {
            var place = BitOperations.TrailingZeroCount(given);
            if (filter.Wants(colliders[place])) wanted |= 1UL << place;
        }

        return wanted;
    }

    /// <summary>Marks all entities as changed, so that the copy is made again.</summary>
    private void MarkAll()
    {
        _words = 0;
        for (var word = 0; word < Words; word++)
        {
            _changed[word] = ulong.MaxValue;
            if (frame.OwnersAt<PhysicsCollider3D>(word) != 0) _words = word + 1;
        }

        if (!_isInTurn)
        {
            for (var word = 0; word < Words; word++) _lent[word] |= _given[word];
            Array.Clear(_given);
        }

        _isCopied = _isInTurn;
    }

    private void CopyChanged(int word)
    {
        var here = frame.OwnersAt<PhysicsCollider3D>(word) & frame.OwnersAt<Transform3D>(word);
        var colliders = frame.PageAt<PhysicsCollider3D>(word);
        var transforms = frame.PageAt<Transform3D>(word);
        var left = _changed[word] & ~_given[word];
        _changed[word] &= _given[word];
        for (; left != 0; left &= left - 1)
        {
            var place = BitOperations.TrailingZeroCount(left);
            if ((here & (1UL << place)) == 0 || colliders[place].Disabled)
            {
                _copy.Remove((word * 64) + place);
                continue;
            }

            ref readonly var collider = ref colliders[place];
            ref readonly var position = ref transforms[place].Position;
            var reach = BroadPhaseCast.ReachOf(collider.Shape);
            _copy.Put((word * 64) + place, QueryFilter.KindOf(collider.Layer, collider.IsTrigger),
                position.X.Raw, position.Z.Raw, reach, reach);
        }
    }
}
