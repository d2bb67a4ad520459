import { trtcService } from './trtcService';

/** The switches of a call. One that fails rejects and stays as it was. */
export class AudioControls {
  isMuted = false;
  isSpeakerOn = false;

  async toggleMute(): Promise<boolean> {
    const isMuted = !this.isMuted;
    await trtcService.setMuted(isMuted);
    return (this.isMuted = isMuted);
  }

  async toggleSpeaker(): Promise<boolean> {
    const isSpeakerOn = !this.isSpeakerOn;
    await trtcService.setSpeakerEnabled(isSpeakerOn);
    return (this.isSpeakerOn = isSpeakerOn);
  }

  /** To enter a room changes where the sound goes. */
  reapplySpeaker(): Promise<void> {
    return trtcService.setSpeakerEnabled(this.isSpeakerOn);
  }
}
