/** Frames (short pieces of sound) above this volume count as speech. */
const MIN_SPEECH_VOLUME = 10;
/**
 * For how many frames the microphone still picks up an echo after the role has stopped speaking.
 */
const ECHO_FRAME_COUNT = 5;

interface VoiceFrameConditions {
  /** From 0 to 100. */
  volume: number;
  isMuted: boolean;
  /** Whether the microphone picks up what the role says. */
  isEchoing: boolean;
}

/** Decides which frames are sent as silence. Call `shouldSilence` for each frame, in order. */
export class VoiceFilter {
  private framesSinceEcho = 0;
  /** Whether the user has begun to speak while the role was silent, and is still speaking. */
  private isUserSpeaking = false;
  private wasSilenced = false;

  shouldSilence({ volume, isMuted, isEchoing }: VoiceFrameConditions): boolean {
    this.updateIsUserSpeaking(!isMuted && volume > MIN_SPEECH_VOLUME, isEchoing);
    // Continue to send the voice of a user who was already speaking when the role began, so that
    // the server interrupts the role.
    const isSilenced = isMuted || (isEchoing && !this.isUserSpeaking);
    // Also silence the next frame, because it still contains sound from before the change.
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
