import { useEffect } from 'react';
import { sensorTrack, type TrackProperties } from '@/core/analytics';
import type { OpenedGift } from './readGift';

/** What analytics knows of the chat behind a gift. */
export type PageTrackInfo = NonNullable<TrackProperties['page_info']>;

export const describeGift = ({ productCode, cabinetEntryId }: OpenedGift) => ({
  content_info: { id: productCode, type: 'GIFT' },
  content_add_info: { id: cabinetEntryId, type: 'GIFT_HISTORY' },
  event_info: { current_page_name: 'GIFT_DISPLAY' },
});

/** Reports a gift that is shown as a page of its own, and gives the page back to the chat. */
export function useGiftViews(gift?: OpenedGift, pageInfo?: PageTrackInfo): void {
  useEffect(() => {
    if (!gift) return undefined;
    const namePage = () => pageInfo && sensorTrack.updatePageInfo(pageInfo);
    namePage();
    sensorTrack.pageView(describeGift(gift));
    return namePage;
  }, [gift, pageInfo]);
}
