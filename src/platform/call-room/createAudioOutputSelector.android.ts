import { callAudioNativeModule } from '../audio/callAudioNativeModule';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { AudioOutputSelector } from './deviceTypes';
import { hasEarpiece } from './earpiece';

export function createAudioOutputSelector(): AudioOutputSelector {
  let isLoudspeakerOn = false;
  let isReleased = false;

  async function updateRoute(): Promise<void> {
    if (isReleased) return;
    // Android plays the sound on connected Bluetooth headphones only if the loudspeaker is selected
    // instead of the earpiece.
    const hasHeadphones = !!callAudioNativeModule?.hasHeadphones();
    const isLoud = isLoudspeakerOn || !hasEarpiece || hasHeadphones;
    // Do not await `setLoudspeaker` before calling `setAudioMode`. If the user hung up in between,
    // `setAudioMode` would switch back to the audio mode for calls.
    await Promise.all([
      callAudioNativeModule?.setLoudspeaker(isLoud),
      setAudioMode(isLoud ? 'loudCall' : 'call'),
    ]);
  }

  // While this listener exists, the native module also pauses the sound of other apps.
  const headphonesListener = callAudioNativeModule?.addListener('headphonesChange', () => {
    updateRoute().catch(() => undefined);
  });
  return {
    async setLoudspeaker(isOn) {
      isLoudspeakerOn = isOn;
      await updateRoute();
    },
    release() {
      isReleased = true;
      headphonesListener?.remove();
      // The loudspeaker can stay selected. The native module uses this setting only in calls, and
      // each call selects the loudspeaker or the earpiece first. Ignore a failure, because the next
      // sound sets the audio mode again.
      endAudioMode('call').catch(() => undefined);
    },
  };
}
