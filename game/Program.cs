using Draskel.Client.Gallery;

const string usage = """
    look                 lists everything that is drawn and heard; "look NAME" opens one of them alone

    """;

switch (args)
{
    case ["look", .. var words]: return Browser.Run(words);
    default:
        Console.Write(usage);
        return args.Length == 0 ? 0 : 1;
}
