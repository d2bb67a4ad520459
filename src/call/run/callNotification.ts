import { apiClient } from '@/core/api';
import { getUUID } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import {
  voiceCallForegroundService,
  type VoiceCallForegroundServiceOptions,
} from '@/platform/call-service';
import { createTaskQueue } from '@/platform/queue';
import { HEARTBEAT_INTERVAL_MS } from './startHeartbeat';

/**
 * Runs the requests to show and hide the notification one after another. If a request to hide the
 * notification overtook the request to show it, the notification would stay on the screen after the
 * call.
 */
const notificationQueue = createTaskQueue();

async function runInNotificationQueue(step: () => Promise<void>, name: string): Promise<void> {
  try {
    await notificationQueue(step);
  } catch (error) {
    logger.warning(`[TRTC] ${name} failed`, error);
  }
}

/**
 * The access token with which the native service sends heartbeats. Undefined until the service has
 * accepted a token.
 */
let accessTokenOfService: string | null | undefined;

interface CallNotificationOptions {
  roleName?: string;
  /**
   * The `id` of the call's session. If set, the native service also reports to the server that the
   * call is still running, because Android may pause JavaScript in the background.
   */
  conversationId?: string;
}

/** Shows or updates the notification that keeps a call alive in the background. Never rejects. */
export function showCallNotification({
  roleName,
  conversationId,
}: CallNotificationOptions): Promise<void> {
  return runInNotificationQueue(async () => {
    const accessToken = apiClient.getToken();
    accessTokenOfService = undefined;
    await voiceCallForegroundService.start({
      title: roleName ? i18n.t('正在与 {{name}} 通话', { name: roleName }) : i18n.t('通话进行中'),
      text: i18n.t('点击返回 Ombrin'),
      heartbeat: conversationId ? createHeartbeatOptions(conversationId, accessToken) : undefined,
    });
    accessTokenOfService = accessToken;
  }, 'startCallForeground');
}

function createHeartbeatOptions(
  conversationId: string,
  accessToken: string | null,
): VoiceCallForegroundServiceOptions['heartbeat'] {
  const baseUrl = apiClient.getBaseUrl();
  if (!baseUrl || !accessToken) {
    logger.warning('[TRTC] foreground heartbeat disabled: missing baseUrl/token');
    return undefined;
  }
  const intervalMs = HEARTBEAT_INTERVAL_MS;
  return { baseUrl, accessToken, deviceId: getUUID(), conversationId, intervalMs };
}

/**
 * Passes a new access token to the native service. Call this after each heartbeat from JavaScript,
 * because that request refreshes an expired token.
 */
export function updateTokenOfCallNotification(notification: CallNotificationOptions): void {
  if (apiClient.getToken() !== accessTokenOfService) void showCallNotification(notification);
}

export function hideCallNotification(): void {
  void runInNotificationQueue(() => voiceCallForegroundService.stop(), 'stopCallForeground');
}
