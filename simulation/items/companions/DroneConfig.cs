namespace Draskel.Simulation;

public class DroneConfig : ItemConfig
{
    public bool CanPickUpCoins { get; init; }
}
