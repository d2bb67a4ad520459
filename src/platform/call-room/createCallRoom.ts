import { voicePlaybackChannel } from '../audio';
import { CallRoomConnection } from './CallRoomConnection';
import type { CallSoundSettings } from './CallSound';
import type { CallRoomListener, CreateCallRoom } from './types';
import { CALL_ROOM_PATH } from './protocol';

/**
 * Returns the WebSocket URL of the server for calls. In browsers, `backendUrl` may be empty, which
 * means the server that the page was loaded from.
 */
function toRoomUrl(backendUrl: string): string {
  const serverUrl = backendUrl || location.origin;
  return serverUrl.replace(/^http/, 'ws').replace(/\/$/, '') + CALL_ROOM_PATH;
}

export const createCallRoom: CreateCallRoom = (backendUrl) => {
  /** Kept here, so that the settings stay in effect when the user enters the room again. */
  let settings: CallSoundSettings = { isMuted: false, isOnLoudspeaker: false, volume: 100 };
  let listener: CallRoomListener | undefined;
  /** The connection that `enterRoom` created most recently. It may already have ended. */
  let roomConnection: CallRoomConnection | undefined;
  const notify: CallRoomListener = (event, params) => listener?.(event, params);

  return {
    registerListener(newListener) {
      listener = newListener;
    },
    unRegisterAllListener() {
      listener = undefined;
    },
    async enterRoom(params) {
      roomConnection?.leave();
      voicePlaybackChannel.stopAll();
      roomConnection = new CallRoomConnection(toRoomUrl(backendUrl), params, settings, notify);
    },
    async startLocalAudio() {
      await roomConnection?.sound.openMicrophone();
    },
    async muteLocalAudio(muted) {
      settings = { ...settings, isMuted: muted };
      roomConnection?.sound.setMuted(muted);
    },
    async setAudioRoute(toSpeaker) {
      await roomConnection?.sound.setLoudspeaker(toSpeaker);
      // Store the setting only after the switch has succeeded. If the switch fails, the button also
      // keeps its old state.
      settings = { ...settings, isOnLoudspeaker: toSpeaker };
    },
    async setAudioPlayoutVolume(volume) {
      settings = { ...settings, volume };
      roomConnection?.sound.setVolume(volume);
    },
    async enableAudioVolumeEvaluation(intervalMs) {
      roomConnection?.reportVolumes(intervalMs);
    },
    async sendCustomCmdMsg(cmdId, message) {
      const isSent = roomConnection?.send({ type: 'command', cmdId, message });
      if (!isSent) throw new Error('Not in a room');
    },
    async exitRoom() {
      if (roomConnection?.leave()) notify('onExitRoom', { reason: 0 });
    },
    destroy() {
      roomConnection?.leave();
      listener = undefined;
    },
  };
};
