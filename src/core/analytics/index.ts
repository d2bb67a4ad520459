export { buildGroupTrackInfo } from './buildGroupTrackInfo';
export { getFailureReason } from './getFailureReason';
export { sensorTrack, type TrackProperties } from './sensorTrack';
