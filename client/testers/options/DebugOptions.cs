using System.ComponentModel;
using System.Reflection;

namespace Draskel.Client;

/// <summary>What testers can change and do while the game runs. The panel shows each public property, and each public method without parameters, unless it is
/// static.</summary>
public sealed partial class DebugOptions : INotifyPropertyChanged
{
    public const string CheatCategory = "<color=green><b>CHEAT</b></color>";
    public const string DebugCategory = "<color=orange><b>DEBUG</b></color>";
    public const string ConfigCategory = "<color=green><b>CONFIG</b></color>";
    public const string QuickPlayCategory = "<color=cyan><b>QUICK_PLAY</b></color>";
    public const string SpawnCategory = "<color=yellow><b>SPAWN</b></color>";
    public const string CategorySave = "<color=CYAN><b>SAVE</b></color>";

    /// <summary>The option's place in its group. Options without one come first.</summary>
    [AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
    public sealed class SortAttribute(int priority) : Attribute
    {
        public int Priority => priority;
    }

    /// <summary>How much the buttons beside a number add or take away. Without this attribute it is 1.</summary>
    [AttributeUsage(AttributeTargets.Property)]
    public sealed class IncrementAttribute(double step) : Attribute
    {
        public double Step => step;
    }

    [AttributeUsage(AttributeTargets.Property)]
    public sealed class NumberRangeAttribute(double min, double max) : Attribute
    {
        public double Min => min;
        public double Max => max;
    }

    /// <summary>The option works only where no other player can join. Elsewhere it is disabled.</summary>
    [AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
    public sealed class AloneAttribute : Attribute;

    public event PropertyChangedEventHandler? PropertyChanged;

    public static DebugOptions Current { get; } = new();

    /// <summary>Whether the option can be used now. While other players can join, cheats, spawned enemies and options with <c>Alone</c> are disabled.</summary>
    public static bool IsOnOffer(MemberInfo member) =>
        !Q.IsRunning || Q.FP.IsForOne
        || (member.GetCustomAttribute<AloneAttribute>() == null
            && member.GetCustomAttribute<CategoryAttribute>()?.Category is not (CheatCategory or SpawnCategory));

    public void OnPropertyChanged(string propertyName) => PropertyChanged?.Invoke(this, new(propertyName));

    /// <summary>Sends a command without counting it. <c>MultiplayerManager.Send</c> counts commands, but only those of real play are of interest.</summary>
    private static void Send(Command command)
    {
        if (Q.IsRunning) Q.Game.Send(command);
    }

    private static void AtPlayer(Action<FixedVector3> action)
    {
        if (Q.IsRunning && Q.FP.TryGet(Q.Me, out Transform3D place)) action(place.Position);
    }
}
