/** Frames (short pieces of recorded sound) above this volume count as speech. */
const MIN_SPEECH_VOLUME = 10;
/**
 * The number of frames in which the microphone may still pick up the role's voice after the role
 * has stopped speaking.
 */
const MAX_ECHO_FRAMES = 5;

/** A frame (a short piece of recorded sound), and the state of the call at that moment. */
interface RecordedSoundFrame {
  /** How loud the recorded sound is, from 0 to 100. */
  volume: number;
  isMuted: boolean;
  /**
   * Whether the microphone picks up the voice of the role (the AI character) from the loudspeaker.
   */
  isEchoing: boolean;
}

/**
 * Decides which frames (short pieces of the recorded sound) are replaced by silence, for example
 * because they contain the role's voice. Call `shouldSilence` for each frame, in order.
 */
export class MicrophoneEchoFilter {
  private framesSinceEcho = 0;
  /**
   * Whether the user is speaking. Sound that begins while the role is speaking does not count,
   * because it may be the role's own voice.
   */
  private isUserSpeaking = false;
  private wasSilenced = false;

  shouldSilence({ volume, isMuted, isEchoing }: RecordedSoundFrame): boolean {
    this.updateIsUserSpeaking(!isMuted && volume > MIN_SPEECH_VOLUME, isEchoing);
    // While the microphone picks up the role's voice, send silence. But if the user was already
    // speaking before, send the user's voice, which interrupts the role.
    const isSilenced = isMuted || (isEchoing && !this.isUserSpeaking);
    // Also silence the frame after a silenced frame, because it may still contain the end of the
    // unwanted sound.
    const shouldSilence = isSilenced || this.wasSilenced;
    this.wasSilenced = isSilenced;
    return shouldSilence;
  }

  private updateIsUserSpeaking(isLoud: boolean, isEchoing: boolean): void {
    this.framesSinceEcho = isEchoing ? 0 : this.framesSinceEcho + 1;
    const canBeUser = isEchoing ? this.isUserSpeaking : this.framesSinceEcho > MAX_ECHO_FRAMES;
    this.isUserSpeaking = isLoud && canBeUser;
  }
}
