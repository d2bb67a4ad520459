import { requireOptionalNativeModule } from 'expo';
import type { AudioPlayer, NativeAudioModule } from 'expo-audio';

export type MicrophoneStream = Pick<
  InstanceType<NativeAudioModule['AudioStream']>,
  'addListener' | 'start' | 'stop' | 'release'
>;

/** The app's native module for the sound of calls, in `modules/call-sound`. */
interface CallSound {
  /** A microphone that can stay open while the role's voice plays. */
  Microphone: new () => MicrophoneStream;
  setLoudspeaker(isOn: boolean): Promise<void>;
  /** Turns the screen off while the phone is at the ear. Missing in older builds. */
  darkenAtEar?(isOn: boolean): Promise<void>;
  /** Android: whether Bluetooth headphones are connected. */
  hasHeadphones(): boolean;
  /** Android: whether a phone call rings or is in progress. */
  isPhoneInCall?(): boolean;
  /** Android: while the earpiece is in use, plays the sound at the phone's call volume. */
  soundAsCall?(player: AudioPlayer): Promise<void>;
  /**
   * Android: pauses the sound when its headphones are disconnected, so that the loudspeaker does not
   * continue it. Missing in older builds.
   */
  pauseWithHeadphones?(player: AudioPlayer): Promise<void>;
  /** Android: connected Bluetooth headphones have changed. Other apps pause while a listener exists. */
  addListener(event: 'headphonesChange', listener: () => void): { remove(): void };
}

export const nativeCallSound = requireOptionalNativeModule<CallSound>('OmbrinCallSound');
