namespace Draskel.Lockstep;

/// <summary>The designer's form of <c>View</c>. Designers seldom write a template: by default, it has the same name as the entity's prototype.</summary>
public sealed class ViewPrototype : ComponentPrototype<View>
{
    public AssetGuid Template;

    public override void Materialize(Frame frame, ref View record, PrototypeContext context) =>
        record.Template = Template.IsNone ? context.Prototype.Id : Template;
}
