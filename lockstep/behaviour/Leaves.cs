namespace Draskel.Lockstep;

/// <summary>What a leaf gets to know of the agent that runs it, besides frame and entity. <c>Events</c> are those that its turn began with.</summary>
public readonly record struct AgentContext(AgentConfig? Config, ulong Events = 0);

/// <summary>One step of a state. All agents share the object, so it remembers nothing: what must last stands in the agent's components.</summary>
public abstract class LeafAction
{
    public abstract void Run(Frame frame, EntityHandle entity, ref AgentContext context);
}

/// <summary>One question of a transition. Shared by all agents, like actions.</summary>
public abstract class Condition
{
    public abstract bool Test(Frame frame, EntityHandle entity, ref AgentContext context);
}

/// <summary>A value of a leaf that designers give as it stands or as a key of the agent's configuration.</summary>
public struct Param<T>(T value) where T : unmanaged
{
    /// <summary>Used if there is no key, or if the configuration has no value of this type under it.</summary>
    public T Value = value;

    /// <summary>Null: designers gave the value itself.</summary>
    public string? Key;

    /// <summary>Without a configuration every key reads as the value.</summary>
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

/// <summary>All leaves of a state that have a value of this name need the same one.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SameInStateAttribute : Attribute;

/// <summary>The step only works beside these steps and questions, in the same state or a group around it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class NeedsAttribute(params Type[] leaves) : Attribute
{
    public Type[] Leaves { get; } = leaves;
}

/// <summary>The leaf never looks into the configuration for this value, so designers may not name a key.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class WithoutConfigAttribute : Attribute;
