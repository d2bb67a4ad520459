import { requireOptionalNativeModule } from 'expo';
import type { AudioPlayer, NativeAudioModule } from 'expo-audio';

export type MicrophoneStream = Pick<
  InstanceType<NativeAudioModule['AudioStream']>,
  'addListener' | 'start' | 'stop' | 'release'
>;

/** What the libraries lack for calls: `modules/call-sound`. */
interface CallSound {
  /** A microphone for calls, which lives beside the role's voice. */
  Microphone: new () => MicrophoneStream;
  setLoudspeaker(isOn: boolean): Promise<void>;
  /** Older builds lack it. */
  darkenAtEar?(isOn: boolean): Promise<void>;
  /** Android: whether there are headphones without a cable. */
  hasHeadphones(): boolean;
  /** Android: whether the phone rings or somebody talks on it. */
  isPhoneInCall?(): boolean;
  /** Android: from now on, whenever the call is at the ear, the sound is as loud as calls are. */
  soundAsCall?(player: AudioPlayer): Promise<void>;
  /**
   * Android: from now on the sound pauses when its headphones go, and does not go on aloud. Older builds
   * lack it.
   */
  pauseWithHeadphones?(player: AudioPlayer): Promise<void>;
  /** Android: other apps pause for as long as somebody listens. */
  addListener(event: 'headphonesChange', listener: () => void): { remove(): void };
}

export const nativeCallSound = requireOptionalNativeModule<CallSound>('OmbrinCallSound');
