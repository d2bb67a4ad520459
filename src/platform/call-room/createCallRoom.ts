import { voicePlaybackChannel } from '../audio';
import { CallRoomConnection, type CallSoundSettings } from './CallRoomConnection';
import type { CallRoomListener, CreateCallRoom } from './types';
import { CALL_ROOM_PATH } from './protocol';

/**
 * Returns the WebSocket URL of the server for calls. If `backendUrl` is empty, uses the server of
 * the page.
 */
function toRoomUrl(backendUrl: string): string {
  const serverUrl = backendUrl || location.origin;
  return serverUrl.replace(/^http/, 'ws').replace(/\/$/, '') + CALL_ROOM_PATH;
}

export const createCallRoom: CreateCallRoom = (backendUrl) => {
  const settings: CallSoundSettings = { isMuted: false, isOnLoudspeaker: false, volume: 100 };
  let listener: CallRoomListener | undefined;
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
      await roomConnection?.startAudio();
    },
    async muteLocalAudio(muted) {
      settings.isMuted = muted;
    },
    async setAudioRoute(toSpeaker) {
      // Change the setting only after the switch has succeeded. The setting must say where the
      // sound is really played, because `CallRoomConnection` uses it to recognise echoes.
      await roomConnection?.setLoudspeaker(toSpeaker);
      settings.isOnLoudspeaker = toSpeaker;
    },
    async setAudioPlayoutVolume(volume) {
      settings.volume = volume;
      roomConnection?.updateVolume();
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
