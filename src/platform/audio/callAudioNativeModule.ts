import { requireOptionalNativeModule } from 'expo';
import type { AudioPlayer, NativeAudioModule } from 'expo-audio';

export type MicrophoneStream = Pick<
  InstanceType<NativeAudioModule['AudioStream']>,
  'addListener' | 'start' | 'stop' | 'release'
>;

/** The app's native module for the sound of calls, in `modules/call-sound`. */
interface CallAudioNativeModule {
  /** A microphone that continues to work while the role's voice is played. */
  Microphone: new () => MicrophoneStream;
  setLoudspeaker(isOn: boolean): Promise<void>;
  /** Turns the screen off while the phone is at the ear. Undefined in older builds. */
  darkenAtEar?(isOn: boolean): Promise<void>;
  /** Android: whether Bluetooth headphones are connected. */
  hasHeadphones(): boolean;
  /** Android: whether a phone call is ringing or in progress. */
  isPhoneInCall?(): boolean;
  /** Android: while the earpiece is in use, plays the sound at the phone's call volume. */
  soundAsCall?(player: AudioPlayer): Promise<void>;
  /**
   * Android: makes the player pause whenever headphones are disconnected. Otherwise, the sound
   * would continue on the loudspeaker. Undefined in older builds.
   */
  pauseWithHeadphones?(player: AudioPlayer): Promise<void>;
  /**
   * Android: fires when headphones or other audio devices are connected or disconnected. While a
   * listener exists, other apps also pause their sound.
   */
  addListener(event: 'headphonesChange', listener: () => void): { remove(): void };
}

export const callAudioNativeModule =
  requireOptionalNativeModule<CallAudioNativeModule>('OmbrinCallSound');

/**
 * Android: pauses the sound of other apps during a recording. `expo-audio` does so only during
 * playback. Returns a function that lets the other apps continue.
 */
export function pauseOtherApps(): () => void {
  // The native module pauses other apps while it has a listener.
  const listener = callAudioNativeModule?.addListener('headphonesChange', () => undefined);
  return () => listener?.remove();
}
