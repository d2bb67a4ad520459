import * as Device from 'expo-device';
import { Platform } from 'react-native';

export const isWeb = Platform.OS === 'web';

/** Browsers keep files and the microphone from pages that came over plain http. */
export const isInsecurePage = isWeb && !globalThis.isSecureContext;

/** Private windows of Firefox and Safari refuse the files in which chats are kept. */
export async function refusesFiles(): Promise<boolean> {
  if (!isWeb) return false;
  try {
    await navigator.storage.getDirectory();
    return false;
  } catch {
    return true;
  }
}

/** What the device says of itself. */
export const device = {
  osName: Device.osName ?? Platform.OS,
  osVersion: Device.osVersion ?? '',
  manufacturer: Device.manufacturer ?? '',
  modelName: Device.modelName ?? '',
  /** A browser counts as one, or every visitor would see the test panels. */
  isPhysicalDevice: isWeb || Device.isDevice,
  platformApiLevel: Device.platformApiLevel,
  yearClass: Device.deviceYearClass,
};
