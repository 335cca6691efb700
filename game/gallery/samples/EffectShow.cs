/*
 * Lays out looping particle effects in a grid, seven to a row. The list is read from the public
 * fields of EffectLooks by reflection, so a look added there shows up here without a change, and
 * Build only turns list positions into places.
 */
using Draskel.Engine;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows the effects of <c>EffectLooks</c> again and again, each at its place in a grid.</summary>
internal static class EffectShow
{
    private const int Columns = 7;

    /// <summary>
    /// GetValue(null) and the cast need each public field to be static and of type EffectLook;
    /// another kind would throw while this class initialises. LootBeam and PickUp take a rarity, so
    /// they are methods that GetFields doesn't return, and are added by hand.
    /// </summary>
    private static readonly (string Name, EffectLook Look)[] Looks =
    [
        .. typeof(EffectLooks).GetFields().Select(field => (field.Name, (EffectLook)field.GetValue(null)!)),
        ("LootBeam", EffectLooks.LootBeam(Rarity.Legendary)), ("PickUp", EffectLooks.PickUp(Rarity.Rare)),
    ];

    [Scene("look/effects")]
    private static Node Build()
    {
        var root = new Node { Town.RaidCamera(default), new Node { new Landscape() } };
        // Entry 8, for example, is in column 1 of row 1: x = (1 - 3) * 2.9 = -5.8 and z = (1.3 -
        // 1) * 3.1 = .93.
        for (var i = 0; i < Looks.Length; i++)
            root.Add(new Node(Looks[i].Name)
            {
                LocalPosition = new((i % Columns - 3) * 2.9f, Height(Looks[i].Name), (1.3f - i / Columns) * 3.1f),
                LocalEuler = new(0, 150, 0),
                Components = { new ParticleEffect { Look = Looks[i].Look, Loop = true, PlayWhenEnabled = true } },
            });
        return root;
    }

    /// <summary>
    /// Names are matched as text against the field names, so renaming a look in EffectLooks
    /// silently drops it to the ground.
    /// </summary>
    private static float Height(string name) => name switch
    {
        "Stunned" => 1.8f,
        "MuzzleFlash" or "MuzzleSmoke" or "Hit" or "ArmorDamage" or "Electrified" or "Fuse" or "VulnerabilityProc" => 1,
        _ => 0,
    };
}
