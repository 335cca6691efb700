/*
 * Reports references from tables, waves and modifiers to prototypes that have no `EnemyPrototype`.
 */
namespace Draskel.Generation;

internal static class EnemyNames
{
    public static void CheckEnemies(this CheckReport report, string field, params IEnumerable<AssetRefEntityPrototype> enemies)
    {
        foreach (var name in enemies.Select(enemy => report.Assets.Find<EntityPrototype>(enemy.Id)))
        {
            // A reference that finds no prototype at all is passed over here.
            if (name is { } thing && thing.Find<EnemyPrototype>() == null) report.Problem(field, $"names \"{thing.Name}\", which is no enemy.");
        }
    }
}
