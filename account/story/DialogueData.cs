namespace Draskel.Accounts;

/// Everybody who has something to say.
[AssetFolder("speakers")]
public sealed class DialogueData : Asset
{
    public struct Speaker
    {
        public Dialogue.SpeakerName NameEnum;
        public string Name;

        /// A picture of a figure's face, such as "face/jess".
        public string SpriteSpeaker;
    }

    public required Speaker[] Speakers { get; init; }

    /// Empty for somebody who isn't listed.
    public Speaker GetSpeaker(Dialogue.SpeakerName name) => Speakers.FirstOrDefault(speaker => speaker.NameEnum == name);
}
