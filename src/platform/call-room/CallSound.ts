import { createAudioOutputSelector } from './createAudioOutputSelector';
import { createSoundOutput } from './createSoundOutput';
import { hasEarpiece } from './earpiece';
import { HAS_ECHO_CANCELLATION } from './listenToMicrophone';
import { SpeechQueue } from './SpeechQueue';
import { VoiceSender } from './VoiceSender';

/** The sound settings with which the user enters the room of a call. */
export interface CallSoundSettings {
  readonly isMuted: boolean;
  readonly isOnLoudspeaker: boolean;
  /** The volume of the role's voice, from 0 to 100. */
  readonly volume: number;
}

interface CallSoundEvents {
  /** Called with each short piece of the user's voice. */
  onVoice(frame: Int16Array<ArrayBuffer>): void;
  /** Called after each sentence of the role, even if the sentence could not be played. */
  onPlayed(sentenceId: string): void;
  /** Called when the microphone has failed and no other microphone is available. */
  onMicrophoneLost(): void;
}

/** Records the user's voice and plays the voice of the role (the AI character) during a call. */
export class CallSound {
  private isClosed = false;
  private isMuted: boolean;
  private isOnLoudspeaker: boolean;
  private readonly output = createSoundOutput();
  private readonly outputSelector = createAudioOutputSelector();
  private readonly speech: SpeechQueue;
  private readonly voice: VoiceSender;

  constructor(settings: CallSoundSettings, events: CallSoundEvents) {
    this.isMuted = settings.isMuted;
    this.isOnLoudspeaker = settings.isOnLoudspeaker;
    this.setVolume(settings.volume);
    this.speech = new SpeechQueue(this.output, events.onPlayed);
    this.voice = new VoiceSender({
      isMuted: () => this.isMuted,
      isEchoing: () => this.isEchoing(),
      send: events.onVoice,
      onLost: events.onMicrophoneLost,
    });
  }

  /**
   * Whether the microphone picks up the role's voice, which the server would mistake for the user's
   * voice.
   */
  private isEchoing(): boolean {
    const isLoud = this.isOnLoudspeaker || !hasEarpiece;
    return !HAS_ECHO_CANCELLATION && isLoud && this.speech.isSpeaking;
  }

  async openMicrophone(): Promise<void> {
    // Choose the loudspeaker or the earpiece before opening the microphone, because a later change
    // may silence an open microphone.
    await this.setLoudspeaker(this.isOnLoudspeaker);
    if (!this.isClosed) await this.voice.open();
  }

  async setLoudspeaker(isOn: boolean): Promise<void> {
    await this.outputSelector.setLoudspeaker(isOn);
    // Change the field only after the switch has succeeded. It must say where the sound is really
    // played, because `isEchoing` depends on it.
    this.isOnLoudspeaker = isOn;
  }

  setMuted(isMuted: boolean): void {
    this.isMuted = isMuted;
  }

  /** Sets the volume of the role's voice, from 0 to 100. */
  setVolume(volume: number): void {
    this.output.setVolume(volume);
  }

  /** Plays a sentence of the role after all earlier sentences. */
  addSentence(id: string, url: string): void {
    this.speech.add(id, url);
  }

  /** Stops the role's current sentence, and deletes the following ones. */
  clearSentences(): void {
    this.speech.clear();
  }

  /** Returns the user's maximum volume since this function was last called, from 0 to 100. */
  takeLocalUserVolume(): number {
    return this.voice.takeMaxVolume();
  }

  /** Returns the volume of the role's voice, or undefined if the device cannot measure it. */
  getRoleVolume(): number | undefined {
    return this.output.getVolume();
  }

  close(): void {
    this.isClosed = true;
    // Stop the sounds before closing the microphone. On iPhones, the audio session ends with the
    // microphone, and the sounds need this session.
    this.speech.clear();
    this.voice.close();
    this.output.close();
    this.outputSelector.release();
  }
}
