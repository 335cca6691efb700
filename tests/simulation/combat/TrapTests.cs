namespace Draskel.Simulation.Tests;

public sealed class TrapTests
{
    private const string Guns = """
        { "never": { "Like": "pistol", "FireRate": 0 },
          "askew": { "Like": "pistol", "EmissionsAngle": 10 },
          "deadly": { "Like": "pistol", "Damage": 70 },
          "ghostly": { "Like": "pistol", "TargetsLayerMask": "PlayerHits" },
          "rushing": { "Like": "pistol", "ProjectilePrefab": "rushing_bullet" },
          "wasted": { "Like": "e_burst", "DelayBetweenActions": 0.05 },
          "unseen": { "Like": "e_pistol", "Range": 12 },
          "sudden": { "Like": "e_pistol", "Anticipation": 0 } }
        """;

    private const string Rays = """
        { "uneven": { "Like": "laser", "EmissionsCountPerAction": 3, "ClipSize": 40 } }
        """;

    private const string Prototypes = """
        { "rushing_bullet": { "Like": "bullet", "Projectile": { "TravelSpeed": 60 } },
          "brief": { "Like": "blast", "DamageArea": { "Duration": 0 } },
          "nowhere": { "Like": "blast", "DamageArea": { "Angle": 0 } },
          "late": { "Like": "blast", "DamageArea": { "Prewarm": false } },
          "hasty": { "Like": "drone_bullet", "Projectile": { "SpeedModifierPercentageValue": 20 } },
          "unloaded": { "WeaponSlot": { "WeaponInventoryItem": { "Config": "e_pistol", "Data": {
            "_field_used_": "WEAPON", "Weapon": { "Config": "e_pistol", "FireTimer": 1, "Owner": "self" } } } } } }
        """;

    [Fact]
    public void Numbers_that_would_do_something_else_than_meant_are_told()
    {
        var folder = Directory.CreateTempSubdirectory("traps").FullName;
        try
        {
            string[] known =
            [
                "weapons", "projectiles", "entities/projectiles.table.json", "entities/areas.table.json",
                "entities/characters.table.json",
            ];
            foreach (var name in known) Copy(name, folder);
            File.WriteAllText(Path.Combine(folder, "weapons/guns/traps.table.json"), Guns);
            File.WriteAllText(Path.Combine(folder, "weapons/rays/traps.table.json"), Rays);
            File.WriteAllText(Path.Combine(folder, "entities/traps.table.json"), Prototypes);

            var problems = GameContent.Read(folder, new DraskelGame()).Problems.Where(problem => problem.File.EndsWith("traps.table.json"));

            Assert.Equal(
                [
                    "entities 2 DamageArea.Duration", "entities 3 DamageArea.Angle", "entities 4 DamageArea.Prewarm",
                    "entities 5 Projectile.SpeedModifierPercentageValue",
                    "entities 6 WeaponSlot.WeaponInventoryItem.Data.Weapon.CurrentAmmo",
                    "weapons 1 FireRate", "weapons 2 EmissionsAngle", "weapons 3 Damage", "weapons 4 TargetsLayerMask",
                    "weapons 5 ProjectilePrefab",
                    "weapons 6 DelayBetweenActions", "weapons 7 Range", "weapons 8 Anticipation",
                    "weapons 1 ClipSize",
                ],
                problems.Select(problem => $"{problem.File.Split('/')[0]} {problem.Line} {problem.Field}"));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Copy(string name, string folder)
    {
        var source = Path.Combine(GameContent.Folder, name);
        var files = File.Exists(source) ? [source] : Directory.GetFiles(source, "*.json", SearchOption.AllDirectories);
        foreach (var file in files)
        {
            var target = Path.Combine(folder, Path.GetRelativePath(GameContent.Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
    }
}
