import { DeviceType, deviceType } from 'expo-device';
import { callAudioNativeModule } from '../audio/callAudioNativeModule';

export const hasEarpiece = deviceType === DeviceType.PHONE;

export function darkenAtEar(isOn: boolean): void {
  if (hasEarpiece) callAudioNativeModule?.darkenAtEar?.(isOn).catch(() => undefined);
}
