/*
 * Chooses what the program does from the words of its command line, and returns the chosen
 * command's result as the exit code. The cases are tried from top to bottom: first the named
 * commands, then the options of the game itself. Whatever fits neither gets the usage text.
 */
using Draskel.Client.Gallery;
using Draskel.Client.Playing;
using Draskel.Engine.Display;

// The empty last line makes the text end with a line break. A new command needs a line here as
// well as a case in the switch, since nothing connects the two.
const string usage = """
    (nothing)            plays the game
    --picture FILE       saves what the window shows when it closes; with --seconds N it closes by itself
    --profile NAME       plays with preferences and a save of its own
    --lessons off        takes a new profile home at once; "on" teaches it after all
    --invite LINK        follows a friend's invitation
    --server HOST[:PORT] plays with everybody on that server, instead of those at this machine
    walkthrough FOLDER   plays a raid by itself, and saves a picture of each of its moments
    story FOLDER         plays from the first start to the end of the lessons as a newcomer, and saves a picture of each step;
                         --seed N, --restart-each-step (ends the program at each), --clumsy (does the wrong things); without a screen no pictures
    career               plays on from there, without a picture, until the last map has been played; --seed N, --raids 150
    errand FOLDER        loots, sorts, sells, loses and buys back with the mouse, and saves its moments; "errand FOLDER touch" with fingers
    moments NAME FOLDER  plays a scene of "look" that runs in a raid, such as "enemies", and saves a picture of each of its moments
    openings [SCREEN]    measures how long each screen of the headquarters takes to open
    starts               starts the game several times, and says how long players wait for what; --starts N
    told                 plays raids over bad lines and compares what a client shows with what is true; --raids N, --seed N, --mode RAID
    endurance            plays raids on all maps, and says what they leave in memory; --raids N, --drawn
    together FOLDER      two windows: friends find each other, play a raid and come home; with "--kill" one is killed on the way and comes back
    check                reads all designers' data, and tells every mistake with its place and its cure
    look                 lists everything that is drawn and heard; "look NAME" opens one of them alone
    film FOLDER          plays a raid, and saves the pictures of the README's film; other ones with --seed N --scenes 31-33.5,103-106 (in seconds)
    With --seconds N, all from "walkthrough" to "together" end so long after they got going, and tell what they have seen until then.

    """;

// A pattern also checks the number of words. "film" without a folder doesn't fit its case, so it
// falls through to the launcher's test, whereas "openings" alone fits and hands on an empty array.
switch (args)
{
    // Fits only when "check" is the single word. With anything after it, this case is passed over.
    case ["check"]: return ContentCheck.Run();
    case ["look", .. var words]: return GalleryBrowser.Run(words);
    case ["film", var folder, .. var words]: return FilmRun.Run(folder, words);
    case ["openings", .. var words]: return ScreenOpeningTimes.Run(words);
    case ["endurance", .. var options]: return EnduranceRun.Run(options);
    case ["starts", .. var options]: return StartupTimes.Run(options);
    case ["told", .. var options]: return ShownStateRun.Run(options);
    case ["walkthrough", var folder, .. var words]: return WalkthroughRun.Run(folder, words);
    case ["story", var folder, .. var words]: return StoryRun.Run(folder, words);
    case ["career", .. var words]: return CareerRun.Run(words);
    case ["errand", var folder, .. var words]: return ItemHandlingRun.Run(folder, words);
    case ["together", var folder, .. var words]: return TwoPlayerRun.Run(folder, words);
    case ["moments", var name, var folder, .. var words]: return SceneScriptRun.Run(name, folder, words);
    // Stands after the commands, so a first word that names a complete command never gets as far
    // as this test.
    case var options when GameLauncher.Understands(options): return GameLauncher.Run(options);
    default:
        _ = NativeWindow.FindConsole();
        Console.Write(usage);
        // Someone who asks for help gets the usage and exit code 0. Every other command line that
        // ends up here also gets a complaint that quotes its words, and exit code 1, by which a
        // script can tell that nothing was run.
        if (args is ["help" or "--help" or "-h"]) return 0;
        NativeWindow.Complain($"\"{string.Join(' ', args)}\" is none of the game's options, or lacks something.");
        return 1;
}
