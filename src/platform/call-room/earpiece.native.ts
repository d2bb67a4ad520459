import { DeviceType, deviceType } from 'expo-device';

export const hasEarpiece = deviceType === DeviceType.PHONE;
