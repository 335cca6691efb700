using System.ComponentModel;
using System.Reflection;
using Spectre.Console.Cli;

// Adds every command class, named after the class: `RaidCommand` runs with "raid".
var app = new CommandApp();
app.Configure(commands =>
{
    commands.SetApplicationName("headless");
    commands.UseStrictParsing();
    var add = commands.GetType().GetMethod(nameof(IConfigurator.AddCommand))
        ?? throw new MissingMethodException(nameof(IConfigurator.AddCommand));
    foreach (var type in Assembly.GetExecutingAssembly().GetTypes().Where(type => type.IsAssignableTo(typeof(ICommand)) && !type.IsAbstract)
        .OrderBy(type => type.Name))
    {
        var command = (ICommandConfigurator)add.MakeGenericMethod(type)
            .Invoke(commands, [type.Name.Replace("Command", "").ToLowerInvariant()])!;
        if (type.GetCustomAttribute<DescriptionAttribute>() is { } text) command.WithDescription(text.Description);
    }
});
return app.Run(args);
