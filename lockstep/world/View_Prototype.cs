namespace Draskel.Lockstep;

/// <summary>How designers describe <c>View</c>: mostly by nothing at all, since a template has the name of the prototype that it shows.</summary>
public sealed class View_Prototype : ComponentPrototype<View>
{
    public AssetGuid Template;

    public override void Materialize(Frame frame, ref View record, PrototypeContext context) =>
        record.Template = Template.IsNone ? context.Prototype.Id : Template;
}
