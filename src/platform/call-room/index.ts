export { createCallRoom } from './createCallRoom';
export { darkenAtEar, hasEarpiece } from './earpiece';
export type {
  CallRoom,
  CallRoomEvent,
  CallRoomEvents,
  CallRoomListener,
  CallRoomParams,
} from './types';
