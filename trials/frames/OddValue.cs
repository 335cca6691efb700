namespace Draskel.Trials.Frames;

/// What a changed program may put into a field of a frame that it sends to others.
public enum OddValue
{
    Lowest,
    Highest,
    MinusOne,

    /// A reference to the entity itself. For a list, the one before it.
    Own,

    /// The id of any asset, mostly of a wrong kind.
    ForeignAsset,

    /// A list with as many entries as are allowed, or the highest number that a limit allows.
    Most,
}
