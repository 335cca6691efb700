namespace Draskel.Lockstep;

/// <summary>What the generator writes for every record of a frame.</summary>
public interface IRecord<TSelf> where TSelf : unmanaged, IRecord<TSelf>
{
    /// <summary>Reads or writes every field, in the order in which the record declares them.</summary>
    static abstract void Serialize(ref TSelf record, FieldVisitor visitor);

    /// <summary>Forgets the record's lists without freeing them.</summary>
    static abstract void ClearPointers(ref TSelf record);
}

/// <summary>A record that entities carry.</summary>
public interface IComponent<TSelf> : IRecord<TSelf> where TSelf : unmanaged, IComponent<TSelf>
{
    /// <summary>The component's number among all component types. It must be the same in every process, since frames are stored by it.</summary>
    static abstract int TypeIndex { get; }
}
