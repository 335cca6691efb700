namespace Draskel.Lockstep;

/// A map's colliders, sorted into square cells of the ground. Made once for each map and shared by all frames.
internal sealed class StaticGrid
{
    private const int SmallestCell = 2 + Fixed.FractionBits;
    private const int MostCells = 512;

    /// Every collider is entered with this margin, so that rounding can't push a hit into a cell that doesn't know of it.
    private const long Margin = 1 << 10;

    private readonly int _cellBits = SmallestCell;
    private readonly int _layers;
    private readonly long _originX;
    private readonly long _originZ;
    private readonly int _columns;
    private readonly int _rows;

    private readonly Cells _alongX;
    private readonly Cells _alongZ;

    /// What each collider covers of the ground.
    private readonly (long X, long Z, long Radius)[] _circles;

    public StaticGrid(StaticCollider[] colliders)
    {
        Colliders = colliders;
        Shapes = [.. colliders.Select(collider => new PlacedShape(collider))];
        InitiallyOff = new ulong[(colliders.Length + 63) / 64];
        for (var i = 0; i < colliders.Length; i++)
        {
            if (!colliders[i].Enabled) InitiallyOff[i >> 6] |= 1UL << i;
        }

        _circles = [.. Shapes.Select(shape => (shape.Centre.X.Raw, shape.Centre.Z.Raw, shape.Reach.XOZ.Length.Raw))];
        var solid = Enumerable.Range(0, colliders.Length).Where(i => !Shapes[i].IsEmpty).ToArray();
        if (solid.Length > 0)
        {
            _originX = solid.Min(i => Bounds(i).MinX);
            _originZ = solid.Min(i => Bounds(i).MinZ);
            var width = solid.Max(i => Bounds(i).MaxX) - _originX;
            var depth = solid.Max(i => Bounds(i).MaxZ) - _originZ;
            while (Math.Max(width, depth) >> _cellBits >= MostCells) _cellBits++;
            _columns = (int)(width >> _cellBits) + 1;
            _rows = (int)(depth >> _cellBits) + 1;
        }

        _alongX = new Cells(_columns, _rows);
        _alongZ = new Cells(_rows, _columns);
        foreach (var i in solid) _layers |= 1 << colliders[i].Layer;
        foreach (var isCounting in (ReadOnlySpan<bool>)[true, false])
        {
            foreach (var i in solid)
            {
                var bounds = Bounds(i);
                var entry = new Entry(i, colliders[i].Layer, colliders[i].IsTrigger);
                for (var row = Cell(bounds.MinZ - _originZ); row <= Cell(bounds.MaxZ - _originZ); row++)
                {
                    for (var column = Cell(bounds.MinX - _originX); column <= Cell(bounds.MaxX - _originX); column++)
                    {
                        _alongX.Enter(column, row, entry, isCounting);
                        _alongZ.Enter(row, column, entry, isCounting);
                    }
                }
            }
        }
    }

    public StaticCollider[] Colliders { get; }
    public PlacedShape[] Shapes { get; }
    public ulong[] InitiallyOff { get; }

    /// Whether the map has anything on the asked layers.
    public bool HasAny(in QueryFilter filter) => (filter.Mask & _layers) != 0;

    /// A first look from above.
    public bool IsPassed(int index, in Course course)
    {
        ref readonly var circle = ref _circles[index];
        return course.Passes(circle.X, circle.Z, circle.Radius);
    }

    /// The cells that a sphere passes when it is moved along the line, nearest columns first.
    public Walk Along(in CastLine line, Fixed radius) => new(this, line, radius.Raw + Margin);

    /// The cells around a point.
    public Walk Around(FixedVector3 centre, Fixed reach) => new(this, new CastLine(centre, default, 0), reach.Raw);

    private int Cell(long place) => (int)(place >> _cellBits);

    private (long MinX, long MaxX, long MinZ, long MaxZ) Bounds(int index)
    {
        var (centre, reach) = (Shapes[index].Centre, Shapes[index].Reach);
        return (centre.X.Raw - reach.X.Raw - Margin, centre.X.Raw + reach.X.Raw + Margin,
            centre.Z.Raw - reach.Z.Raw - Margin, centre.Z.Raw + reach.Z.Raw + Margin);
    }

    /// A collider as a cell lists it: what most queries refuse it for stands beside its number.
    public readonly struct Entry(int index, int layer, bool isTrigger)
    {
        public readonly int Index = index;
        public readonly int LayerBit = 1 << layer;
        public readonly bool IsTrigger = isTrigger;
    }

    /// What stands in the cells, in lanes of neighbouring ones, so that a line reads each lane's part in one go.
    private sealed class Cells(int lanes, int length)
    {
        private readonly int[] _starts = new int[(lanes * length) + 2];
        private Entry[] _entries = [];

        public int Lanes { get; } = lanes;
        public int Length { get; } = length;

        /// Everything is entered twice: first to learn how many there are in each cell, then for good.
        public void Enter(int lane, int place, Entry entry, bool isCounting)
        {
            var cell = (lane * Length) + place;
            if (isCounting)
            {
                _starts[cell + 2]++;
                return;
            }

            if (_entries.Length == 0)
            {
                for (var i = 1; i < _starts.Length; i++) _starts[i] += _starts[i - 1];
                _entries = new Entry[_starts[^1]];
            }

            // While they fill, each start stands at its cell's next free place, one cell early.
            _entries[_starts[cell + 1]++] = entry;
        }

        public ReadOnlySpan<Entry> Between(int lane, int first, int last)
        {
            var cell = lane * Length;
            var start = _starts[cell + first];
            return _entries.AsSpan(start, _starts[cell + last + 1] - start);
        }
    }

    /// Goes from lane to lane along the line's longer side on the ground. In each, the line stays within few cells.
    public ref struct Walk
    {
        private readonly Cells _cells;
        private readonly int _cellBits;
        private readonly long _radius;
        private readonly long _start;
        private readonly long _direction;
        private readonly int _step;

        /// Half of what the line and its sphere cover of a lane.
        private readonly long _halfWidth;

        /// How far to the side the line is in the middle of the lane, and how much that changes from lane to lane.
        private long _aside;
        private readonly long _drift;

        private int _lane;
        private int _lastLane;

        internal Walk(StaticGrid grid, scoped in CastLine line, long radius)
        {
            var isAlongX = Math.Abs(line.Direction.X) >= Math.Abs(line.Direction.Z);
            var (x, z) = (line.Start.X.Raw - grid._originX, line.Start.Z.Raw - grid._originZ);
            (_cells, _start, var startAside, _direction, var aside) = isAlongX
                ? (grid._alongX, x, z, line.Direction.X, line.Direction.Z)
                : (grid._alongZ, z, x, line.Direction.Z, line.Direction.X);
            _cellBits = grid._cellBits;
            _radius = radius;
            _step = _direction < 0 ? -1 : 1;

            var slope = _direction == 0 ? 0 : (aside << FixedMath.FineBits) / _direction;
            var cell = 1L << _cellBits;
            _drift = (_step * cell * slope) >> FixedMath.FineBits;
            _halfWidth = ((Math.Abs(slope) * ((cell / 2) + radius)) >> FixedMath.FineBits) + radius;

            _lane = (int)Math.Clamp((_start - (_step * radius)) >> _cellBits, -1, _cells.Lanes);
            if (_step > 0) _lane = Math.Max(_lane, 0);
            else _lane = Math.Min(_lane, _cells.Lanes - 1);
            var middle = (_lane * cell) + (cell / 2);
            _aside = startAside + ((middle - _start) * slope >> FixedMath.FineBits) - _drift;
            _lane -= _step;
            _lastLane = _step > 0 ? _cells.Lanes - 1 : 0;
            StopAt(line.Length);
        }

        public ReadOnlySpan<Entry> Current { get; private set; }

        /// Nothing farther along the line matters any more.
        public void StopAt(long distance)
        {
            var end = _start + (_direction * distance >> (FixedMath.FineBits + CastLine.Finer));
            var last = (int)Math.Clamp((end + (_step * _radius)) >> _cellBits, -1, _cells.Lanes);
            _lastLane = _step > 0 ? Math.Min(last, _lastLane) : Math.Max(last, _lastLane);
        }

        public bool MoveNext()
        {
            while (_step > 0 ? _lane < _lastLane : _lane > _lastLane)
            {
                _lane += _step;
                _aside += _drift;
                var first = Math.Max(0, (_aside - _halfWidth) >> _cellBits);
                var last = Math.Min(_cells.Length - 1, (_aside + _halfWidth) >> _cellBits);
                if (first > last) continue;
                Current = _cells.Between(_lane, (int)first, (int)last);
                return true;
            }

            return false;
        }
    }
}
