namespace Draskel.Simulation;

[AssetFolder("drones"), ByName]
public class DroneConfig : ItemConfig
{
    public bool CanPickUpCoins { get; init; }
}
