/*
 * Declares an asset type that adds no members to `Asset`.
 */
namespace Draskel.Simulation;

public class BulletHellPatternConfig : Asset;
