import { sensorTrack } from '@/core/analytics';
import type { RedPacketMessageContent } from '@/model';

/** Reports to analytics what the user does with a red packet (a gift of money). */
export const trackRedPacketEvent = (
  event: string,
  { redPacketId, redPacketType, amount }: RedPacketMessageContent,
  label?: string,
): void =>
  sensorTrack.click(event, {
    content_info: { id: redPacketId, type: 'RED_PACKET', content: String(amount), label },
    content_add_info: { type: redPacketType },
  });
