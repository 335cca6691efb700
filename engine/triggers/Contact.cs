namespace Draskel.Engine;

/// <summary>Two nodes that touch. <c>one</c> and <c>other</c> are the first colliders of these nodes that met.</summary>
internal sealed class Contact(Collider one, Collider other)
{
    private bool _oneKnows, _otherKnows, _isOver;

    public bool IsStillOn => one.Placed.Touches(other.Placed) || AnyTouch();

    /// <summary>Whether the nodes can't be told yet that the contact has ended. A destroyed node can't be read until its last hooks run, so both nodes are told
    /// just before these.</summary>
    public bool Waits => (one.Node.IsSilent || other.Node.IsSilent) && !Leaves(one.Node) && !Leaves(other.Node);

    public bool Has(Collider collider) => collider == one || collider == other;

    public bool IsBetween(Node first, Node second) =>
        one.Node == first && other.Node == second || one.Node == second && other.Node == first;

    public void TellEntered()
    {
        one.Touch(other);
        other.Touch(one);
        _oneKnows = true;
        Tell(one.Node, other, entered: true);

        // The first node's hooks may have removed the second one.
        if (_isOver) return;
        _otherKnows = true;
        Tell(other.Node, one, entered: true);
    }

    public void End()
    {
        _isOver = true;
        one.LetGo(other);
        other.LetGo(one);
    }

    /// <summary>Tells only the nodes that were told of the contact.</summary>
    public void TellLeft()
    {
        if (_oneKnows) Tell(one.Node, other, entered: false);
        if (_otherKnows) Tell(other.Node, one, entered: false);
    }

    /// <summary>Whether any colliders of the two nodes still touch: a character's body may have gone while the trigger around it still touches.</summary>
    private bool AnyTouch()
    {
        foreach (var mine in one.Node.Components)
        {
            if (mine is not Collider { IsOn: true } first) continue;
            foreach (var theirs in other.Node.Components)
                if (theirs is Collider { IsOn: true } second && (first.Trigger || second.Trigger) && first.Placed.Touches(second.Placed))
                    return true;
        }
        return false;
    }

    private static bool Leaves(Node node) => node.IsDead && !node.IsSilent;

    private static void Tell(Node node, Collider other, bool entered)
    {
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            // Tells only components that are on, or that were just switched off together with the node.
            var component = components[i];
            if (!component.IsCreated || !component.IsOn && !component.Enabled) continue;
            try
            {
                if (entered) component.OnTriggerEntered(other);
                else component.OnTriggerLeft(other);
            }
            catch (Exception e) { Log.Exception(e, node); }
        }
    }
}
