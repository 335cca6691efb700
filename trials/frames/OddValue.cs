namespace Draskel.Trials.Frames;

/// What somebody may put into a field of a frame that he gives to others.
public enum OddValue
{
    Lowest,
    Highest,
    MinusOne,

    /// The entity names itself, and a list is another one.
    Own,

    /// Another kind of asset.
    ForeignAsset,

    /// As many entries in a list as are let in, and the highest number where there is a limit.
    Most,
}
