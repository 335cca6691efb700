namespace Draskel.Lockstep;

/// <summary>What a step or question can read besides the frame and the entity. <c>Events</c>: those that were raised for the agent before this
/// update.</summary>
public readonly record struct AgentContext(AgentConfig? Config, ulong Events = 0);

/// <summary>A step of a state. All agents share the object, so it has no state of its own: what has to be remembered belongs in the agent's
/// components.</summary>
public abstract class LeafAction
{
    public abstract void Run(Frame frame, EntityHandle entity, ref AgentContext context);
}

/// <summary>A question that decides whether an agent takes a transition. All agents share the object, so it has no state of its own.</summary>
public abstract class Condition
{
    public abstract bool Test(Frame frame, EntityHandle entity, ref AgentContext context);
}

/// <summary>A value of a step or question. Designers write either the value itself or a key, under which each agent's configuration has the value.</summary>
public struct Param<T>(T value) where T : unmanaged
{
    /// <summary>Used if there is no key, or if the configuration has no value of this type under it.</summary>
    public T Value = value;

    /// <summary>Null: designers gave the value itself.</summary>
    public string? Key;

    /// <summary>The value for an agent with this configuration. If the agent has no configuration, the result is <c>Value</c>.</summary>
    public readonly T Resolve(AgentConfig? config) =>
        Key != null && config != null && config.TryGet<T>(Key, out var found) ? found : Value;

    public readonly T Resolve(in AgentContext context) => Resolve(context.Config);

    public static implicit operator Param<T>(T value) => new(value);
}

/// <summary>The value is the name of an asset of this class.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class NamesAttribute(Type kind) : Attribute
{
    public Type Kind { get; } = kind;
}

/// <summary>If several steps and questions of one state have a value of this name, it has to be the same in all of them.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SameInStateAttribute : Attribute;

/// <summary>The step only works beside these steps and questions, in the same state or a group around it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NeedsAttribute(params Type[] leaves) : Attribute
{
    public Type[] Leaves { get; } = leaves;
}

/// <summary>This value is never read from the agent's configuration, so designers can't write a key for it.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class WithoutConfigAttribute : Attribute;
