namespace Draskel.Engine;

/// <summary>Destroyed nodes and components wait here for their last hooks.</summary>
static class DestroyQueue
{
    static List<Node> nodes = [], leavingNodes = [];
    static List<Component> components = [], leavingComponents = [];

    public static void Add(Node node) => nodes.Add(node);
    public static void Add(Component component) => components.Add(component);

    /// <summary>Runs the last hooks of everything that was destroyed, until nothing is left: these hooks may destroy more.</summary>
    public static void Bury()
    {
        if (nodes.Count + components.Count == 0) return;
        while (nodes.Count + components.Count > 0)
        {
            (nodes, leavingNodes) = (leavingNodes, nodes);
            (components, leavingComponents) = (leavingComponents, components);
            foreach (var node in leavingNodes) node.Speak();
            Contacts.TellLeft();
            foreach (var component in leavingComponents)
            {
                component.CallWhenLeft();
                component.Bury();
            }
            foreach (var node in leavingNodes) node.Bury();
            leavingNodes.Clear();
            leavingComponents.Clear();
        }
        Hooks.DropDead();
    }
}
