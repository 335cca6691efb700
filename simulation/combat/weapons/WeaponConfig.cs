namespace Draskel.Simulation;

public class WeaponConfig : ItemConfig;
