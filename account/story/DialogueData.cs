namespace Draskel.Accounts;

/// <summary>All characters that speak in dialogues.</summary>
[AssetFolder("speakers")]
public sealed class DialogueData : Asset, IChecked
{
    public struct Speaker
    {
        public Dialogue.SpeakerName NameEnum;
        public string Name;

        /// <summary>A picture of a figure's face, such as "face/jess".</summary>
        public string SpriteSpeaker;
    }

    public required Speaker[] Speakers { get; init; }

    /// <summary>The name and picture of a character. Both are null if the character isn't listed.</summary>
    public Speaker GetSpeaker(Dialogue.SpeakerName name) => Speakers.FirstOrDefault(speaker => speaker.NameEnum == name);

    public void Check(CheckReport report)
    {
        foreach (var name in Enum.GetValues<Dialogue.SpeakerName>().Except([Dialogue.SpeakerName.None]))
        {
            if (Speakers.Count(speaker => speaker.NameEnum == name) != 1) report.Problem(nameof(Speakers), $"needs one row for {name}.");
        }
    }
}
