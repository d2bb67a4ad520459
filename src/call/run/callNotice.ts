import { apiClient } from '@/core/api';
import { getUUID } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { callService, type CallNotice } from '@/platform/call-service';
import { createQueue } from '@/platform/queue';
import { HEARTBEAT_MS } from './startHeartbeat';

/** One after the other: a stop that overtook its start would leave the notice standing. */
const queue = createQueue();

const queueStep = (step: () => Promise<void>, name: string): Promise<void> =>
  queue(step).catch((error) => logger.warning(`[TRTC] ${name} failed`, error));

function getHeartbeat(conversationId: string): CallNotice['heartbeat'] {
  const baseUrl = apiClient.getBaseUrl();
  const accessToken = apiClient.getToken();
  if (baseUrl && accessToken) {
    return { baseUrl, accessToken, deviceId: getUUID(), conversationId, intervalMs: HEARTBEAT_MS };
  }
  logger.warning('[TRTC] foreground heartbeat disabled: missing baseUrl/token');
  return undefined;
}

/** Keeps the call alive in the background, once there is a conversation with its heartbeat too. */
export const showCallNotice = (roleName?: string, conversationId?: string): Promise<void> =>
  queueStep(
    () =>
      callService.start({
        title: roleName ? i18n.t('正在与 {{name}} 通话', { name: roleName }) : i18n.t('通话进行中'),
        text: i18n.t('点击返回 Ombrin'),
        heartbeat: conversationId ? getHeartbeat(conversationId) : undefined,
      }),
    'startCallForeground',
  );

export const hideCallNotice = (): void => void queueStep(callService.stop, 'stopCallForeground');
