using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>A literal in a state machine or an agent's configuration: <c>0.5</c>, <c>true</c>, <c>(1, 2)</c>, <c>(0.9, 0, -0.9)</c> or an asset's
/// name.</summary>
public sealed class AgentValue
{
    private readonly Form _form;
    private readonly Bool32 _flag;
    private readonly FixedVector3 _numbers;
    private readonly AssetGuid _asset;

    private AgentValue(string text)
    {
        Text = text.Trim();
        if (bool.TryParse(Text, out var flag)) (_form, _flag) = (Form.Flag, flag);
        else if (Fixed.TryParse(Text, out var number)) (_form, _numbers) = (Form.Number, new FixedVector3(number, 0, 0));
        else if (Text.StartsWith('(') && Text.EndsWith(')')) (_form, _numbers) = ReadVector(Text[1..^1].Split(','));
        else if (Text.Length > 0 && char.IsLetter(Text[0]) && Text.All(c => char.IsLetterOrDigit(c) || c == '_'))
            (_form, _asset) = (Form.Asset, AssetGuid.Of(Text));
    }

    private enum Form { None, Flag, Number, Vector2, Vector3, Asset }

    public string Text { get; }

    /// <summary>Whether the text is no number, vector or truth value, and so has to be the name of an asset. That asset may not exist.</summary>
    public bool IsAsset => _form == Form.Asset;

    /// <summary>Reads a literal. Null: the text is no literal.</summary>
    public static AgentValue? Parse(string text)
    {
        var value = new AgentValue(text);
        return value._form == Form.None ? null : value;
    }

    /// <summary>False when the literal is of another type.</summary>
    public bool TryRead<T>(out T value) where T : unmanaged
    {
        value = default;
        if (typeof(T) == typeof(Fixed)) return _form == Form.Number && Take(_numbers.X, out value);
        if (typeof(T) == typeof(int))
            return _form == Form.Number && _numbers.X == Fixed.Floor(_numbers.X) && Take(_numbers.X.ToInt(), out value);
        if (typeof(T) == typeof(Bool32)) return _form == Form.Flag && Take(_flag, out value);
        if (typeof(T) == typeof(FixedVector2)) return _form == Form.Vector2 && Take(new FixedVector2(_numbers.X, _numbers.Y), out value);
        if (typeof(T) == typeof(FixedVector3)) return _form == Form.Vector3 && Take(_numbers, out value);
        return typeof(T) == typeof(AssetGuid) && _form == Form.Asset && Take(_asset, out value);
    }

    public override string ToString() => Text;

    private static bool Take<TFrom, TTo>(TFrom from, out TTo to) where TFrom : unmanaged where TTo : unmanaged
    {
        to = Unsafe.As<TFrom, TTo>(ref from);
        return true;
    }

    private static (Form, FixedVector3) ReadVector(string[] parts)
    {
        var numbers = new Fixed[3];
        for (var i = 0; i < parts.Length; i++)
        {
            if (i == 3 || !Fixed.TryParse(parts[i].Trim(), out numbers[i])) return (Form.None, default);
        }

        return (parts.Length == 2 ? Form.Vector2 : parts.Length == 3 ? Form.Vector3 : Form.None, new(numbers[0], numbers[1], numbers[2]));
    }
}
