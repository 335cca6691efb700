namespace Draskel.Lockstep;

/// <summary>From which players a kind of command counts. The game checks it in <c>GameDefinition.Accepts</c>.</summary>
public enum Sender
{
    /// <summary>Every player may send it. What it may touch is up to the system that takes it: mostly the sender's own things.</summary>
    Anybody,

    /// <summary>It only counts at home, where nobody else is.</summary>
    Headquarters,

    /// <summary>It only counts where nobody else could join: for testers, and for what stops the world.</summary>
    Alone,
}
