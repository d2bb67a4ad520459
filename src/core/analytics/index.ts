export { buildGroupTrackInfo } from './buildGroupTrackInfo';
export { getFailureReason } from './getFailureReason';
export { sensorTrack, type AnalyticsProperties } from './sensorTrack';
