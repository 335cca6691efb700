namespace Draskel.Simulation;

public class DamageAreaConfig : Asset;
