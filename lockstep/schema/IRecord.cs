namespace Draskel.Lockstep;

/// What the generator writes for every record of a frame.
public interface IRecord<TSelf> where TSelf : unmanaged, IRecord<TSelf>
{
    /// Reads or writes every field, in the order in which the record declares them.
    static abstract void Serialize(ref TSelf record, FrameSerializer serializer);

    /// Forgets the record's lists without freeing them.
    static abstract void ClearPointers(ref TSelf record);
}

/// A record that entities carry.
public interface IComponent<TSelf> : IRecord<TSelf> where TSelf : unmanaged, IComponent<TSelf>
{
    /// The component's place among all types: the same in every process, so that frames agree.
    static abstract int TypeIndex { get; }
}
