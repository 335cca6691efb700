namespace Draskel.Client;

/// <summary>A template for each row of enemyLooks.json, named after the enemy's prototype.</summary>
public static class EnemyTemplates
{
    public static Dictionary<string, EnemyLook> Looks => Content.Asset<Dictionary<string, EnemyLook>>("enemyLooks");

    /// <summary>The class that shows an enemy. Null: there is no such view.</summary>
    public static Type? ViewOf(EnemyLook look) =>
        typeof(EnemyView).Assembly.GetType($"{typeof(EnemyView).Namespace}.{look.View}") is { IsAbstract: false } kind
        && kind.IsAssignableTo(typeof(EnemyView)) ? kind : null;

    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() => Looks.Select(row => (row.Key, (Func<Node>)(() => Build(row.Value))));

    private static Node Build(EnemyLook look)
    {
        var body = new EnemyBody(look);
        var kind = ViewOf(look) ?? throw new InvalidDataException($"enemyLooks.json: there is no view \"{look.View}\".");
        body.Root.Add((EnemyView)Activator.CreateInstance(kind, body)!);
        return body.Root;
    }
}
