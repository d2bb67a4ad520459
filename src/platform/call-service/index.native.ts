import { requireOptionalNativeModule } from 'expo';
import { PermissionsAndroid, Platform } from 'react-native';
import type { CallNotice, CallService } from './types';

export type { CallNotice } from './types';

type ServiceOptions = Omit<CallNotice, 'heartbeat'> & Partial<CallNotice['heartbeat']>;

interface CallServiceModule {
  startCallForeground(options: ServiceOptions): Promise<void>;
  stopCallForeground(): Promise<void>;
}

const getModule = () => requireOptionalNativeModule<CallServiceModule>('OmbrinCallService');

/** Before this version, Android shows notices without asking. */
const FIRST_ASKING_ANDROID = 33;

/** A build without the module has calls too, but Android may silence them in the background. */
export const callService: CallService = {
  isThere: () => !!getModule(),
  async askToNotify() {
    if (Platform.OS !== 'android' || Platform.Version < FIRST_ASKING_ANDROID) return;
    await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.POST_NOTIFICATIONS);
  },
  async start({ heartbeat, ...notice }) {
    await getModule()?.startCallForeground({ ...notice, ...heartbeat });
  },
  async stop() {
    await getModule()?.stopCallForeground();
  },
};
