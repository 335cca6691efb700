namespace Draskel.Engine;

/// <summary>Destroyed nodes and components wait here for their last hooks.</summary>
internal static class DestroyQueue
{
    private static List<Node> _nodes = [], _leavingNodes = [];
    private static List<Component> _components = [], _leavingComponents = [];

    public static void Add(Node node) => _nodes.Add(node);
    public static void Add(Component component) => _components.Add(component);

    /// <summary>Runs the last hooks of everything that was destroyed, until nothing is left: these hooks may destroy more.</summary>
    public static void Bury()
    {
        if (_nodes.Count + _components.Count == 0) return;
        while (_nodes.Count + _components.Count > 0)
        {
            (_nodes, _leavingNodes) = (_leavingNodes, _nodes);
            (_components, _leavingComponents) = (_leavingComponents, _components);
            foreach (var node in _leavingNodes) node.Speak();
            Contacts.TellLeft();
            foreach (var component in _leavingComponents)
            {
                component.CallWhenLeft();
                component.Bury();
            }
            foreach (var node in _leavingNodes) node.Bury();
            _leavingNodes.Clear();
            _leavingComponents.Clear();
        }
        Hooks.DropDead();
    }
}
