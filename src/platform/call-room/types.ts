/** What a user needs to enter a room. */
export interface RoomParams {
  sdkAppId: number;
  userId: string;
  userSig: string;
  roomId: number;
}

export interface RoomEvents {
  /** A positive result is the time that entering took, in milliseconds. Others are error codes. */
  onEnterRoom: { result: number };
  /** 0 if the user left. Other reasons mean that the server closed the room or removed the user. */
  onExitRoom: { reason: number };
  /** The connection is broken since that time (ms). The room reconnects by itself, if possible. */
  onConnectionLost: { since: number };
  onConnectionRecovery: object;
  onRemoteUserEnterRoom: { userId: string };
  onRemoteUserLeaveRoom: { userId: string };
  onRecvCustomCmdMsg: { cmdID: number; message: string };
  /** Volumes from 0 to 100; speech is above 10. The user's own entry has an empty id. */
  onUserVoiceVolume: { userVolumes: { userId: string; volume: number }[] };
  /** The user is no longer in the room. `errMsg` is a translation key. */
  onError: { errCode: number; errMsg: string };
}

export type RoomEvent = keyof RoomEvents;
export type RoomListener = <Event extends RoomEvent>(
  event: Event,
  params: RoomEvents[Event],
) => void;

/**
 * A voice call between the user and a role, which the server's agent speaks for. The user can enter
 * again after leaving. The listener gets no events of earlier visits.
 */
export interface CallRoom {
  /** Replaces the previous listener. */
  registerListener(listener: RoomListener): void;
  unRegisterAllListener(): void;
  /** Starts to enter and resolves at once. `onEnterRoom` reports the result. */
  enterRoom(params: RoomParams): Promise<void>;
  /** Opens the microphone. It is muted if `muteLocalAudio(true)` was called before. */
  startLocalAudio(): Promise<void>;
  /** Can be called before the microphone is open. Muted sound never leaves the device. */
  muteLocalAudio(muted: boolean): Promise<void>;
  /** Selects the loudspeaker or the earpiece. */
  setAudioRoute(toSpeaker: boolean): Promise<void>;
  /** From 0 to 100, where 100 is the original volume. */
  setAudioPlayoutVolume(volume: number): Promise<void>;
  /** Starts to send `onUserVoiceVolume` events. */
  enableAudioVolumeEvaluation(intervalMs: number): Promise<void>;
  sendCustomCmdMsg(cmdId: number, message: string): Promise<void>;
  /** Leaves the room and closes the microphone and the sound, without waiting for the network. */
  exitRoom(): Promise<void>;
  /** Leaves the room, if the user is in it, and removes the listener. */
  destroy(): void;
}

/** `backendUrl` may be empty in browsers, for the server that the page came from. */
export type CreateCallRoom = (backendUrl: string) => CallRoom;
