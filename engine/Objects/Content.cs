using System.Numerics;

namespace Draskel.Engine;

/// Marks a static method without parameters that builds a node tree.
[AttributeUsage(AttributeTargets.Method)]
public class TemplateAttribute(string name) : Attribute
{
    public string Name => name;
}

/// The same for a scene; its tree's children are the scene's roots.
public sealed class SceneAttribute(string name) : TemplateAttribute(name);

/// Templates by name, and designers' values.
public static class Content
{
    /// Without a parent it stands in the active scene. All its components are created and enabled on return.
    public static Node New(string name, Node? parent = null, Vector3? position = null, Quaternion? rotation = null) =>
        throw new NotImplementedException();

    /// The values of a file of the content, read once.
    public static T Asset<T>(string name) where T : class => throw new NotImplementedException();
}
