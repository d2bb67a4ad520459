import { requireOptionalNativeModule } from 'expo';
import type { NativeAudioModule } from 'expo-audio';

export type MicrophoneStream = Pick<
  InstanceType<NativeAudioModule['AudioStream']>,
  'addListener' | 'start' | 'stop' | 'release'
>;

/** What the libraries lack for calls: `modules/call-sound`. */
interface CallSound {
  /** iPhones: a microphone that lives beside the role's voice. */
  Microphone: new () => MicrophoneStream;
  setLoudspeaker(isOn: boolean): Promise<void>;
  /** Android: whether there are headphones without a cable. */
  hasHeadphones(): boolean;
  /** Android: whether the phone rings or somebody talks on it. */
  isPhoneInCall?(): boolean;
  addListener(event: 'headphonesChange', listener: () => void): { remove(): void };
}

export const nativeCallSound = requireOptionalNativeModule<CallSound>('OmbrinCallSound');
