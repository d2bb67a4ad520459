export { buildGroupTrackInfo } from './buildGroupTrackInfo';
export { sensorTrack, type TrackProperties } from './sensorTrack';
