/*
 * Makes drones items of the type Drone, with a coin setting.
 */
namespace Draskel.Simulation;

[AssetFolder("drones"), ByName]
public class DroneConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Drone;
    public bool CanPickUpCoins { get; init; }
}
