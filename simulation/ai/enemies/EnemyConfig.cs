namespace Draskel.Simulation;

public class EnemyConfig : Asset;
