import { requireOptionalNativeModule } from 'expo';
import { PermissionsAndroid, Platform } from 'react-native';
import type { VoiceCallForegroundService, VoiceCallForegroundServiceOptions } from './types';

export type { VoiceCallForegroundServiceOptions } from './types';

/** The options of the native function, which expects the fields of `heartbeat` at the top level. */
type AndroidForegroundServiceOptions = Omit<VoiceCallForegroundServiceOptions, 'heartbeat'> &
  Partial<VoiceCallForegroundServiceOptions['heartbeat']>;

interface AndroidCallServiceModule {
  startCallForeground(options: AndroidForegroundServiceOptions): Promise<void>;
  stopCallForeground(): Promise<void>;
}

const getAndroidCallServiceModule = () =>
  requireOptionalNativeModule<AndroidCallServiceModule>('OmbrinCallService');

/** The first API level at which notifications need the user's permission. */
const NOTIFICATION_PERMISSION_API_LEVEL = 33;

export const voiceCallForegroundService: VoiceCallForegroundService = {
  isAvailable: () => !!getAndroidCallServiceModule(),
  async requestNotificationPermission() {
    if (Platform.OS !== 'android') return;
    if (Platform.Version < NOTIFICATION_PERMISSION_API_LEVEL) return;
    await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.POST_NOTIFICATIONS);
  },
  async start({ heartbeat, ...notice }) {
    await getAndroidCallServiceModule()?.startCallForeground({ ...notice, ...heartbeat });
  },
  async stop() {
    await getAndroidCallServiceModule()?.stopCallForeground();
  },
};
