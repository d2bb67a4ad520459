import { sensorTrack, type TrackProperties } from '@/core/analytics';

/** Describes the open chat to analytics. */
export type PageInfo = NonNullable<TrackProperties['page_info']>;

/** Returns functions that report events on a page. They do nothing until the page is known. */
export function createPageReporter(page?: PageInfo) {
  const createTrackFunction =
    (kind: 'view' | 'click') => (event: string, properties?: TrackProperties) => {
      if (page) sensorTrack[kind](event, { ...properties, page_info: page });
    };
  return { view: createTrackFunction('view'), click: createTrackFunction('click') };
}
