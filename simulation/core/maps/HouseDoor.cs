namespace Draskel.Simulation;

/// <summary>A passage through a house's wall: a character that walks into one end appears at the other.</summary>
internal readonly record struct HouseDoor(FixedVector2 Outside, FixedVector2 Inside)
{
    /// <summary>The radius of each end of the passage. Bots keep farther away than this, so that they don't touch an end by accident.</summary>
    public static readonly Fixed Radius = Fixed.Half;

    /// <summary>How far the ends lie from the wall's outer face.</summary>
    private const int StepOut = 1;
    private static readonly Fixed StepIn = Fixed.Ratio(14, 10);

    public static IEnumerable<HouseDoor> Of(MapDefinition.House house) => house.Doors.Select(side =>
    {
        var way = side switch
        {
            'N' => new FixedVector2(0, 1),
            'S' => new FixedVector2(0, -1),
            'E' => new FixedVector2(1, 0),
            _ => new FixedVector2(-1, 0),
        };
        var toWall = way.X == 0 ? house.Depth / 2 : house.Width / 2;
        var centre = new FixedVector2(house.X, house.Z);
        return new HouseDoor(centre + way * (toWall + StepOut), centre + way * (toWall - StepIn));
    });
}
