/** Frames (short pieces of recorded sound) above this volume count as speech. */
const MIN_SPEECH_VOLUME = 10;
/**
 * The number of frames in which the microphone may still pick up the role's voice after the role
 * has stopped speaking.
 */
const MAX_ECHO_FRAMES = 5;

/** A frame (a short piece of recorded sound), and the state of the call at that moment. */
interface RecordedSoundFrame {
  /** From 0 to 100. */
  volume: number;
  isMuted: boolean;
  /**
   * Whether the microphone picks up the voice of the role (the AI character) from the loudspeaker.
   */
  isEchoing: boolean;
}

/**
 * Decides which frames (short pieces of the user's voice) are sent as silence. Call `shouldSilence`
 * for each frame, in order.
 */
export class VoiceFilter {
  private framesSinceEcho = 0;
  /** Whether the user is speaking, and has begun while the role was silent. */
  private isUserSpeaking = false;
  private wasSilenced = false;

  shouldSilence({ volume, isMuted, isEchoing }: RecordedSoundFrame): boolean {
    this.updateIsUserSpeaking(!isMuted && volume > MIN_SPEECH_VOLUME, isEchoing);
    // If the user was already speaking when the role began, send the voice, so that the server
    // interrupts the role.
    const isSilenced = isMuted || (isEchoing && !this.isUserSpeaking);
    // After a silenced frame, also silence the next one, because it may still contain sound from
    // before.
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
