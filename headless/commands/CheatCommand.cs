using System.ComponentModel;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Cheating;
using Spectre.Console.Cli;
using PlayData = Draskel.Generation.PlayData;

namespace Draskel.Headless.Commands;

[Description("Lets a member, the leader and whoever opens the room send all that a changed client could, and checks that nobody is harmed.")]
internal sealed class CheatCommand : Command<CheatCommand.Settings>
{
    public sealed class Settings : CommandSettings
    {
        [CommandOption("--seed <N>")]
        [Description("The same seed sends the same orders.")]
        public int Seed { get; init; } = 1;

        [CommandOption("--count <N>")]
        [Description("How many orders are sent.")]
        public int Count { get; init; } = 10_000;
    }

    public override int Execute(CommandContext context, Settings settings, CancellationToken cancellation)
    {
        var content = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly).Assets;
        var (room, member, leader) = (new RoomTrial(content), new CheatTrial(content, settings.Seed), new LeaderTrial(content, settings.Seed));
        room.Run();
        member.Run(settings.Count);
        leader.Run(settings.Count);
        Console.WriteLine($"{room.Refused} of {room.Tried} configurations refused. Longest tick: {room.LongestTick.Time.TotalMilliseconds:N0} ms with {room.LongestTick.Name}");
        var isFair = Tell("the first member's configurations", room.Tried, room.Harm.Count, room.Harm);
        isFair &= Tell("a member's orders", member.Sent, member.Harmful, member.Harm);
        isFair &= Tell("the leader's orders", leader.Sent, leader.Harmful, leader.Harm);
        return isFair ? 0 : 1;
    }

    private static bool Tell(string whose, int sent, int harmful, IReadOnlyDictionary<string, string> harm)
    {
        foreach (var (order, change) in harm) Console.WriteLine($"{order}\n    {change}");
        Console.WriteLine($"{sent} of {whose}, {harmful} harmed anybody");
        return harmful == 0;
    }
}
