namespace Draskel.Accounts;

/// What has become of a loadout that went into a raid. Whoever comes back with it has its record struck out.
internal enum LoadoutFate
{
    /// Its player can buy it back, or has done so.
    Lost,

    /// He plays there, or his place is still kept. No more than one is.
    AtStake,

    /// He has gone on to another raid, and only the relay of this one can say whether others could take it.
    SetAside,
}
