export interface CallRoomParams {
  sdkAppId: number;
  userId: string;
  userSig: string;
  roomId: number;
}

export interface CallRoomEvents {
  /**
   * If the user has entered the room, `result` is the time that this took, in milliseconds.
   * Otherwise, `result` is an error code, which is 0 or negative.
   */
  onEnterRoom: { result: number };
  /**
   * `reason` is 0 if the user has left the room. Otherwise, the server has closed the room or
   * removed the user.
   */
  onExitRoom: { reason: number };
  /**
   * The connection is broken, and the room tries to connect again. `since` is the time at which the
   * connection broke, as returned by `performance.now()`.
   */
  onConnectionLost: { since: number };
  onConnectionRecovery: object;
  onRemoteUserEnterRoom: { userId: string };
  onRemoteUserLeaveRoom: { userId: string };
  onRecvCustomCmdMsg: { cmdID: number; message: string };
  /**
   * The volume of each participant, from 0 to 100. Speech is above 10. The entry with an empty id
   * is the user's own.
   */
  onUserVoiceVolume: { userVolumes: { userId: string; volume: number }[] };
  /** An error has ended the call. `errMsg` is a translation key. */
  onError: { errCode: number; errMsg: string };
}

export type CallRoomEvent = keyof CallRoomEvents;
export type CallRoomListener = <Event extends CallRoomEvent>(
  event: Event,
  params: CallRoomEvents[Event],
) => void;

/**
 * A voice call between the user and a role (an AI character). Call `startLocalAudio` and
 * `enableAudioVolumeEvaluation` after each `enterRoom`. The other settings can be changed at any
 * time, and stay in effect when the user enters again.
 */
export interface CallRoom {
  /** Replaces the previous listener. */
  registerListener(listener: CallRoomListener): void;
  unRegisterAllListener(): void;
  /**
   * Starts to enter the room, and resolves immediately. The event `onEnterRoom` reports the result.
   */
  enterRoom(params: CallRoomParams): Promise<void>;
  /** Opens the microphone. The microphone is muted if `muteLocalAudio(true)` was called before. */
  startLocalAudio(): Promise<void>;
  /**
   * Mutes or unmutes the user. Can be called before the microphone is open. While muted, no sound
   * leaves the device.
   */
  muteLocalAudio(muted: boolean): Promise<void>;
  /** Selects the loudspeaker or the earpiece. */
  setAudioRoute(toSpeaker: boolean): Promise<void>;
  /** Sets the volume of the role's voice, from 0 to 100. 100 is the original volume. */
  setAudioPlayoutVolume(volume: number): Promise<void>;
  /** Fires an `onUserVoiceVolume` event every `intervalMs` ms, until the user leaves the room. */
  enableAudioVolumeEvaluation(intervalMs: number): Promise<void>;
  sendCustomCmdMsg(cmdId: number, message: string): Promise<void>;
  /** Leaves the room, closes the microphone and stops the sound. Does not wait for the network. */
  exitRoom(): Promise<void>;
  /** Leaves the room, if the user is in it, and removes the listener. */
  destroy(): void;
}

/** In browsers, `backendUrl` may be empty. The call then uses the server of the page. */
export type CreateCallRoom = (backendUrl: string) => CallRoom;
