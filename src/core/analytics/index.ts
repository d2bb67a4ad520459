export { buildGroupTrackInfo } from './buildGroupTrackInfo';
export { describeFailure } from './describeFailure';
export { sensorTrack, type TrackProperties } from './sensorTrack';
