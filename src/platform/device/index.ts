import * as Device from 'expo-device';
import { Platform } from 'react-native';

export const isWeb = Platform.OS === 'web';

/** Whether the page was loaded over plain HTTP. Browsers then block file storage and the microphone. */
export const isInsecurePage = isWeb && !globalThis.isSecureContext;

/**
 * Whether the browser refuses the file storage that the chat database needs, as private windows of
 * Firefox and Safari do.
 */
export async function isFileStorageBlocked(): Promise<boolean> {
  if (!isWeb) return false;
  try {
    await navigator.storage.getDirectory();
    return false;
  } catch {
    return true;
  }
}

/** Information about the device, for the server and for diagnostics. */
export const device = {
  osName: Device.osName ?? Platform.OS,
  osVersion: Device.osVersion ?? '',
  manufacturer: Device.manufacturer ?? '',
  modelName: Device.modelName ?? '',
  /** True in browsers as well: emulators show the panels for testers, which visitors must not see. */
  isPhysicalDevice: isWeb || Device.isDevice,
  platformApiLevel: Device.platformApiLevel,
  yearClass: Device.deviceYearClass,
};
