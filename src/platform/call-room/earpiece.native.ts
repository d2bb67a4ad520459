import { DeviceType, deviceType } from 'expo-device';
import { nativeCallSound } from '../audio/nativeCallSound';

export const hasEarpiece = deviceType === DeviceType.PHONE;

export function darkenAtEar(isOn: boolean): void {
  if (hasEarpiece) nativeCallSound?.darkenAtEar?.(isOn).catch(() => undefined);
}
