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

/** Logs an operation, and returns the current room. Creates a room if there is none. */
function getOrCreateRoom(operation: string, details: object = {}): CallRoom {
  logger.log(operation, details);
  currentRoom ??= createCallRoom(apiClient.getBaseUrl());
  return currentRoom;
}

function releaseRoom(room: CallRoom): void {
  room.unRegisterAllListener();
  room.destroy();
}

/**
 * Controls the call room. There is only one room at a time. The promises reject if the room fails.
 *
 * The first method that needs the room creates it. This can be `setMuted` or `setSpeakerEnabled`,
 * because their buttons work while the call still rings. The three methods that end a call never
 * create a room:
 * - `exitRoom` leaves the room, and keeps it for the next session of the same call.
 * - `cleanup` leaves the room at the end of a call, and releases it.
 * - `destroy` releases the room without leaving it.
 *
 * Do not call the other methods after `cleanup`, unless another call begins. They would create a
 * room that is never released.
 */
export const trtcService = {
  /** Sets the listener of the room, and replaces the previous one. */
  addListener(listener: CallRoomListener): { remove(): void } {
    const room = getOrCreateRoom('[TRTC] registerListener');
    room.registerListener(listener);
    return { remove: () => room.unRegisterAllListener() };
  },

  async enterAudioRoom(params: CallRoomParams): Promise<void> {
    const { roomId, userId, sdkAppId } = params;
    await getOrCreateRoom('[TRTC] enterAudioRoom', { roomId, userId, sdkAppId }).enterRoom(params);
  },
  async startLocalAudio(): Promise<void> {
    await getOrCreateRoom('[TRTC] startLocalAudio').startLocalAudio();
  },
  async setMuted(muted: boolean): Promise<void> {
    await getOrCreateRoom('[TRTC] muteLocalAudio', { muted }).muteLocalAudio(muted);
  },
  async setSpeakerEnabled(enabled: boolean): Promise<void> {
    await getOrCreateRoom('[TRTC] setAudioRoute', { enabled }).setAudioRoute(enabled);
  },
  async setAudioPlayoutVolume(volume: number): Promise<void> {
    await getOrCreateRoom('[TRTC] setAudioPlayoutVolume', { volume }).setAudioPlayoutVolume(volume);
  },
  async enableAudioVolumeEvaluation(intervalMs: number): Promise<void> {
    const room = getOrCreateRoom('[TRTC] enableAudioVolumeEvaluation', { intervalMs });
    await room.enableAudioVolumeEvaluation(intervalMs);
  },

  async sendTextToAI(agent: CommandParticipants, message: string): Promise<void> {
    const room = getOrCreateRoom('[TRTC-AI] sendTextToAI', { botId: agent.botId });
    await room.sendCustomCmdMsg(AI_COMMAND_CMD_ID, createTextCommand(agent, message));
  },
  async sendInterrupt(agent: CommandParticipants): Promise<void> {
    const room = getOrCreateRoom('[TRTC-AI] sendInterrupt', { botId: agent.botId });
    await room.sendCustomCmdMsg(AI_COMMAND_CMD_ID, createInterruptCommand(agent));
  },

  async exitRoom(): Promise<void> {
    if (!currentRoom) return;
    logger.log('[TRTC] exitRoom');
    await currentRoom.exitRoom();
  },
  /**
   * Releases the room even if the request to leave fails. The next call can create a new room
   * without waiting for this promise.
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
