namespace Draskel.Lockstep;

/// <summary>Left to right, until one says no: some conditions draw random numbers, so the order is part of the raid.</summary>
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

/// <summary>Left to right, until one says yes.</summary>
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
