import { sensorTrack } from '@/core/analytics';
import {
  ensureVoiceCallSessionId,
  getVoiceCallRechargeOptionLabel,
  getVoiceCallTrackPayload,
  VOICE_CALL_PAYMENT_TYPE,
} from '../session';

/** The call for which the user buys minutes. */
export interface RechargedCall {
  roleId?: string;
  roleTitle?: string;
  /** The id of the call's last session. Undefined if the call has not had a session yet. */
  callId?: string;
}

export interface CallMinutesPackage {
  productId: string;
  minutes: number;
  pirraPrice: number;
}

const getProperties = (
  call: RechargedCall,
  payment: { ref?: string; content?: string },
  failureReason?: string,
) =>
  getVoiceCallTrackPayload(call, {
    includeContentType: true,
    contentInfo: { content: failureReason },
    paymentInfo: { ...payment, type: VOICE_CALL_PAYMENT_TYPE },
  });

/** All events of a purchase have the same id in analytics. Creates this id if there is none. */
const ensurePurchaseId = () =>
  ensureVoiceCallSessionId(sensorTrack.session_id, () => sensorTrack.updateSessionId());

export function trackRechargeView(call: RechargedCall): void {
  ensurePurchaseId();
  sensorTrack.view('consume_window_view', getProperties(call, { ref: 'insufficient_balance' }));
}

export function trackPackageChoice(call: RechargedCall, option: CallMinutesPackage): void {
  ensurePurchaseId();
  const content = getVoiceCallRechargeOptionLabel(option);
  sensorTrack.click('consume_window_click', getProperties(call, { content }));
}

export function trackRechargeOrder(call: RechargedCall, option: CallMinutesPackage): void {
  const content = getVoiceCallRechargeOptionLabel(option);
  sensorTrack.click('consume_click', getProperties(call, { content }));
}

export function trackFailedRecharge(
  call: RechargedCall,
  option: CallMinutesPackage,
  reason: string,
): void {
  const content = getVoiceCallRechargeOptionLabel(option);
  sensorTrack.click('consume_failed', getProperties(call, { content }, reason));
}

export function trackRechargeSuccess(
  call: RechargedCall,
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
