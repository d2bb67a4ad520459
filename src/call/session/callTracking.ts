import type { AnalyticsProperties } from '@/core/analytics';

const VOICE_CALL_CONTENT_TYPE = 'voice_call';
export const VOICE_CALL_PAYMENT_TYPE = 'voice_call';

type AnalyticsPropertyGroup = Record<string, string | null | undefined>;

interface TrackedCall {
  roleId?: string;
  roleTitle?: string;
  /** The id of the call's session. Undefined before the session begins. */
  callId?: string;
}

interface CallAnalyticsOptions {
  contentInfo?: AnalyticsPropertyGroup;
  /**
   * Whether the analytics event contains the content type "voice call". By default, true if the
   * call has an id.
   */
  includeContentType?: boolean;
  paymentInfo?: AnalyticsPropertyGroup;
}

function removeEmptyProperties(group: AnalyticsPropertyGroup): Record<string, string> | undefined {
  const entries = Object.entries(group).filter((entry): entry is [string, string] => !!entry[1]);
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

const buildVoiceCallPageInfo = ({ roleId, roleTitle }: TrackedCall) =>
  removeEmptyProperties({ id: roleId, title: roleTitle, type: 'ROLE' });

const buildVoiceCallContentInfo = (
  { callId }: TrackedCall,
  { contentInfo, includeContentType = !!callId }: CallAnalyticsOptions = {},
) =>
  removeEmptyProperties({
    id: callId,
    type: includeContentType ? VOICE_CALL_CONTENT_TYPE : undefined,
    ...contentInfo,
  });

/**
 * Returns the properties of an analytics event about a call: the role, the call and the payment.
 */
export function getVoiceCallTrackPayload(
  call: TrackedCall,
  options: CallAnalyticsOptions = {},
): AnalyticsProperties {
  const groups = {
    page_info: buildVoiceCallPageInfo(call),
    content_info: buildVoiceCallContentInfo(call, options),
    payment_info: removeEmptyProperties(options.paymentInfo ?? {}),
  };
  return Object.fromEntries(Object.entries(groups).filter(([, group]) => group));
}

/**
 * Returns the id that links the analytics events of one purchase of call minutes. This is not the
 * id of a call.
 */
export const ensureVoiceCallSessionId = (current: string, renew: () => string): string =>
  current || renew();

/**
 * Returns the label of a package of call minutes for analytics. The label is the same in all
 * languages, so do not translate it.
 */
export const getVoiceCallRechargeOptionLabel = ({
  minutes,
  pirraPrice,
}: {
  minutes: number;
  pirraPrice: number;
}): string => `${minutes}分钟/${pirraPrice}pirra`;
