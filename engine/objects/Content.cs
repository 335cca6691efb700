using System.Numerics;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Builds templates by their names, and reads designers' values.</summary>
public static class Content
{
    /// <summary>Where designers' data lies.</summary>
    public static string Folder { get; set; } = GameContent.Folder;

    /// <summary>The names of all templates.</summary>
    public static IEnumerable<string> Templates => TemplateRegistry.Builders.Keys;

    /// <summary>Builds a template and puts it into the scene, below <c>parent</c> or as a root of the active scene. When this returns, the components on its
    /// active nodes are created and enabled. Position and rotation are the world's.</summary>
    public static Node New(string name, Node? parent = null, Vector3? position = null, Quaternion? rotation = null) =>
        Scenes.Place(Build(name), parent, position, rotation);

    /// <summary>Builds a template without putting it into a scene, for templates that contain others.</summary>
    public static Node Build(string name) => TemplateRegistry.Find(name) is { } template
        ? Make(template)
        : throw new ArgumentException($"There is no template \"{name}\". Mark the method that builds it with [Template(\"{name}\")].");

    /// <summary>Runs a function that builds a node, and remembers the function in the node, so that <c>Copy</c> can make more such nodes, for example the cells
    /// of a list.</summary>
    public static T Make<T>(Func<T> template) where T : Node
    {
        var node = template();
        node.Template = template;
        return node;
    }

    /// <summary>The values in NAME.json, wherever it lies in the content folder. Read once.
    /// In a dictionary, a row may hold <c>"like": "other"</c> and say only what differs.</summary>
    public static T Asset<T>(string name) where T : class => Assets.Read<T>(name);

    /// <summary>Reads NAME.json and adds what is wrong in it to <c>problems</c>. Null: a mistake keeps the whole file from being read.</summary>
    public static T? Check<T>(string name, List<ContentProblem> problems) where T : class => Assets.Load<T>(name, problems);

    /// <summary>Runs the methods that are marked with [Prepares] for this scene, on another thread.</summary>
    internal static Task Prepare(string scene, Action<float> progress)
    {
        var steps = TemplateRegistry.Preparations(scene);
        return Task.Run(() =>
        {
            for (var i = 0; i < steps.Count; i++)
            {
                steps[i]();
                progress((i + 1f) / steps.Count);
            }
        });
    }
}
