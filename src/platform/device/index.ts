import * as Device from 'expo-device';
import { Platform } from 'react-native';

export const isWeb = Platform.OS === 'web';

/**
 * Whether the page was loaded over plain HTTP from a host other than localhost. Browsers then block
 * file storage and the microphone.
 */
export const isInsecurePage = isWeb && !globalThis.isSecureContext;

/**
 * Resolves to whether the browser blocks the file storage that the chat database needs. Firefox and
 * Safari do this in private windows.
 */
export async function isBrowserFileStorageBlocked(): Promise<boolean> {
  if (!isWeb) return false;
  try {
    await navigator.storage.getDirectory();
    return false;
  } catch {
    return true;
  }
}

/** Information about the device, for the server and for diagnostics. */
export const deviceInfo = {
  osName: Device.osName ?? Platform.OS,
  osVersion: Device.osVersion ?? '',
  manufacturer: Device.manufacturer ?? '',
  modelName: Device.modelName ?? '',
  /**
   * False only on emulators, where the app shows panels for testers. Browsers count as physical
   * devices, because users must not see these panels.
   */
  isPhysicalDevice: isWeb || Device.isDevice,
  platformApiLevel: Device.platformApiLevel,
  yearClass: Device.deviceYearClass,
};
