/*
 * Feeds the content reader tables whose values can be read but wouldn't act as intended, and
 * checks that it names file, line and field for them. The tables go into a temporary copy of
 * steady content, because their entries build on others, such as pistol or blast, through "like".
 * Expected line numbers count within the raw strings below, so moving or wrapping entries changes
 * them.
 */
namespace Draskel.Simulation.Tests;

public sealed class TrapTests
{
    private const string Guns = """
        { "never": { "like": "pistol", "fireRate": 0 },
          "askew": { "like": "pistol", "emissionsAngle": 10 },
          "deadly": { "like": "pistol", "damage": 70 },
          "ghostly": { "like": "pistol", "targetsLayerMask": "PlayerHits" },
          "rushing": { "like": "pistol", "projectilePrefab": "rushing_bullet" },
          "wasted": { "like": "e_burst", "delayBetweenActions": 0.05 },
          "unseen": { "like": "e_pistol", "range": 12 },
          "sudden": { "like": "e_pistol", "anticipation": 0 } }
        """;

    /// <summary>
    /// 40 isn't a multiple of 3, as 13 * 3 = 39; the problem is reported for clipSize.
    /// </summary>
    private const string Rays = """
        { "uneven": { "like": "laser", "emissionsCountPerAction": 3, "clipSize": 40 } }
        """;

    private const string Prototypes = """
        { "rushing_bullet": { "like": "bullet", "Projectile": { "travelSpeed": 60 } },
          "brief": { "like": "blast", "DamageArea": { "duration": 0 } },
          "nowhere": { "like": "blast", "DamageArea": { "angle": 0 } },
          "late": { "like": "blast", "DamageArea": { "prewarm": false } },
          "hasty": { "like": "drone_bullet", "Projectile": { "speedModifierPercentageValue": 20 } },
          "unloaded": { "WeaponSlot": { "weaponInventoryItem": { "config": "e_pistol", "data": {
            "kind": "Weapon", "weapon": { "config": "e_pistol", "fireTimer": 1, "owner": "self" } } } } } }
        """;

    [Fact]
    public void Numbers_that_would_do_something_else_than_meant_are_told()
    {
        var folder = Directory.CreateTempSubdirectory("traps").FullName;
        try
        {
            // Must come first: the copy brings the folders, and WriteAllText creates files but no
            // directories.
            SteadyContent.CopyTo(folder);
            File.WriteAllText(Path.Combine(folder, "weapons/guns/traps.table.json"), Guns);
            File.WriteAllText(Path.Combine(folder, "weapons/rays/traps.table.json"), Rays);
            File.WriteAllText(Path.Combine(folder, "entities/traps.table.json"), Prototypes);

            var problems = GameContent.Read(folder, new DraskelGame()).Problems.Where(problem => problem.File.EndsWith("traps.table.json"));

            // Only the first folder of the path is kept, so guns and rays both read as weapons.
            // The last entry is the one from the rays.
            Assert.Equal(
                [
                    "entities 2 DamageArea.duration", "entities 3 DamageArea.angle", "entities 4 DamageArea.prewarm",
                    "entities 5 Projectile.speedModifierPercentageValue",
                    "entities 6 WeaponSlot.weaponInventoryItem.data.weapon.currentAmmo",
                    "weapons 1 fireRate", "weapons 2 emissionsAngle", "weapons 3 damage", "weapons 4 targetsLayerMask",
                    "weapons 5 projectilePrefab",
                    "weapons 6 delayBetweenActions", "weapons 7 range", "weapons 8 anticipation",
                    "weapons 1 clipSize",
                ],
                problems.Select(problem => $"{problem.File.Split('/')[0]} {problem.Line} {problem.Field}"));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
