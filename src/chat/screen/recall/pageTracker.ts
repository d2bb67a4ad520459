import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';

/** Describes the open chat in analytics events. */
export type AnalyticsPageInfo = NonNullable<AnalyticsProperties['page_info']>;

/** Returns functions that send analytics events, or that do nothing if `page` is undefined. */
export function createPageTracker(page?: AnalyticsPageInfo) {
  const createTrackFunction =
    (kind: 'view' | 'click') => (event: string, properties?: AnalyticsProperties) => {
      if (page) sensorTrack[kind](event, { ...properties, page_info: page });
    };
  return { view: createTrackFunction('view'), click: createTrackFunction('click') };
}
