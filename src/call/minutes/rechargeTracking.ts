import { sensorTrack } from '@/core/analytics';
import {
  ensureVoiceCallSessionId,
  getVoiceCallRechargeOptionLabel,
  getVoiceCallTrackPayload,
  VOICE_CALL_PAYMENT_TYPE,
} from '../session';

export interface CallAnalyticsInfo {
  roleId?: string;
  roleTitle?: string;
  /**
   * The `sessionId` of the call's last session on the server. The call gets a new session after
   * each pause. Undefined before the first session.
   */
  callId?: string;
}

export interface CallMinutesPackage {
  productId: string;
  minutes: number;
  pirraPrice: number;
}

const getCallMinutesPurchaseProperties = (
  call: CallAnalyticsInfo,
  payment: { ref?: string; content?: string },
  failureReason?: string,
) =>
  getVoiceCallTrackPayload(call, {
    includeContentType: true,
    contentInfo: { content: failureReason },
    paymentInfo: { ...payment, type: VOICE_CALL_PAYMENT_TYPE },
  });

/**
 * Makes sure that `sensorTrack` has a session id, which it adds to all analytics events of a purchase.
 */
const ensureAnalyticsSessionId = () =>
  ensureVoiceCallSessionId(sensorTrack.session_id, () => sensorTrack.updateSessionId());

export function trackMinutesPurchaseSheetShown(call: CallAnalyticsInfo): void {
  ensureAnalyticsSessionId();
  sensorTrack.view(
    'consume_window_view',
    getCallMinutesPurchaseProperties(call, { ref: 'insufficient_balance' }),
  );
}

export function trackMinutesPackageSelected(
  call: CallAnalyticsInfo,
  option: CallMinutesPackage,
): void {
  ensureAnalyticsSessionId();
  const content = getVoiceCallRechargeOptionLabel(option);
  sensorTrack.click('consume_window_click', getCallMinutesPurchaseProperties(call, { content }));
}

export function trackMinutesPackageOrdered(
  call: CallAnalyticsInfo,
  option: CallMinutesPackage,
): void {
  const content = getVoiceCallRechargeOptionLabel(option);
  sensorTrack.click('consume_click', getCallMinutesPurchaseProperties(call, { content }));
}

export function trackMinutesPurchaseFailed(
  call: CallAnalyticsInfo,
  option: CallMinutesPackage,
  reason: string,
): void {
  const content = getVoiceCallRechargeOptionLabel(option);
  sensorTrack.click('consume_failed', getCallMinutesPurchaseProperties(call, { content }, reason));
}

export function trackMinutesPurchaseSucceeded(
  call: CallAnalyticsInfo,
  option: CallMinutesPackage,
  purchaseId: string,
): void {
  const paymentInfo = {
    id: purchaseId,
    content: getVoiceCallRechargeOptionLabel(option),
    type: VOICE_CALL_PAYMENT_TYPE,
  };
  sensorTrack.track('consume_success', getVoiceCallTrackPayload(call, { paymentInfo }));
}
