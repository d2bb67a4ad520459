import { trtcService } from './trtcService';

/**
 * Turns the microphone and the speaker of a call on and off. If that fails, the method rejects, and
 * `isMuted` and `isSpeakerOn` do not change.
 */
export class CallAudioController {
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
   * Turns the speaker on or off again, according to `isSpeakerOn`. Call this after entering a room,
   * which resets the audio output.
   */
  reapplySpeaker(): Promise<void> {
    return trtcService.setSpeakerEnabled(this.isSpeakerOn);
  }
}
