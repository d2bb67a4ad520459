export { createCallRoom } from './createCallRoom';
export { hasEarpiece } from './earpiece';
export type { CallRoom, RoomEvent, RoomEvents, RoomListener, RoomParams } from './types';
