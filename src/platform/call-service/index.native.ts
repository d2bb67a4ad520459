import { requireOptionalNativeModule } from 'expo';
import { PermissionsAndroid, Platform } from 'react-native';
import type { CallForegroundService, CallForegroundServiceOptions } from './types';

export type { CallForegroundServiceOptions } from './types';

/** The options of the native function, which expects the fields of `heartbeat` at the top level. */
type CallForegroundOptions = Omit<CallForegroundServiceOptions, 'heartbeat'> &
  Partial<CallForegroundServiceOptions['heartbeat']>;

interface AndroidCallServiceModule {
  startCallForeground(options: CallForegroundOptions): Promise<void>;
  stopCallForeground(): Promise<void>;
}

const getAndroidCallServiceModule = () =>
  requireOptionalNativeModule<AndroidCallServiceModule>('OmbrinCallService');

/** The first API level at which notifications need the user's permission. */
const NOTIFICATION_PERMISSION_API_LEVEL = 33;

export const callForegroundService: CallForegroundService = {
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
