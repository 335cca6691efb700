namespace Draskel.Engine;

/// Clicked when a finger goes down and up on it.
public class Button : Component
{
    public bool Interactable { get; set; } = true;
    public Notice Clicked { get; } = new();

    public virtual void Press(PointerEvent e) { }
    public virtual void Release(PointerEvent e) { }
    public virtual void Click(PointerEvent e) => Clicked.Raise();
}
