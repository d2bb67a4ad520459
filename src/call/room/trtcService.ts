import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import {
  createCallRoom,
  type CallRoom,
  type CallRoomListener,
  type CallRoomParams,
} from '@/platform/call-room';
import {
  AI_COMMAND_CMD_ID,
  createInterruptCommand,
  createTextCommand,
  type CommandParticipants,
} from '../session';

/**
 * The room of the current call. Created by the first method that needs a room, and released by
 * `cleanup`.
 */
let currentRoom: CallRoom | undefined;

function getOrCreateRoom(): CallRoom {
  currentRoom ??= createCallRoom(apiClient.getBaseUrl());
  return currentRoom;
}

function releaseRoom(room: CallRoom): void {
  room.unRegisterAllListener();
  room.destroy();
}

/**
 * Controls the call room. There is only one room at a time, which is created when a call needs it.
 * Methods that end a call never create a room. The promises reject if the room fails.
 */
export const trtcService = {
  /** Sets the listener of the room, and replaces the previous one. */
  addListener(listener: CallRoomListener): { remove(): void } {
    const room = getOrCreateRoom();
    room.registerListener(listener);
    return { remove: () => room.unRegisterAllListener() };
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

  async sendTextToAI(agent: CommandParticipants, message: string): Promise<void> {
    logger.log('[TRTC-AI] sendTextToAI', { botId: agent.botId });
    await getOrCreateRoom().sendCustomCmdMsg(AI_COMMAND_CMD_ID, createTextCommand(agent, message));
  },
  async sendInterrupt(agent: CommandParticipants): Promise<void> {
    logger.log('[TRTC-AI] sendInterrupt', { botId: agent.botId });
    await getOrCreateRoom().sendCustomCmdMsg(AI_COMMAND_CMD_ID, createInterruptCommand(agent));
  },

  async exitRoom(): Promise<void> {
    if (!currentRoom) return;
    logger.log('[TRTC] exitRoom');
    await currentRoom.exitRoom();
  },
  /**
   * Leaves the room, and releases it even if the request to leave fails. The next call can create a
   * new room without waiting for this promise.
   */
  async cleanup(): Promise<void> {
    const room = currentRoom;
    if (!room) return;
    currentRoom = undefined;
    logger.log('[TRTC] cleanup');
    try {
      await room.exitRoom();
    } finally {
      releaseRoom(room);
    }
  },
  destroy(): void {
    if (!currentRoom) return;
    logger.log('[TRTC] destroySharedInstance');
    releaseRoom(currentRoom);
    currentRoom = undefined;
  },
};
