import { trtcService } from './trtcService';

/**
 * The microphone and speaker of a call. If a change fails, the method rejects and the state does
 * not change.
 */
export class AudioControls {
  isMuted = false;
  isSpeakerOn = false;

  async toggleMute(): Promise<boolean> {
    const isMuted = !this.isMuted;
    await trtcService.setMuted(isMuted);
    this.isMuted = isMuted;
    return isMuted;
  }

  async toggleSpeaker(): Promise<boolean> {
    const isSpeakerOn = !this.isSpeakerOn;
    await trtcService.setSpeakerEnabled(isSpeakerOn);
    this.isSpeakerOn = isSpeakerOn;
    return isSpeakerOn;
  }

  /**
   * Applies the state of the speaker again. Call this after entering a room, which resets the audio
   * output.
   */
  reapplySpeaker(): Promise<void> {
    return trtcService.setSpeakerEnabled(this.isSpeakerOn);
  }
}
