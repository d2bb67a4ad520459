export { sensorTrack, type TrackProperties } from './sensorTrack';
