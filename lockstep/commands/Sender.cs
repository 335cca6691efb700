namespace Draskel.Lockstep;

/// Whose command of a kind counts. The game says who that is, see `GameDefinition.Accepts`.
public enum Sender
{
    /// Every player's. What it may touch is up to the system that takes it: mostly the sender's own things.
    Anybody,

    /// Sent at home, where nobody else is.
    Headquarters,

    /// Sent where nobody else could join: for testers, and for what stops the world.
    Alone,
}
