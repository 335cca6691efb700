/*
 * Gives outfits their item type; the rest comes from ItemConfig.
 */
namespace Draskel.Simulation;

[AssetFolder("outfits")]
public class OutfitConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Outfit;
}
