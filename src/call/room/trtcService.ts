import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import {
  createCallRoom,
  type CallRoom,
  type CallRoomListener,
  type CallRoomParams,
} from '@/platform/call-room';
import {
  createInterruptMessageToAi,
  createTextMessageToAi,
  MESSAGE_TO_AI_CMD_ID,
  type SenderAndReceiver,
} from '../session';

/** Undefined between two calls. */
let currentRoom: CallRoom | undefined;
let currentListener: CallRoomListener | undefined;

/**
 * Creates the room when a call first needs it, because the user can change the microphone and the
 * speaker before the app enters the room. A room that was never entered opens no microphone, and
 * need not be released.
 */
function getOrCreateRoom(): CallRoom {
  currentRoom ??= createCallRoom(apiClient.getBaseUrl());
  return currentRoom;
}

/** Makes the next call use a new room. Returns the current room, which the caller must release. */
function detachRoom(): CallRoom | undefined {
  const room = currentRoom;
  currentRoom = undefined;
  currentListener = undefined;
  return room;
}

function releaseRoom(room: CallRoom): void {
  room.unRegisterAllListener();
  room.destroy();
}

/** Controls the room of the current voice call, and logs each operation. */
export const trtcService = {
  /** Replaces the listener of the room, because a room has only one listener. */
  addListener(listener: CallRoomListener): { remove(): void } {
    logger.log('[TRTC] registerListener');
    const room = getOrCreateRoom();
    room.registerListener(listener);
    currentListener = listener;
    return {
      remove() {
        if (currentListener === listener) room.unRegisterAllListener();
      },
    };
  },

  async enterAudioRoom(params: CallRoomParams): Promise<void> {
    const { roomId, userId, sdkAppId } = params;
    logger.log('[TRTC] enterAudioRoom', { roomId, userId, sdkAppId });
    await getOrCreateRoom().enterRoom(params);
  },
  async startLocalAudio(): Promise<void> {
    logger.log('[TRTC] startLocalAudio');
    await getOrCreateRoom().startLocalAudio();
  },
  async setMuted(muted: boolean): Promise<void> {
    logger.log('[TRTC] muteLocalAudio', { muted });
    await getOrCreateRoom().muteLocalAudio(muted);
  },
  async setSpeakerEnabled(enabled: boolean): Promise<void> {
    logger.log('[TRTC] setAudioRoute', { enabled });
    await getOrCreateRoom().setAudioRoute(enabled);
  },
  async setAudioPlayoutVolume(volume: number): Promise<void> {
    logger.log('[TRTC] setAudioPlayoutVolume', { volume });
    await getOrCreateRoom().setAudioPlayoutVolume(volume);
  },
  async enableAudioVolumeEvaluation(intervalMs: number): Promise<void> {
    logger.log('[TRTC] enableAudioVolumeEvaluation', { intervalMs });
    await getOrCreateRoom().enableAudioVolumeEvaluation(intervalMs);
  },

  async sendTextToAI(participantIds: SenderAndReceiver, message: string): Promise<void> {
    logger.log('[TRTC-AI] sendTextToAI', { botId: participantIds.botId });
    const command = createTextMessageToAi(participantIds, message);
    await getOrCreateRoom().sendCustomCmdMsg(MESSAGE_TO_AI_CMD_ID, command);
  },
  async sendInterrupt(participantIds: SenderAndReceiver): Promise<void> {
    logger.log('[TRTC-AI] sendInterrupt', { botId: participantIds.botId });
    const command = createInterruptMessageToAi(participantIds);
    await getOrCreateRoom().sendCustomCmdMsg(MESSAGE_TO_AI_CMD_ID, command);
  },

  /** Leaves the room after a pause or an error. The call can enter the same room again. */
  async exitRoom(): Promise<void> {
    if (!currentRoom) return;
    logger.log('[TRTC] exitRoom');
    await currentRoom.exitRoom();
  },
  /** Leaves and releases the room at the end of the call. The next call can begin immediately. */
  async cleanup(): Promise<void> {
    const room = detachRoom();
    if (!room) return;
    logger.log('[TRTC] cleanup');
    try {
      await room.exitRoom();
    } finally {
      releaseRoom(room);
    }
  },
  /** Releases the room immediately, without the event `onExitRoom`. */
  destroy(): void {
    const room = detachRoom();
    if (!room) return;
    logger.log('[TRTC] destroySharedInstance');
    releaseRoom(room);
  },
};
