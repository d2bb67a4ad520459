/** With what a user enters a room. */
export interface RoomParams {
  sdkAppId: number;
  userId: string;
  userSig: string;
  roomId: number;
}

export interface RoomEvents {
  /** Positive: entered after so many milliseconds. Anything else says why not. */
  onEnterRoom: { result: number };
  /** 0: by the user's own wish; anything else: the server closed the room or sent the user out. */
  onExitRoom: { reason: number };
  /** The line is broken, and nothing has come since that time (ms). It may come back by itself. */
  onConnectionLost: { since: number };
  onConnectionRecovery: object;
  onRemoteUserEnterRoom: { userId: string };
  onRemoteUserLeaveRoom: { userId: string };
  onRecvCustomCmdMsg: { cmdID: number; message: string };
  /** Volumes from 0 to 100; above 10 somebody speaks. The user's own has an empty id. */
  onUserVoiceVolume: { userVolumes: { userId: string; volume: number }[] };
  /** The visit is over. The message is a text key. */
  onError: { errCode: number; errMsg: string };
}

export type RoomEvent = keyof RoomEvents;
export type RoomListener = <Event extends RoomEvent>(
  event: Event,
  params: RoomEvents[Event],
) => void;

/**
 * A room for sound, in which the user meets a role's agent. It may be entered again after it was
 * left. What settles late for an earlier visit tells the listener nothing any more.
 */
export interface CallRoom {
  /** There is one listener; a new one takes the place of the last. */
  registerListener(listener: RoomListener): void;
  unRegisterAllListener(): void;
  /** Resolves once the entry was asked for; `onEnterRoom` tells how it went. */
  enterRoom(params: RoomParams): Promise<void>;
  /** Opens the microphone, muted if `muteLocalAudio` last said so. */
  startLocalAudio(): Promise<void>;
  /** Also before the microphone is open. Nothing of what is said while muted leaves the device. */
  muteLocalAudio(muted: boolean): Promise<void>;
  /** Through the loudspeaker, or else the earpiece. */
  setAudioRoute(toSpeaker: boolean): Promise<void>;
  /** 100 leaves the sound as it is. */
  setAudioPlayoutVolume(volume: number): Promise<void>;
  /** Reports volumes every so many milliseconds. */
  enableAudioVolumeEvaluation(intervalMs: number): Promise<void>;
  sendCustomCmdMsg(cmdId: number, message: string): Promise<void>;
  /** Closes the microphone and the sound at once, whatever the network does. */
  exitRoom(): Promise<void>;
  /** Leaves the room, if it is in one, and frees all that it holds. */
  destroy(): void;
}

/** The address is that of the backend, or empty for the one that the page came from. */
export type CreateCallRoom = (backendUrl: string) => CallRoom;
