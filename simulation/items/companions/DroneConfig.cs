namespace Draskel.Simulation;

[AssetFolder("drones")]
public class DroneConfig : ItemConfig
{
    public bool CanPickUpCoins { get; init; }
}
