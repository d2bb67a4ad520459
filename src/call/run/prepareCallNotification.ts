import { AppState } from 'react-native';
import { logger } from '@/core/diagnostics';
import { voiceCallForegroundService } from '@/platform/call-service';
import { showCallNotification } from './callNotification';
import type { CallSegment } from './CallSegment';

/**
 * Requests the permission for notifications, and shows the notification of the call. Rejects if the
 * segment ends.
 */
export function prepareCallNotification(segment: CallSegment, roleName?: string): Promise<void> {
  // Android starts the notification's foreground service only while the app is in the foreground.
  // Permission dialogs can move the app to the background, so wait until the app has returned.
  return segment.run(
    () => waitForForeground(segment.signal),
    requestNotificationPermission,
    () => waitForForeground(segment.signal),
    () => showCallNotification({ roleName }),
  );
}

async function requestNotificationPermission(): Promise<void> {
  try {
    await voiceCallForegroundService.requestNotificationPermission();
  } catch (error) {
    logger.warning('[TRTC] request notification permission failed', error);
  }
}

/**
 * Resolves when the app is in the foreground, or when the signal is aborted. In browsers, the
 * foreground is a visible tab.
 */
function waitForForeground(signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted || AppState.currentState === 'active') {
      resolve();
      return;
    }
    const finish = () => {
      subscription.remove();
      signal.removeEventListener('abort', finish);
      resolve();
    };
    const subscription = AppState.addEventListener('change', (state) => {
      if (state === 'active') finish();
    });
    signal.addEventListener('abort', finish);
  });
}
