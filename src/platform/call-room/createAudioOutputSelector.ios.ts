import { callAudioNativeModule } from '../audio/callAudioNativeModule';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { AudioOutputSelector } from './deviceTypes';

export function createAudioOutputSelector(): AudioOutputSelector {
  let settingMode: Promise<void> | undefined;
  let isReleased = false;

  /** Sets the mode only once, because setting it again would silence an open microphone. */
  function setModeOnce(): Promise<void> {
    settingMode ??= setAudioMode('call').catch((error: unknown) => {
      settingMode = undefined;
      throw error;
    });
    return settingMode;
  }

  return {
    async setLoudspeaker(isOn) {
      if (isReleased) return;
      await setModeOnce();
      // If the call has ended in the meantime, do not turn the loudspeaker on.
      if (!isReleased) await callAudioNativeModule?.setLoudspeaker(isOn);
    },
    release() {
      isReleased = true;
      // Turn the loudspeaker off, because the native module would keep this setting after the call.
      callAudioNativeModule?.setLoudspeaker(false).catch(() => undefined);
      // Ignore a failure, because the next sound sets the audio mode again.
      endAudioMode('call').catch(() => undefined);
    },
  };
}
