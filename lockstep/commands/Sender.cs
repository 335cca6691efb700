namespace Draskel.Lockstep;

/// From which players a kind of command counts. The game checks it in `GameDefinition.Accepts`.
public enum Sender
{
    /// Every player may send it. What it may touch is up to the system that takes it: mostly the sender's own things.
    Anybody,

    /// It only counts at home, where nobody else is.
    Headquarters,

    /// It only counts where nobody else could join: for testers, and for what stops the world.
    Alone,
}
