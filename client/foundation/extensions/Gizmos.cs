namespace Draskel.Client;

/// <summary>Lines in the world for developers. Each lasts one frame, and only debug builds show them.</summary>
public static class Gizmos
{
    public static void Draw(Color color, IEnumerable<Vector3> points)
    {
        if (!Device.DebugBuild) return;
        var line = new Line { Points = [.. points], Start = color, End = color };
        Scenes.Add(new Node("Gizmo") { line });
        line.Run(Vanish(line.Node));
    }

    private static IEnumerator<Wait> Vanish(Node node)
    {
        yield return Wait.Frame;
        node.Destroy();
    }
}
