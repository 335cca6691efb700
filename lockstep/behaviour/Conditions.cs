namespace Draskel.Lockstep;

/// <summary>True if all its conditions are. They are tested from left to right, up to the first that is false. Some draw random numbers, so this order must be
/// the same on every peer.</summary>
internal sealed class AllOf(Condition[] parts) : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        foreach (var part in parts)
        {
            if (!part.Test(frame, entity, ref context)) return false;
        }

        return true;
    }
}

/// <summary>True if one of its conditions is. They are tested from left to right, up to the first that is true.</summary>
internal sealed class AnyOf(Condition[] parts) : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        foreach (var part in parts)
        {
            if (part.Test(frame, entity, ref context)) return true;
        }

        return false;
    }
}

internal sealed class Not(Condition part) : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => !part.Test(frame, entity, ref context);
}

internal sealed class Always : Condition
{
    public override bool Test(Frame frame, EntityHandle entity, ref AgentContext context) => true;
}
