import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';

/** Describes the open chat in analytics events. */
export type AnalyticsPageInfo = NonNullable<AnalyticsProperties['page_info']>;

/** Sends an event about a press in the open chat, or nothing if `page` is undefined. */
export function trackPress(
  page: AnalyticsPageInfo | undefined,
  event: string,
  properties?: AnalyticsProperties,
): void {
  if (page) sensorTrack.click(event, { ...properties, page_info: page });
}

/** Returns functions that send events about a modal with the buttons "Confirm" and "Cancel". */
export const createModalTracker = (
  page: AnalyticsPageInfo | undefined,
  modal: { id: string; title: string },
) => ({
  trackOpening(): void {
    if (page) sensorTrack.view('popup_window_view', { content_info: modal, page_info: page });
  },
  trackButton: (content: 'confirm' | 'cancel') =>
    trackPress(page, 'popup_window_click', { content_info: { ...modal, content } }),
});
