import { sensorTrack } from '../analytics';
import { initSentry } from '../diagnostics';

/** Starts analytics and crash reporting. Can be called more than once. */
export function initSdks(): void {
  sensorTrack.init();
  initSentry();
}
