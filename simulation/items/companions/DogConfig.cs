/*
 * Makes dogs items of the type Drone, without settings of their own.
 */
namespace Draskel.Simulation;

[AssetFolder("dogs"), ByName]
public class DogConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Drone;
}
