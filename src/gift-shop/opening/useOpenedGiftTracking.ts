import { useEffect, useEffectEvent } from 'react';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import type { OpenedGift } from './parseGiftMessage';

/** Describes the chat in which a gift is opened, for the field `page_info` of analytics events. */
export type PageTrackInfo = NonNullable<AnalyticsProperties['page_info']>;

export const getGiftTrackingProperties = ({ productCode, cabinetEntryId }: OpenedGift) => ({
  content_info: { id: productCode, type: 'GIFT' },
  content_add_info: { id: cabinetEntryId, type: 'GIFT_HISTORY' },
  event_info: { current_page_name: 'GIFT_DISPLAY' },
});

/**
 * Reports a page view to analytics when the user opens a gift. The gift appears in a modal over the
 * chat, so `page_info` still describes the chat.
 */
export function useOpenedGiftTracking(gift?: OpenedGift, pageInfo?: PageTrackInfo): void {
  const setChatAsPage = useEffectEvent(() => {
    if (pageInfo) sensorTrack.updatePageInfo(pageInfo);
  });
  useEffect(() => {
    if (!gift) return undefined;
    setChatAsPage();
    sensorTrack.pageView(getGiftTrackingProperties(gift));
    return () => setChatAsPage();
  }, [gift]);
}
