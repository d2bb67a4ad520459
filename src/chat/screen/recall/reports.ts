import { sensorTrack, type TrackProperties } from '@/core/analytics';

/** What analytics knows of the open chat; absent until the role is loaded. */
export type PageRecord = NonNullable<TrackProperties['page_info']>;

/** Tells analytics what happens on a page, as soon as the page can be named. */
export function createReporter(page?: PageRecord) {
  const tell = (kind: 'view' | 'click') => (event: string, properties?: TrackProperties) => {
    if (page) sensorTrack[kind](event, { ...properties, page_info: page });
  };
  return { view: tell('view'), click: tell('click') };
}
