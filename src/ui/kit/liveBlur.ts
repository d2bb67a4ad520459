import { Platform } from 'react-native';
import { isIos } from '@/core/app';
import { deviceInfo } from '@/platform/device';

const MIN_ANDROID_API_LEVEL = 31;
const MIN_DEVICE_YEAR = 2020;

const apiLevel = Number(deviceInfo.platformApiLevel ?? Platform.Version ?? 0);

/** Whether the Android phone is fast enough to blur moving content. */
export const supportsAndroidLiveBlur =
  !isIos && apiLevel >= MIN_ANDROID_API_LEVEL && (deviceInfo.yearClass ?? 0) >= MIN_DEVICE_YEAR;
