namespace Draskel.Trials.Frames;

/// <summary>What a changed program may put into a field of a frame that it sends to others.</summary>
public enum OddValue
{
    Lowest,
    Highest,
    MinusOne,

    /// <summary>A reference to the entity itself. For a list, the one before it.</summary>
    Own,

    /// <summary>The id of any asset, mostly of a wrong kind.</summary>
    ForeignAsset,

    /// <summary>A list with as many entries as are allowed, or the highest number that a limit allows.</summary>
    Most,
}
