using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>What a frame has to know of a component without knowing its type at compile time.</summary>
public abstract class ComponentType
{
    /// <summary>The index of a game's first component. Lower ones belong to the framework's components.</summary>
    public const int FirstOfGame = 15;

    public abstract int Index { get; }
    public abstract string Name { get; }
    public abstract int Size { get; }
    public abstract Type Type { get; }
    public bool Singleton { get; init; }

    /// <summary>The class in which designers' data describes this component, such as <c>ViewPrototype</c>. Null: designers don't describe it.</summary>
    public Type? Prototype { get; init; }

    /// <summary>Notifies the systems that the component is about to be removed. Then sets its references to lists to none, without freeing the lists.</summary>
    internal abstract void RaiseRemoved(Frame frame, EntityHandle entity);

    public abstract void Serialize(Frame frame, EntityHandle entity, FieldVisitor visitor);
}

public sealed class ComponentType<T> : ComponentType where T : unmanaged, IComponent<T>
{
    public override int Index => T.TypeIndex;
    public override string Name => typeof(T).Name;
    public override int Size => Unsafe.SizeOf<T>();
    public override Type Type => typeof(T);

    internal override void RaiseRemoved(Frame frame, EntityHandle entity)
    {
        foreach (var system in frame.Handlers<IRemoved<T>>())
        {
            // A handler may have removed the component itself.
            if (!frame.Has<T>(entity)) return;
            if (frame.IsEnabled(system)) system.OnRemoved(frame, entity, ref frame.Ref<T>(entity));
        }

        if (frame.Has<T>(entity)) T.ClearPointers(ref frame.Ref<T>(entity));
    }

    public override void Serialize(Frame frame, EntityHandle entity, FieldVisitor visitor) =>
        T.Serialize(ref frame.Ref<T>(entity), visitor);
}
