/*
 * Builds the reach from the area's current values at each access.
 */
namespace Draskel.Simulation;

public partial struct HealingArea
{
    internal readonly AreaReach AreaReach => new(Radius, Extents, Angle, EmissionPointRadius);
}
