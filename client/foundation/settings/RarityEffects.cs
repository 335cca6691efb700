/*
 * Offers a beam, a pick-up effect and a trail for each value of RarityLook, under names such as
 * "LootBeam/" followed by the rarity. Only the names are made during the enumeration: each node is
 * built when its function is called.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The templates that the settings name for each rarity.</summary>
internal static class RarityEffects
{
    [Templates]
    private static IEnumerable<(string, Func<Node>)> All()
    {
        foreach (var rarity in Enum.GetValues<RarityLook>())
        {
            // Each pass of the loop has its own rarity variable, so a function that is called
            // later still builds the look of its own rarity.
            yield return ($"LootBeam/{rarity}", () => new("Loot beam")
            {
                new ParticleEffect { Look = EffectLooks.LootBeam(rarity), Loop = true, PlayWhenEnabled = true },
            });
            yield return ($"PickUp/{rarity}", () => new("Pick-up") { new ParticleEffect { Look = EffectLooks.PickUp(rarity) } });
            yield return ($"LootTrail/{rarity}", () => new("Loot trail")
            {
                new Trail { Material = new() { Blend = Blend.Transparent, ["_BaseColor"] = rarity.Border() }, Adds = .3f },
            });
        }
    }
}
