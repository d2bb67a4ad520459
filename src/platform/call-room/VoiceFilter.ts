/** Frames (short pieces of recorded sound) above this volume count as speech. */
const MIN_SPEECH_VOLUME = 10;
/**
 * The number of frames in which the microphone may still pick up the role's voice after the role
 * has stopped speaking.
 */
const ECHO_FRAME_COUNT = 5;

interface VoiceFrameConditions {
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
  /** Whether the user has begun to speak while the role was silent, and is still speaking. */
  private isUserSpeaking = false;
  private wasSilenced = false;

  shouldSilence({ volume, isMuted, isEchoing }: VoiceFrameConditions): boolean {
    this.updateIsUserSpeaking(!isMuted && volume > MIN_SPEECH_VOLUME, isEchoing);
    // Do not silence a user who was already speaking when the role began, so that the server
    // interrupts the role.
    const isSilenced = isMuted || (isEchoing && !this.isUserSpeaking);
    // When the microphone is no longer silenced, silence one more frame, because it still contains
    // sound from before.
    const shouldSilence = isSilenced || this.wasSilenced;
    this.wasSilenced = isSilenced;
    return shouldSilence;
  }

  private updateIsUserSpeaking(isLoud: boolean, isEchoing: boolean): void {
    this.framesSinceEcho = isEchoing ? 0 : this.framesSinceEcho + 1;
    const canBeUser = isEchoing ? this.isUserSpeaking : this.framesSinceEcho > ECHO_FRAME_COUNT;
    this.isUserSpeaking = isLoud && canBeUser;
  }
}
