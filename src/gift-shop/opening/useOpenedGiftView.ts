import { useEffect } from 'react';
import { sensorTrack, type TrackProperties } from '@/core/analytics';
import type { OpenedGift } from './readGift';

/** How analytics describes the chat in which a gift is opened. */
export type PageTrackInfo = NonNullable<TrackProperties['page_info']>;

/** Returns the analytics properties of an opened gift. */
export const describeGift = ({ productCode, cabinetEntryId }: OpenedGift) => ({
  content_info: { id: productCode, type: 'GIFT' },
  content_add_info: { id: cabinetEntryId, type: 'GIFT_HISTORY' },
  event_info: { current_page_name: 'GIFT_DISPLAY' },
});

/**
 * Reports a page view for an opened gift. Sets the chat as the current page before that, and again
 * when the gift closes.
 */
export function useOpenedGiftView(gift?: OpenedGift, pageInfo?: PageTrackInfo): void {
  useEffect(() => {
    if (!gift) return undefined;
    const setChatAsPage = () => {
      if (pageInfo) sensorTrack.updatePageInfo(pageInfo);
    };
    setChatAsPage();
    sensorTrack.pageView(describeGift(gift));
    return setChatAsPage;
  }, [gift, pageInfo]);
}
