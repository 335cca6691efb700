using System.Reflection;

namespace Draskel.Engine;

/// <summary>Finds what a template has forgotten: public members of its components that are null although their types don't allow it.</summary>
public static class TemplateCheck
{
    /// <summary>Returns a line for each forgotten member, such as "Stash/Grid: ItemGrid.Cell is empty".</summary>
    public static IEnumerable<string> EmptyFields(Node tree)
    {
        var nullability = new NullabilityInfoContext();
        foreach (var component in tree.Components)
        {
            var type = component.GetType();
            var fields = type.GetFields().Where(field => !field.IsStatic && nullability.Create(field).ReadState == NullabilityState.NotNull
                && field.GetValue(component) == null);
            var properties = type.GetProperties().Where(property => property.SetMethod is { IsPublic: true, IsStatic: false }
                && nullability.Create(property).ReadState == NullabilityState.NotNull && property.GetValue(component) == null);
            foreach (var member in fields.Concat<MemberInfo>(properties)) yield return $"{tree.Path}: {type.Name}.{member.Name} is empty";
        }
        foreach (var child in tree.Children)
            foreach (var empty in EmptyFields(child)) yield return empty;
    }
}
