export { createCallRoom } from './createCallRoom';
export { darkenAtEar, hasEarpiece } from './earpiece';
export type { CallRoom, RoomEvent, RoomEvents, RoomListener, RoomParams } from './types';
