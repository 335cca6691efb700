namespace Draskel.Simulation;

public class ProjectileConfig : Asset;
