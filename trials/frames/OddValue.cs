namespace Draskel.Trials.Frames;

/// <summary>What a changed program may put into a field of a frame that it sends to others.</summary>
public enum OddValue
{
    Lowest,
    Highest,
    MinusOne,

    /// <summary>In a reference to an entity: the entity that holds it. In a list: the list before it, so that two fields share one list.</summary>
    Own,

    /// <summary>The id of any asset, mostly of a wrong kind.</summary>
    ForeignAsset,

    /// <summary>A list with as many entries as are allowed, or the highest number that a limit allows.</summary>
    Most,
}
