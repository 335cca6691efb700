/*
 * Starts the barrel's countdown from zero, so an earlier count can't shorten it.
 */
namespace Draskel.Simulation;

public partial struct ExplosiveBarrel
{
    public void StartExploding() => (HasStartedExploding, ExplosionBuildUpTimer) = (true, 0);
}
